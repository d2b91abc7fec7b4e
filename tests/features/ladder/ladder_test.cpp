/*
 * Plays the ladder panel through taps and scripted server messages, then reads back texts, visible
 * nodes and the state in LadderDataCenter. The fixture starts each test with the ladder panel open
 * and the new-season panel closed. A test that needs the panel to take up changed server data
 * closes it, changes the data and opens it again. The refresh price is also checked directly,
 * beside the text that the panel shows for it.
 */
#include "data/ladder/ladder_data_center.h"
#include "features/ladder/ladder_rules.h"
#include "panels/CommonRewardPanel.h"
#include "panels/UILadderMatchPanel.h"
#include "panels/UILadderMatchPanel_GoHigher.h"
#include "panels/UILadderMatchPanel_NewSeason.h"
#include "shell/texts.h"
#include "support/duel_test.h"

namespace game::ladder {
namespace {

using namespace testing;
using Ladder = LadderDataCenter;

class LadderTest : public DuelTest {
 protected:
  LadderTest() : DuelTest("veteran") {
    Open(panels::UILadderMatchPanel);
    Close(panels::UILadderMatchPanel_NewSeason);
  }
};

TEST_F(LadderTest, ABeatenRivalBringsPointsAndAMedalToCollect) {
  const int32_t before = Ladder::State().curIntegral;
  Tap("rivals/0/challenge");
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::UILadderMatchPanel));
  EXPECT_GT(Ladder::State().curIntegral, before);
  EXPECT_TRUE(IsShown("rivals/0/beaten"));
  Tap("honoursTab");
  Tap("honours/0/collect");
  EXPECT_THAT(Texts("CommonRewardPanel"), Not(IsEmpty()));
  // A new sign-in separates what the server keeps from what the panel had merely hidden: the medal
  // must still count as collected afterwards.
  SignInAgain();
  Open(panels::UILadderMatchPanel);
  Tap("honoursTab");
  EXPECT_FALSE(IsShown("honours/0/collect"));
}

TEST_F(LadderTest, WhoeverHasNoMatchLeftIsToldSoAndBuysNoOtherRivals) {
  // Changes the client's own copy, so the refusal has to come from the client. That is why the
  // test also expects that no message goes out.
  Ladder::GetLadderMatchInfo()->surplusChallengeTime = 0;
  for (const char* button : {"refresh", "rivals/0/challenge"}) {
    // The result is dropped on purpose. This call empties the record, so the check after the tap
    // sees just what that tap sent.
    Sent();
    Tap(button);
    EXPECT_THAT(Texts(), Contains(TextOf("Fb_Wave_FightTimes_NotEnough"))) << button;
    EXPECT_THAT(Sent(), IsEmpty()) << button;
    Pass(5);  // until the toast is gone
  }
}

TEST_F(LadderTest, WhatIsReadyIsLitUntilItIsCollected) {
  EXPECT_FALSE(IsShown("promotionsTab/promotionsDot")) << "the week has begun on this rung";
  // The panel has to be closed while the points change, as it is the reopening that brings them
  // in. The jump in points also opens the panel for a higher rung, which is closed before the dots
  // are checked.
  Close(panels::UILadderMatchPanel);
  WillHold("ladder", R"({"points": 2000})");
  Open(panels::UILadderMatchPanel);
  Close(panels::UILadderMatchPanel_GoHigher);
  ASSERT_TRUE(IsShown("promotionsTab/promotionsDot"));
  EXPECT_FALSE(IsShown("honoursTab/honoursDot"));
  Tap("promotionsTab");
  Tap("allPromotions");
  Close(panels::CommonRewardPanel);
  EXPECT_FALSE(IsShown("promotionsTab/promotionsDot"));
  Close(panels::UILadderMatchPanel);
  Serve(Serving::Refusing);
  Open(panels::UILadderMatchPanel);
  TakeErrors();
  EXPECT_FALSE(IsShown("promotionsTab/promotionsDot")) << "it was collected, whatever is refused now";
}

TEST_F(LadderTest, TheNewsOfTheSeasonWaitsForTheNewRung) {
  // One answer carries both causes, a higher rung and a season state. The panels must queue: the
  // season's news may open only when the rung's panel is closed.
  Answer("GC_Show_Ladder_Match_Info", R"({"integral": 2500, "state": 1})");
  EXPECT_TRUE(IsOpen(panels::UILadderMatchPanel_GoHigher));
  EXPECT_FALSE(IsOpen(panels::UILadderMatchPanel_NewSeason));
  Tap("UILadderMatchPanel_GoHigher/closeButton");
  EXPECT_TRUE(IsOpen(panels::UILadderMatchPanel_NewSeason));
}

TEST_F(LadderTest, NothingComesAfterTheHighestRung) {
  Answer("GC_Show_Ladder_Match_Info", R"({"integral": 3100, "state": 1})");
  EXPECT_TRUE(IsShown("UILadderMatchPanel_GoHigher/rewardsNow"));
  EXPECT_FALSE(IsShown("UILadderMatchPanel_GoHigher/rewardsNext"));
  EXPECT_THAT(Texts("UILadderMatchPanel/own"), Contains("3,100"));
}

TEST_F(LadderTest, APlaceBeyondTheListIsToldRoughly) {
  // The own rank of -1 is no place in the list. With two entries listed, the row shows the list's
  // length and a plus, hence "2+".
  Answer("GC_Show_Ladder_Match_Rank",
         R"({"rank": -1, "ladderMatchRankList": [{"ranking": 1}, {"ranking": 2}]})");
  Tap("rankingTab");
  EXPECT_THAT(Texts("ownRow"), Contains("2+"));
  EXPECT_TRUE(IsShown("ownRow/detail")) << "the rung, as for all others";
}

TEST_F(LadderTest, TheRankingFollowsTheOwnPoints) {
  Tap("rankingTab");
  // The order matters: the tab is already drawn when the points arrive, so the own row must be
  // updated in place.
  Answer("GC_Show_Ladder_Match_Info", R"({"integral": 1234})");  // comes after the ranking
  EXPECT_THAT(Texts("ownRow/score"), ElementsAre("1,234"));
}

TEST_F(LadderTest, TheRankingNamesServers) {
  Tap("rankingTab");
  EXPECT_THAT(Texts("ranks/0"), Contains(MatchesRegex("S[0-9]+[.].+")));
}

TEST_F(LadderTest, OnlyTheFirstThreePlacesBringACrown) {
  Tap("placesTab");
  // Places count from 1 but nodes from 0, so place 4 is the node places/3, the first without a
  // crown.
  for (int place = 1; place <= 4; ++place)
    EXPECT_EQ(IsShown(Join("places/", place - 1, "/crown")), place <= 3) << place;
}

TEST_F(LadderTest, RefreshesGetDearerOnceTheFreeOnesAreUsed) {
  const int32_t free = FreeRefreshes(0);
  // The first number is how many refreshes have been used. The last free one costs 0, the next 10,
  // and two further on 30, so each adds 10. After 40 more that would be 410, but the price stops
  // at 80.
  const std::pair<int32_t, int64_t> cases[] = {{free - 1, 0}, {free, 10}, {free + 2, 30}, {free + 40, 80}};
  for (const auto& [used, cost] : cases) EXPECT_EQ(RefreshCost(used).count, cost) << used;
  Tap("refresh");
  EXPECT_THAT(Texts("UILadderMatchPanel/free"), ElementsAre("Free changes today: 6")) << "of seven";
  // Starts at 1 because the tap above has used one. With seven free ones this makes six more taps,
  // after which the price of the first paid one is shown.
  for (int32_t used = 1; used < free; ++used) {
    Pass(60);  // the pause after each
    Tap("refresh");
  }
  EXPECT_THAT(Texts("UILadderMatchPanel/price"), ElementsAre("10"));
}

}  // namespace
}  // namespace game::ladder
