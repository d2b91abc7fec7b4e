/*
 * Plays the treasure hunt as a player would: the tests tap named controls, let time pass and read
 * the labels back. The fixture opens TreasureUIPanel before the first line of a test. A search
 * runs from that panel to TreasureRewardPanel, and the luck bar moves only once this second panel
 * has been left, so the waits between the steps are part of the sequence. Where a certain result
 * is needed, Answer hands the client a server message instead of relying on a real draw.
 */
#include "data/role/role_data_center.h"
#include "data/treasure_hunt/treasure_data_center.h"
#include "panels/CommonRewardPanel.h"
#include "panels/TreasureRewardPanel.h"
#include "panels/TreasureUIPanel.h"
#include "support/game_test.h"
#include "support/noon.h"

namespace game::treasure_hunt {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class TreasureHuntTest : public GameTest {
 protected:
  TreasureHuntTest() : GameTest("veteran") { Open(panels::TreasureUIPanel); }
};

TEST_F(TreasureHuntTest, AFreeSearchBringsAFindAndLuckThatStays) {
  // Starting at noon keeps the return one hour later on the same day, so the note can show 2/3
  // instead of a renewed 3/3.
  ComeBackAfter(HoursToNoon());
  Open(panels::TreasureUIPanel);
  EXPECT_THAT(Texts("place 1/freeNote"), ElementsAre("Free today: 3/3"));
  EXPECT_THAT(Texts("luckLabel"), ElementsAre("0/100"));
  Tap("place 1/once");
  Pass(2);
  ASSERT_TRUE(IsOpen(panels::TreasureRewardPanel));
  EXPECT_THAT(Texts("luckLabel"), ElementsAre("0/100"));  // not before the find has been seen
  Tap("take");
  Frames(180);  // no long one may skip how it grows
  // The gain isn't fixed, so the label is kept as it stands and compared with what a new sign-in
  // brings.
  const auto luck = Texts("luckLabel");
  EXPECT_THAT(luck, Not(ElementsAre("0/100")));

  SignInAgain();
  Open(panels::TreasureUIPanel);
  EXPECT_EQ(Texts("luckLabel"), luck);
  EXPECT_TRUE(IsShown("place 1/freeIn"));
  ComeBackAfter(1);
  Open(panels::TreasureUIPanel);
  EXPECT_THAT(Texts("place 1/freeNote"), ElementsAre("Free today: 2/3"));
}

TEST_F(TreasureHuntTest, AFullBarPaysItsPrizeAndBeginsAnew) {
  // The bar stands at 98 of 100 and the draw adds 5, which fills it. The reply already carries the
  // state after the payout: luck 0 and prize 2, whose bar ends at 120.
  Answer("GC_Show_Lottery", R"({"luck": 98, "luckypropsid": 1, "lotteryList": [{"id": 1}]})");
  Answer("GC_Get_Luck_Prop_Id", R"({"luckyPropsId": 1})");
  Answer("GC_Lottery", R"({"id": 1, "luck": 0, "luckypropsid": 2, "lotteryLuckList": [{"luck": 5}],
                           "lotteryRewardList": [{"itemType": 1, "itemCount": 4000}]})");
  EXPECT_THAT(Texts("luckLabel"), ElementsAre("98/100"));
  Tap("take");
  // After 58 frames the effect is showing and the icon is gone; a different count can miss this
  // moment.
  Frames(58);
  EXPECT_TRUE(IsShown("luckyPrize/BlashEffect")) << "as it leaves";
  EXPECT_FALSE(IsShown("luckyPrize/iconImg"));
  Pass(4);
  ASSERT_TRUE(IsOpen(panels::CommonRewardPanel));
  EXPECT_THAT(Texts("luckLabel"), ElementsAre("0/120"));
}

TEST_F(TreasureHuntTest, WhoeverLeavesWhileHisLuckFliesIsNotLocked) {
  Answer("GC_Lottery", R"({"id": 1, "luck": 5, "luckypropsid": 1, "lotteryLuckList": [{"luck": 5}],
                           "lotteryRewardList": [{"itemType": 1, "itemCount": 4000}]})");
  // The find is closed without waiting, so the main panel goes while the luck is still on its way.
  // The reopened panel has to react to taps all the same.
  Close(panels::TreasureRewardPanel);
  Close(panels::TreasureUIPanel);
  Open(panels::TreasureUIPanel);
  Tap("place 1/showFinds");
  EXPECT_TRUE(IsShown("dropGrid"));
}

TEST_F(TreasureHuntTest, APlaceShowsWhatItHidesWithTheBestFirst) {
  Tap("place 1/showFinds");
  EXPECT_THAT(Texts("findsTitle"), ElementsAre("The Attic"));
  EXPECT_THAT(Texts("dropGrid/0"), Contains("Grand Ticket"));
  Tap("closeFinds");
  Frames(10);  // it folds
  EXPECT_FALSE(IsShown("dropGrid"));
}

TEST_F(TreasureHuntTest, GreatFindsAreToldToAll) {
  EXPECT_TRUE(IsShown("newsList"));
  // The message holds only an id and a name, so the item and its count have to be looked up by the
  // id 110.
  Answer("GC_Get_Lottery_BroadCast", R"({"lotteryMsgList": [{"msgId": 110, "roleName": "Hazel Moth"}]})");
  EXPECT_THAT(Texts("newsList"), ElementsAre(HasSubstr("Hazel Moth has found 60 × Gems")));
  Close(panels::TreasureUIPanel);
  Answer("GC_Get_Lottery_BroadCast", R"({"lotteryMsgList": []})");
  EXPECT_FALSE(IsOpen(panels::TreasureUIPanel));
}

TEST_F(TreasureHuntTest, GemsPayWhereKeysAreMissingButNotForMaps) {
  const int32_t gems = RoleDataCenter::Resources().diamond;
  EXPECT_THAT(Texts("place 1/tenSingleCost"), ElementsAre("400"));  // gems
  EXPECT_THAT(Texts("place 3/tenSingleCost"), ElementsAre("10"));   // maps
  Tap("place 1/ten");
  Tap("OKBtn");
  Pass(2);
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 360);
  Close(panels::TreasureRewardPanel);
  // The luck from the first find needs time to arrive. A tap that is ignored during its flight
  // would send nothing either, and the last check would prove nothing.
  Pass(4);
  // Empties the record, so that the next Sent() holds only what the tap on place 3 causes.
  Sent();
  Tap("place 3/once");
  EXPECT_THAT(Sent(), Not(Contains("CG_Lottery id=3 times=1")));
}

TEST_F(TreasureHuntTest, WhoeverGoesOnFromTheFindsIsNotAskedAgain) {
  Tap("place 1/ten");
  Tap("OKBtn");
  Pass(2);
  Sent();
  // No OKBtn is tapped here: the request for ten more has to leave at once.
  Tap("again");
  EXPECT_THAT(Sent(), Contains("CG_Lottery id=1 times=10"));
}

TEST_F(TreasureHuntTest, WhoeverRefusesToPayInGemsIsAskedAgain) {
  // One free search is left, and the first tap uses it up. The taps in the loop therefore have to
  // ask for gems.
  TreasureDataCenter::GetLotteryInfo(1)->leftTimes = 1;
  Tap("place 1/once");  // for free, and there are no keys
  Pass(2);
  Close(panels::TreasureRewardPanel);
  Pass(4);
  const int32_t gems = RoleDataCenter::Resources().diamond;
  // The second round needs the question to come up again, since it taps CancelBtn too.
  for (int i = 0; i < 2; ++i) {
    Tap("place 1/once");
    Tap("CancelBtn");
  }
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems);
}

}  // namespace
}  // namespace game::treasure_hunt
