/*
 * Checks the gift panels by tapping through them as a signed-in member and comparing the owned
 * diamond count before and after. The first test walks a table of panels and amounts, then signs
 * in again to see that the collect buttons stay away. The others look at single tabs and at the
 * button that takes the whole day's gifts at once. Since balances are read from the same account
 * throughout, each check compares differences and not totals.
 */
#include "data/items/owned.h"
#include "enums/items.h"
#include "panels/BlueDiamondGiftBagPanel.h"
#include "panels/OperationDavevezActivity.h"
#include "panels/z_YellowDiamondDailyGiftPanel.h"
#include "panels/z_YellowDiamondLvUpGiftPanel.h"
#include "panels/z_YellowDiamondNewPlayerGiftPanel.h"
#include "support/game_test.h"

namespace game::hall {
namespace {

class HallTest : public GameTest {
 protected:
  HallTest() : GameTest("reveller") {}
  static int64_t Gems() { return OwnedCount(EItemType::Diamond); }
};

TEST_F(HallTest, MembersCollectEachGiftOnce) {
  const std::pair<std::string_view, int> gifts[] = {{panels::BlueDiamondGiftBagPanel, 100},
                                                    {panels::OperationDavevezActivity, 20},
                                                    {panels::z_YellowDiamondDailyGiftPanel, 20},
                                                    {panels::z_YellowDiamondLvUpGiftPanel, 60},
                                                    {panels::z_YellowDiamondNewPlayerGiftPanel, 100}};
  for (const auto& [panel, gems] : gifts) {
    const int64_t before = Gems();
    Open(panel);
    Tap("collect");
    EXPECT_EQ(Gems(), before + gems) << panel;
    // Collecting may already have closed the panel, so Close is called only while it is still
    // open.
    if (IsOpen(panel)) Close(panel);
  }
  SignInAgain();
  for (const auto& [panel, gems] : gifts) {
    Open(panel);
    // The node path starts with the part of the panel id behind the slash: "City/X" becomes
    // "X/collect". An id without a slash stays whole, because npos + 1 wraps to 0.
    EXPECT_FALSE(IsShown(Join(panel.substr(panel.find('/') + 1), "/collect"))) << panel;
  }
}

TEST_F(HallTest, EachTabShowsItsOwnGifts) {
  Open(panels::BlueDiamondGiftBagPanel);
  Tap("news3");  // the daily ones; that of the member's level comes first
  EXPECT_THAT(Texts("rewards/listView/listGrid/0"),
              testing::IsSupersetOf({"Blue Diamond 3", "60", "6,000", "Collect"}));
  // Read again right before the tap, so that the difference of 60 belongs to this one gift.
  const int64_t gems = Gems();
  Tap("rewards/listView/listGrid/0/state/collect");
  EXPECT_EQ(Gems(), gems + 60);

  Open(panels::OperationDavevezActivity);
  EXPECT_FALSE(IsShown("lblNotice"));
  Tap("activityItemGrid/1");
  EXPECT_TRUE(IsShown("lblNotice")) << "the second entry is news";
}

TEST_F(HallTest, AMemberTakesAllGiftsOfTheDayAtOnce) {
  const int64_t before = Gems();
  Open(panels::BlueDiamondGiftBagPanel);
  Tap("oneKeyBtn");
  const int64_t gained = Gems() - before;
  EXPECT_THAT(Texts("oneKeyBtn"), testing::Contains("All collected"));
  EXPECT_GT(gained, 100);
  ComeBackAfter(24);  // the gifts of its levels are not there again
  const int64_t next_day = Gems();
  Open(panels::BlueDiamondGiftBagPanel);
  Tap("oneKeyBtn");
  EXPECT_GT(Gems(), next_day);
  EXPECT_LT(Gems() - next_day, gained);
}

}  // namespace
}  // namespace game::hall
