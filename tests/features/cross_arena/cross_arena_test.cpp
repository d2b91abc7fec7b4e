/*
 * Plays the screens of the cross arena as the player "veteran", by tapping widgets by name and
 * reading back texts, open panels, shared state and sent requests. The fixture opens the main
 * panel and closes the popup that comes with it, so a test starts from the bare main panel. Tests
 * that look for an opponent set the teams first, because the match button leads to the team screen
 * while there are none. A bare call of Sent() throws away the requests made so far, and the next
 * call gives those that followed. The last test calls the points rule directly.
 */
#include "app/back_key.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/go_to.h"
#include "engine/ui/dump.h"
#include "enums/game_flow.h"
#include "features/cross_arena/arena_rules.h"
#include "panels/CrossArenaAwardPanel.h"
#include "panels/CrossArenaBattlePanel.h"
#include "panels/CrossArenaBattlePopupPanel.h"
#include "panels/CrossArenaIntegralChangePopupPanel.h"
#include "panels/CrossArenaPanel.h"
#include "panels/CrossArenaWarReportPanel.h"
#include "protocol/pvp.h"
#include "support/scene_test.h"

namespace game::cross_arena {
namespace {

using namespace testing;
using Arena = CrossArenaDataCenter;

class CrossArenaScreensTest : public SceneTest {
 protected:
  // The popup has to go before a test begins: one of them checks later that a played match does
  // not bring it back. EXPECT stands here because ASSERT returns from its function and cannot be
  // used in a constructor.
  CrossArenaScreensTest() : SceneTest("veteran") {
    Open(panels::CrossArenaPanel);
    EXPECT_TRUE(IsOpen(panels::CrossArenaIntegralChangePopupPanel)) << "somebody has met him meanwhile";
    Settle();
    Close(panels::CrossArenaIntegralChangePopupPanel);
  }

  // Reads the shared state at each call, so a value taken before a match can be compared with a
  // later one.
  static int32_t Points() { return Arena::State().crossArenaMainPanelData->point; }

  // Puts one hero into each team of both kinds.
  void SetTeams() {
    // The first hero is tapped without choosing a place, so it relies on the first team being
    // chosen when the screen opens. For the second and third teams the place is tapped before the
    // hero.
    Tap("teams");
    for (const char* kind : {"attackCard/attack", "defenceCard/defence"}) {
      Tap(kind);
      Tap("heroes/0/portrait");
      Tap("second/team/item 0/portrait");
      Tap("heroes/1/portrait");
      Tap("third/team/item 0/portrait");
      Tap("heroes/2/portrait");
      Tap("save");
    }
    // The match button is on the main panel, which lies beneath this one.
    Close(panels::CrossArenaBattlePanel);
  }
  void WatchMatch() {
    Until(GameState::GS_BATTLE_PVP);
    // Waits for at most 300 rounds of half a second, 150 seconds of game time. The skip button is
    // looked for in each round, since a match has several grounds and the button may come back.
    for (int i = 0; i < 300 && !IsShown("settlement"); ++i) {
      if (PointToTap("skipBtn")) Tap("skipBtn");
      Pass(0.5);
    }
    ASSERT_TRUE(IsShown("settlement"));
  }
};

TEST_F(CrossArenaScreensTest, NoWayLeadsThereBeforeTheNextSeason) {
  // The 48 hours lead from the running season into the gap before the next one.
  ComeBackAfter(48);
  GoTo("City/CrossArenaPanel");
  Settle();
  EXPECT_FALSE(IsOpen(panels::CrossArenaPanel));
  EXPECT_THAT(Texts(), Contains("The next season has not begun yet."));
  Open(panels::CrossArenaPanel, {false});  // on the way back from the last fight
  EXPECT_FALSE(IsOpen(panels::CrossArenaPanel));
}

TEST_F(CrossArenaScreensTest, TeamsThatAreSetBetweenTwoSeasonsAskForNone) {
  ComeBackAfter(48);
  // Empties the record, so that the check below sees what the answer alone has set off.
  Sent();
  Answer("GC_CrossArena_Battle");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Show_CrossArena"))));
}

TEST_F(CrossArenaScreensTest, SixTeamsFightAMatchOfSeveralGrounds) {
  Tap("match");
  ASSERT_TRUE(IsOpen(panels::CrossArenaBattlePanel)) << "there are no teams yet";
  Close(panels::CrossArenaBattlePanel);
  SetTeams();
  const int32_t before = Points();
  Tap("match");
  EXPECT_TRUE(IsShown("searching"));
  // A search runs for some seconds before the fight begins. The tests that break it off wait
  // longer than this, so a request that was merely late would show up there.
  Pass(7);
  WatchMatch();
  const bool won = Arena::ResultNow().is_won;
  // The loss is marked with the typographic minus sign, not with a hyphen, so the two must not be
  // swapped here.
  EXPECT_THAT(Texts("settlement"), IsSupersetOf({won ? StartsWith("Victory") : StartsWith("Defeat"),
                                                 won ? StartsWith("+") : StartsWith("−")}));
  Tap("back");
  Until(GameState::GS_CITY);
  ASSERT_TRUE(IsOpen(panels::CrossArenaPanel));
  // A defeat passes both when points are lost and when they stay the same; a victory has to raise
  // them.
  EXPECT_EQ(Points() > before, won);
  // Whether this is shown depends on the points won, so it is closed just when it is there.
  if (IsShown("newDan")) Tap("newDan/fine");
  EXPECT_FALSE(IsOpen(panels::CrossArenaIntegralChangePopupPanel)) << "the match has told it already";

  Tap("reports");
  Tap("own/0/replay");
  Tap("grounds/0/replay");
  Until(GameState::GS_BATTLE_PVP);
  // A replay has no settlement to wait for, so this looks for the skip button itself, for up to
  // 1000 frames in steps of ten.
  for (int i = 0; i < 100 && !IsShown("skipBtn"); ++i) Frames(10);
  Tap("skipBtn");
  Until(GameState::GS_CITY);
  EXPECT_TRUE(IsOpen(panels::CrossArenaWarReportPanel));
  Close(panels::CrossArenaWarReportPanel);

  Tap("rewards");
  Tap("daily/0/collect");
  const int32_t after = Points();
  // After signing in anew, the points must be the same and the collected reward must not be on
  // offer again.
  SignInAgain();
  Open(panels::CrossArenaPanel);
  EXPECT_EQ(Points(), after);
  Tap("rewards");
  EXPECT_FALSE(IsShown("daily/0/collect"));
}

TEST_F(CrossArenaScreensTest, ABannerTellsTheEndOfAGroundAndThatOfTheMatch) {
  // The popup takes the kind of banner and the place of the ground. Place 0 tells of that ground,
  // while place 2, the last of three, tells of the whole match.
  constexpr int32_t kResult = 1, kFirst = 0, kLast = 2;
  for (const int32_t won : {0, 1}) {
    const auto ground = MakeShared<GC_PVP_Battle_Msg>();
    ground->iswin = won;
    // The same result stands for all three grounds, which is why the match ends 3 to 0 or 0 to 3.
    Arena::State().pvpBattleDatas.assign(3, ground);
    for (const auto& [place, says] : {std::pair(kFirst, won ? "Ground won!" : "Ground lost"),
                                      {kLast, won ? "Match won 3 to 0!" : "Match lost 0 to 3"}}) {
      Open(panels::CrossArenaBattlePopupPanel, {kResult, place});
      EXPECT_THAT(Texts("banner"), ElementsAre(says));
      Close(panels::CrossArenaBattlePopupPanel);
    }
  }
}

// Tries four ways out of a search: the cancel button, the back key, a panel that covers it, and
// closing the arena. After the first and the last, 8 seconds pass to show that no fight is asked
// for later.
TEST_F(CrossArenaScreensTest, WhoGivesUpTheSearchAsksNobody) {
  SetTeams();
  Sent();
  Tap("match");
  Tap("search/cancel");
  Pass(8);
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Matching_Fight"))));
  Tap("match");
  // The back key ends the search first and must leave the panel itself open.
  ReturnUtil::AndroidEscapeForReturn();
  EXPECT_FALSE(IsShown("searching"));
  EXPECT_TRUE(IsOpen(panels::CrossArenaPanel));
  Tap("match");
  Open(panels::CrossArenaBattlePanel);  // something covers it
  Close(panels::CrossArenaBattlePanel);
  EXPECT_FALSE(IsShown("searching"));
  Tap("match");
  Close(panels::CrossArenaPanel);
  Pass(8);
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Matching_Fight"))));
  EXPECT_TRUE(Arena::State().IsMatchCancelled);
}

TEST_F(CrossArenaScreensTest, ReportsTellThePointsOfBothPlayers) {
  Tap("reports");
  Tap("othersTab");
  // Points are shown with separators, so 1210 becomes "1,210 points". The list and the detailed
  // view must agree on both players.
  Answer("GC_Get_Report", R"({"reportType": 1, "rankPeportBeanList": [
      {"battleReportId": 1, "groupId": 1, "isWin": 1, "myPoint": 1210, "enemyPoint": 980}]})");
  EXPECT_THAT(Texts("others/0"), IsSupersetOf({"1,210 points", "980 points"}));
  Tap("others/0/look");
  EXPECT_THAT(Texts("CrossArenaWarReportLookPanel/players"), IsSupersetOf({"1,210 points", "980 points"}));
}

TEST_F(CrossArenaScreensTest, TheHallOfFameTellsWhoseSeasonItShows) {
  Tap("honours");
  EXPECT_THAT(Texts("season"), ElementsAre("The last season"));
  Tap("next");
  EXPECT_THAT(Texts("season"), ElementsAre("2 seasons ago"));
}

TEST_F(CrossArenaScreensTest, TheRankingIsThatOfItsTab) {
  Tap("allTab");
  // The chosen tab has to outlive the panel: it is kept in the shared state and still holds when
  // the panel opens again.
  Close(panels::CrossArenaPanel);
  Open(panels::CrossArenaPanel);
  EXPECT_EQ(Arena::State().crossArenaMainPanelData->rankType, 1);
}

TEST_F(CrossArenaScreensTest, TheOwnLineTellsOfThePlayerAsOfOthersBeforeHisFirstMatch) {
  SignIn("leader");
  Open(panels::CrossArenaPanel);
  EXPECT_THAT(Texts("ownRow/detail"), ElementsAre("The Long Table"));
  Tap("allTab");
  EXPECT_THAT(Texts("ownRow/detail"), ElementsAre("S3"));
  // Taken from the row before the tap, to be compared with what the player's own info panel shows.
  const auto power = Texts("ownRow/labelPower");
  Tap("ownRow");
  EXPECT_THAT(Texts("OtherPlayerInfoPanel"), IsSupersetOf(power));
}

TEST_F(CrossArenaScreensTest, TheSeasonEndsWithoutTheMatchThatWasLookedFor) {
  SetTeams();
  Pass(6);  // the way back from the teams has asked for the season
  Tap("match");
  // With a countdown of 2000 the season ends while the search is still on and within the 9 seconds
  // that pass below. The panel must close then, and the search must not end in a request.
  Answer("GC_Show_CrossArena", R"({"seasonCountdown": 2000, "changePoint": 0})");
  EXPECT_TRUE(IsShown("searching"));
  Sent();
  Pass(9);
  EXPECT_FALSE(IsOpen(panels::CrossArenaPanel));
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Matching_Fight"))));
}

TEST_F(CrossArenaScreensTest, AMatchMovesThePlayerThroughTheDans) {
  // Points before the match and their change, then the expected standing. 1190 + 40 = 1230 lies 30
  // into dan 7, which begins at 1200; the start would be -10 and is held at 0. Falling from 1210
  // to 1185 is measured in dan 6, which begins at 1000, so the start of 210 may exceed its length
  // of 200. The highest dan has no next one and gives 0 as its length.
  const struct {
    int32_t points, change, dan, from, to, full;
  } cases[] = {{1010, 40, 6, 10, 50, 200},     // within a dan
               {1190, 40, 7, 0, 30, 200},      // into the next one
               {1210, -25, 6, 210, 185, 200},  // and back
               {2300, 40, 12, 100, 140, 0}};   // the highest
  for (const auto& each : cases) {
    const Standing standing = Standing::After(each.points, each.change);
    EXPECT_EQ(standing.dan->id, each.dan) << each.points;
    EXPECT_EQ(standing.from, each.from) << each.points;
    EXPECT_EQ(standing.to, each.to) << each.points;
    EXPECT_EQ(standing.full, each.full) << each.points;
    EXPECT_EQ(standing.next == nullptr, each.dan == 12) << each.points;
  }
}

}  // namespace
}  // namespace game::cross_arena
