/*
 * Plays the egg event through its panel, with an account that has hammers and an egg board ready.
 * Breaking an egg costs one hammer, pays a prize, counts as a hit and adds to a score bar with a
 * prize of its own. After a hit the prize panels have to be closed by TakePrizes before the next
 * tap can reach the board. The other tests cover refused requests, the change to the next event
 * and the dealing of fresh eggs.
 */
#include "data/golden_eggs/golden_data_center.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "panels/CommonRewardPanel.h"
#include "panels/HeroComposeUIPanel.h"
#include "panels/OperationCardsPanel.h"
#include "support/game_test.h"

namespace game::golden_eggs {
namespace {

using Eggs = GoldenDataCenter;
using testing::ElementsAre;

constexpr int32_t kHammer = 325;

class GoldenEggsTest : public GameTest {
 protected:
  GoldenEggsTest() : GameTest("reveller") { Open(panels::OperationCardsPanel); }

  static int64_t Hammers() { return OwnedCount(EItemType::NormalItem, kHammer); }
  void TakePrizes() {
    // Some eggs hold a hero, who is shown as well.
    constexpr std::string_view kPrizes[] = {panels::CommonRewardPanel, panels::HeroComposeUIPanel};
    Pass(2);
    Settle();
    // Closing one prize may bring up the next, so both panels are looked for again and again. The
    // fixed number of rounds keeps a panel that will not close from hanging the test.
    for (int i = 0; i < 20; ++i) {
      for (const std::string_view panel : kPrizes) {
        if (!IsOpen(panel)) continue;
        Close(panel);
        Settle();
      }
    }
  }
};

TEST_F(GoldenEggsTest, ABrokenEggPaysOnceAndStaysBroken) {
  const int64_t hammers = Hammers();
  Tap("egg3");
  Pass(2);
  Settle();
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  TakePrizes();
  EXPECT_EQ(Hammers(), hammers - 1);
  // Signing in again shows that the hit, the broken shell and the spent hammer are kept beyond
  // this session.
  SignInAgain();
  Open(panels::OperationCardsPanel);
  EXPECT_EQ(Eggs::hitTimes(), 1);
  EXPECT_FALSE(IsShown("egg3/shell"));
  EXPECT_THAT(Texts("hitText"), ElementsAre("The next egg takes"));
  EXPECT_TRUE(IsShown("egg4/shell"));
  EXPECT_EQ(Hammers(), hammers - 1);
}

TEST_F(GoldenEggsTest, WhoLeavesWhileTheCardTurnsStillSeesHisPrize) {
  Tap("egg3");
  // Closes the panel before the prize has appeared. The reward must not depend on the panel still
  // being there.
  Close(panels::OperationCardsPanel);
  Settle();
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
}

TEST_F(GoldenEggsTest, AfterRefusalsEverythingIsAsBefore) {
  const auto free = Texts("freeRefreshes");
  // Both the egg and the refresh are refused. Neither may use up a free refresh or leave egg1
  // unable to be tapped again.
  Serve(Serving::Refusing);
  Tap("egg1");
  Tap("refresh");
  Tap("OKBtn");  // a great prize is left
  Serve(Serving::Usual);
  EXPECT_EQ(Texts("freeRefreshes"), free);
  Tap("egg1");
  TakePrizes();
  EXPECT_EQ(Eggs::hitTimes(), 1);
  Tap("refresh");
  // The question comes only while a great prize is left on the board, and that depends on what
  // egg1 held.
  if (IsShown("OKBtn")) Tap("OKBtn");
  EXPECT_EQ(Eggs::hitTimes(), 0);
  EXPECT_NE(Texts("freeRefreshes"), free);
}

TEST_F(GoldenEggsTest, TheNextEventsEggsFollowOnTheOpenScreen) {
  const auto lists = [&](std::string_view begin, std::string_view end) {
    Answer("GC_Show_Activity",
           Join(R"({"activityList": [{"operType": 1, "activityId": 362, "type": 362, "startTime": ")", begin,
                R"(", "endTime": ")", end, R"("}]})"));
  };
  lists("now-1d", "now+2s");
  Answer("GC_Show_Egg_Data", R"({"lastTime": 2000})");
  // Goes past the two seconds that the event has left, so the price disappears without another
  // message.
  Pass(4);
  EXPECT_FALSE(IsShown("hitPrice"));
  lists("now", "now+7d");
  Settle();
  EXPECT_TRUE(IsShown("hitPrice"));
}

TEST_F(GoldenEggsTest, FreshEggsAreDealtOneByOne) {
  Tap("refresh");
  Tap("OKBtn");
  // The last egg still has no size right after the refresh. It reaches full size within the next
  // second.
  EXPECT_EQ(Find("egg8/turning").Scale().x, 0);
  Pass(1);
  EXPECT_EQ(Find("egg8/turning").Scale().x, 1);
}

TEST_F(GoldenEggsTest, AFullBarPaysItsPrizeAndBeginsAnew) {
  for (const char* egg : {"egg1", "egg2", "egg3", "egg4"}) {
    Tap(egg);
    TakePrizes();
  }
  EXPECT_THAT(Texts("scoreLabel"), ElementsAre("105/100"));
  Tap("scoreBar/0/box");
  TakePrizes();
  // Claiming takes 100 from the bar and keeps the rest: 105 - 100 = 5.
  EXPECT_THAT(Texts("scoreLabel"), ElementsAre("5/100"));
  Sent();
  Tap("egg5");  // the hammers are used up
  EXPECT_THAT(Sent(), testing::IsEmpty());
  EXPECT_TRUE(IsOpen("City/MaterialOriginPanel"));
}

}  // namespace
}  // namespace game::golden_eggs
