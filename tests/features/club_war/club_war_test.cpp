/*
 * Covers the war between clubs, from the rules for its phase and match tree to the panels where
 * cities are attacked and rounds are followed. The rules are tested on made-up matches without a
 * game. The other tests sign in as a member with the main panel open and go on by tapping, by
 * feeding in a state of the war or by moving the clock. Some leave a panel open while hours pass
 * and others come back and open it again, because a panel has to be right in both cases.
 */
#include "data/club/club_war_data_center.h"
#include "data/go_to.h"
#include "data/mirror.h"
#include "enums/game_flow.h"
#include "features/club_war/made_up.h"
#include "features/club_war/match_tree.h"
#include "features/club_war/war_parts.h"
#include "panels/ClubWarCityInfoPanel.h"
#include "panels/ClubWarMainBattlePanel.h"
#include "panels/ClubWarMainPanel.h"
#include "panels/ClubWarQueryTheMatchPanel.h"
#include "panels/ClubWarSituationDetailsPanel.h"
#include "panels/MainCityPanel.h"
#include "shell/format_time.h"
#include "support/duel_test.h"
#include "support/readable.h"

namespace game::club_war {
namespace {

using namespace std::chrono_literals;
using namespace testing;
using ClubWar = ClubWarDataCenter;

TEST(PhaseTest, TheWarAndItsRoundDecideTogether) {
  using enum Phase;
  // The war, from 1: not open, open, finished. Its round: prepared, fought, settled.
  constexpr std::tuple<int, int, Phase> kCases[] = {
      {1, 1, None},       {1, 2, None},       {1, 3, Accounting}, {2, 1, Preparing}, {2, 2, Fighting},
      {2, 3, Accounting}, {3, 1, Accounting}, {3, 2, Accounting}, {2, 9, None}};
  // A settled round gives Accounting even while the war is not open, and so does a finished war
  // with its round prepared or fought. An unknown round such as 9 gives None instead of a guess.
  for (const auto& [war, round, phase] : kCases) EXPECT_EQ(PhaseOf(war, round), phase) << war << round;
}

// Clubs are numbered; club 0 is nobody.
struct MatchTreeTest : Test {
  // Adds one match to the list that the tree is built from. A winner of 0, the default, means that
  // it is not decided yet.
  void Match(uint8_t round, uint8_t group, int32_t first, int32_t second, int32_t winner = 0) {
    MatchInfo& match = *matches.emplace_back(MakeShared<MatchInfo>());
    std::tie(match.round, match.groupId, match.clubId1, match.clubId2, match.winClubId) =
        std::tuple(round, group, first, second, winner);
  }
  List<Shared<MatchInfo>> matches;
};

TEST_F(MatchTreeTest, WhoeverLosesIsOutAndTheLinesShowHowFarAClubCame) {
  Match(1, 1, 1, 2, 1);
  Match(1, 2, 3, 4, 3);
  Match(2, 1, 1, 3, 3);
  Match(3, 1, 3, 5);
  // Rounds count from 1 and places from 0, two for each group, so clubs 1 to 4 stand at places 0
  // to 3. Club 1 won here and lost in round 2: its line is Won, yet it is out. Club 3 also won
  // round 2, hence WonToFinal. Round 3 has no winner, so there is no champion.
  const MatchTree tree(matches, /*is_finished=*/false);
  EXPECT_FALSE(tree.At(1, 0).isAlive);
  EXPECT_TRUE(tree.At(1, 2).isAlive);
  EXPECT_EQ(tree.LineOf(1, 0), MatchTree::Line::Won);
  EXPECT_EQ(tree.LineOf(1, 1), MatchTree::Line::Lost);
  EXPECT_EQ(tree.LineOf(1, 2), MatchTree::Line::WonToFinal);
  EXPECT_TRUE(tree.Champion().IsEmpty());
}

TEST_F(MatchTreeTest, AWarOfThreeMatchesEndsInItsSecondRound) {
  Match(1, 1, 1, 2, 1);
  Match(1, 2, 3, 0, 3);
  Match(2, 1, 1, 3, 3);
  // With the war finished, the winner of the last match played is champion, although there is no
  // third round. Club 3 came this far past club 0, that is without an opponent.
  const MatchTree tree(matches, /*is_finished=*/true);
  EXPECT_EQ(tree.Champion().clubId, 3);
  EXPECT_TRUE(tree.At(1, 2).isAlive);
  EXPECT_FALSE(tree.At(1, 0).isAlive);
  // Round 9 and group 5 lie outside the tree. Nothing is compared below, as the tree only has to
  // be built without failing on them.
  Match(9, 1, 1, 2);
  Match(1, 5, 1, 2);
  MatchTree(matches, /*is_finished=*/true);  // leaves out what has no place
}

class ClubWarTest : public DuelTest {
 protected:
  ClubWarTest() : DuelTest("member") { Open(panels::ClubWarMainPanel); }
};

TEST_F(ClubWarTest, AnAttackTakesStarsFromACityAndIsReported) {
  Tap("battlefield");
  Tap("pager/next");
  Tap("city 2");
  ASSERT_TRUE(IsOpen(panels::ClubWarCityInfoPanel));
  EXPECT_THAT(Texts("starTitle"), ElementsAre("Our share of this city"));
  Tap("attack");
  WatchToTheResult();
  const auto& attacks = ItemsOf(ClubWar::GetCityInfo(ClubWar::State().lastAttackedPlayerKey)->fightInfo);
  int shown = 0;
  // Each lit star adds one, so the sum must equal the stars of the newest attack, which stands
  // first in the list.
  for (const std::string_view star : {"first/lit", "second/lit", "third/lit"}) shown += IsShown(star);
  EXPECT_EQ(shown, attacks.front()->star);
  // Points to a literal, so it stays valid after the sign-in below, when the attack it was chosen
  // from may be gone.
  const std::string_view outcome = attacks.front()->result == 1 ? "The walls fell" : "The walls held";
  LeaveResult();
  ASSERT_TRUE(IsOpen(panels::ClubWarMainBattlePanel));
  EXPECT_THAT(Texts("shownPage"), ElementsAre("2/4")) << "as it was left";
  EXPECT_THAT(Texts("attacksLeft"), ElementsAre("Your attacks left: 2/3"));
  // The key is copied before signing in again, to show later that the same page and place still
  // lead to the same city.
  const int64_t city = ClubWar::State().lastAttackedPlayerKey;

  SignInAgain();
  Open(panels::ClubWarMainPanel);
  Tap("battlefield");
  EXPECT_THAT(Texts("attacksLeft"), ElementsAre("Your attacks left: 2/3"));
  Tap("pager/next");
  Tap("city 2");
  EXPECT_EQ(ClubWar::GetMemberInfo(6, false)->Uid, city);
  EXPECT_THAT(Texts("log"), Contains("Ember"));
  EXPECT_THAT(Texts("log/0"), Contains(Join("Your attack\n", outcome)));
  Tap("log/0/replay");
  WatchAndLeave();
  EXPECT_THAT(Texts("log"), Contains("Ember")) << "back at the city's record";
  Tap("ClubWarCityInfoPanel/closeButton");
  Tap("ClubWarMainBattlePanel/closeButton");
  EXPECT_TRUE(IsOpen(panels::ClubWarMainPanel));
}

TEST_F(ClubWarTest, NoCityLiesInRuinsBeforeItsOwnerIsKnown) {
  // Drops what was loaded by the fixture. With a silent server the battlefield then opens knowing
  // no owner, and must show no city instead of a ruined one.
  SignInAgain();
  Serve(Serving::Silent);
  Open(panels::ClubWarMainBattlePanel);
  EXPECT_FALSE(IsShown("city 1"));
}

TEST_F(ClubWarTest, OnlyCitiesWithAnOwnerHaveStarsToTake) {
  Tap("battlefield");
  const int32_t members = ClubWar::State().clubWarData->groupClubInfo->At(1)->memberNum;
  EXPECT_THAT(Texts("ownSide/starCount"), ElementsAre(EndsWith(Join("/", members * ClubWar::MAX_STAR))));
  EXPECT_TRUE(IsShown("city 5/stars"));
  EXPECT_THAT(Texts("shownSide"), ElementsAre("Their cities"));
  // Three steps from the first page reach the last of four, where the fifth city has no owner and
  // so no stars.
  for (int page = 0; page < 3; ++page) Tap("pager/next");
  EXPECT_FALSE(IsShown("city 5/stars"));
}

TEST_F(ClubWarTest, WhoseClubIsOutReadsThatHeOnlyLooksOn) {
  EXPECT_FALSE(IsShown("looksOn"));
  // Clubs 2 and 3 fight this round and the player's own is in neither place, which is what makes
  // him an onlooker.
  Answer(
      "GC_Show_Club_Fight_Info",
      R"({"clubFightStatus": 2, "roundStatus": 1, "round": 2, "groupClubInfo": [{"clubId": 2, "lv": 1}, {"clubId": 3, "lv": 1}]})");
  EXPECT_THAT(Texts("looksOn"), Contains("Your club is not in this round."));
}

TEST_F(ClubWarTest, ABattlefieldThatIsLeftOpenTellsThatTheRoundIsOver) {
  Tap("battlefield");
  // The war is open and its round settled, which is the phase Accounting. The own club is among
  // the two, so the text is about the round and not about looking on.
  Answer(
      "GC_Show_Club_Fight_Info",
      R"({"clubFightStatus": 2, "roundStatus": 3, "round": 1, "groupClubInfo": [{"clubId": 10001, "lv": 1}, {"clubId": 2, "lv": 1}]})");
  EXPECT_THAT(Texts("attacksLeft"), ElementsAre("This round is over."));
}

TEST_F(ClubWarTest, ItHasItsOwnButtonInTheCity) {
  Close(panels::ClubWarMainPanel);
  GameStateManager::Instance().Start(SceneStart::City);
  Until(GameState::GS_CITY);
  // Waits for the city in steps with a limit, so a panel that never opens fails the test instead
  // of hanging it.
  for (int i = 0; i < 200 && !IsOpen(panels::MainCityPanel); ++i) Settle();
  Tap("topGroup/clubWar");
  EXPECT_TRUE(IsOpen(panels::ClubWarMainPanel));
}

TEST_F(ClubWarTest, ALinkLeadsThereOverTheHall) {
  Close(panels::ClubWarMainPanel);
  GoTo("Club/ClubWarMainPanel");
  for (int i = 0; i < 100 && !IsShown("ClubWarMainPanel/battlefield"); ++i) Settle();
  Pass(2);
  Tap("ClubWarMainPanel/battlefield");
}

TEST_F(ClubWarTest, TheRoundsFollowEachOtherUpToAChampion) {
  ComeBackAfter(3);  // into the first result
  Open(panels::ClubWarMainPanel);
  EXPECT_THAT(Texts("roundWon"), Contains("Winner"));
  EXPECT_EQ(WhyNoBattle(), "Competition_battleOVer");
  Tap("distribution");
  for (int i = 0; i < 100 && !IsShown("warehousePage"); ++i) Settle();
  EXPECT_TRUE(IsShown("warehousePage"));
  // Together with the 3 hours above this makes 15, by which time the champion is known.
  ComeBackAfter(12);
  Open(panels::ClubWarMainPanel);
  Tap("tree");
  ASSERT_TRUE(IsOpen(panels::ClubWarQueryTheMatchPanel));
  EXPECT_THAT(Texts("champion"), Not(Contains("Who will win?")));
}

TEST_F(ClubWarTest, TheWidestNamesCanBeReadInTheTreeOnEachScreen) {
  Serve(Serving::Tagged);
  Open(panels::ClubWarQueryTheMatchPanel);
  ExpectReadable(*this, "rounds1", "clubName", 8);
}

// Since the new day began, which sends everybody to the login.
int HoursOfServersDay() {
  constexpr int kDayBegins = 5;
  const LocalTime now = ServerDateTime(ServerNow());
  // Counts from five in the morning: 03:20 gives (3 + 24 - 5) % 24 = 22 and 05:00 gives 0. Adding
  // 24 keeps the value from going below zero.
  return static_cast<int>((now - std::chrono::floor<std::chrono::days>(now)) / 1h + 24 - kDayBegins) % 24;
}

TEST_F(ClubWarTest, ATreeThatIsLeftOpenFollowsTheWar) {
  // The 15 hours must fit before the next day begins, or the login would replace the tree. The
  // added 1 covers the begun hour that rounding drops. At hour 10, 10 + 1 + 15 is over 24, and 18
  // hours later it is hour 4, which fits. Skipping a whole war keeps the champion undecided at the
  // start.
  constexpr int kToChampion = 15, kWholeWar = 18;  // hours
  while (HoursOfServersDay() + 1 + kToChampion > 24) ComeBackAfter(kWholeWar);
  Open(panels::ClubWarMainPanel);
  Tap("tree");
  EXPECT_THAT(Texts("champion"), Contains("Who will win?"));
  // Time passes with the tree still open, so the champion has to appear without the panel being
  // opened again.
  LetHoursPass(kToChampion);
  Pass(6);  // the same is not asked for at once
  Settle();
  EXPECT_THAT(Texts("champion"), Not(Contains("Who will win?")));
}

}  // namespace
}  // namespace game::club_war
