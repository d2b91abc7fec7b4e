/*
 * Leads the tournament through its phases: signing up, the auditions, the knock-out with its bets,
 * the rewards and the next list. Most tests stay in one phase and push the client on with a
 * made-up status answer, while the whole tournament runs against a server process whose clock is
 * moved ahead. The fixtures differ in who signs in and how far he has come. Messages are collected
 * between calls of Sent, so a test takes the old ones first when it wants to see only what one tap
 * causes.
 */
#include "tables/rows/competition.h"
#include "app/server_process.h"
#include "core/durations.h"
#include "data/items/owned.h"
#include "data/mail/mail_data_center.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "enums/game_flow.h"
#include "enums/items.h"
#include "features/competition/competition_rules.h"
#include "panels/CompetitionBetChooseType.h"
#include "panels/CompetitionBetPanel.h"
#include "panels/CompetitionPanel.h"
#include "panels/CompetitionRankingPanel.h"
#include "panels/CompetitionSignUpPanel.h"
#include "panels/CompetitiveEntranceUIpanel.h"
#include "protocol/system.h"
#include "support/duel_test.h"
#include "support/readable.h"
#include "widgets/stage/model.h"

namespace game::competition {
namespace {

using namespace testing;
using Competition = CompetitionDataCenter;

// Players are told apart by their role key.
bool IsOwn(const Shared<ContestRoleInfo>& player) {
  return player->roleKey == RoleDataCenter::Info().roleKey;
}
// indexEliminate counts from 1 and the cards on the screen from 0, so an index of 3 means card 2.
// The player must be among those who can be bet on, since the result of the search is used
// unchecked.
int OwnCard() {
  return (*std::ranges::find_if(Competition::State().betRoleInfoList, IsOwn))->indexEliminate - 1;
}
// Of somebody on whom the player may bet, since it isn't himself.
int OtherCard() {
  // Takes the first in the list who is somebody else, so repeated calls give the same card as long
  // as the list stays as it is.
  return (*std::ranges::find_if_not(Competition::State().betRoleInfoList, IsOwn))->indexEliminate - 1;
}

// The tournament has just opened its list.
class SignUpTest : public GameTest {
 protected:
  SignUpTest() : GameTest("veteran") { Open(panels::CompetitionPanel); }
};

// The player has come through the auditions, and bets are taken.
class BestEightTest : public DuelTest {
 protected:
  // Not everybody does each time.
  BestEightTest() : DuelTest("reveller") {
    // The coin is offered to those who are in the knock-out, so its button tells who has come
    // through. The first player who sees it stays signed in for the test.
    for (const char* player : {"reveller", "star10", "star9"}) {
      SignIn(player);
      Open(panels::CompetitionPanel);
      if (IsShown("toss")) break;
    }
  }
};

// Rows count from 0 and teams from 1, hence the second row sends team 2. The sign-up is looked at
// again after a new login, which proves that the server has kept it.
TEST_F(SignUpTest, APlayerJoinsATeamOnce) {
  Tap("signUp");
  Tap("teams/1");
  Tap("join");
  Tap("UILogPanel/OKBtn");
  EXPECT_THAT(Sent(), Contains("CG_ContestSignup teamNum=2"));
  EXPECT_FALSE(IsOpen(panels::CompetitionSignUpPanel));
  EXPECT_THAT(Texts("signUp"), Contains("Signed up"));
  SignInAgain();
  Open(panels::CompetitionPanel);
  EXPECT_THAT(Texts("signUp"), Contains("Signed up"));
  Tap("ownTab");
  EXPECT_TRUE(IsShown("noMatch"));
}

// The list closes while the player is still being asked whether he is sure. Both the question and
// the panel below it have to go, since an answer would come too late.
TEST_F(SignUpTest, TheChoiceOfATeamEndsWithTheList) {
  Tap("signUp");
  Tap("join");
  Answer("GC_Get_ContestStatus", R"({"status": 2, "round": 0, "stage": 2, "countdown": 9000})");
  EXPECT_FALSE(IsShown("UILogPanel"));
  EXPECT_FALSE(IsOpen(panels::CompetitionSignUpPanel));
  EXPECT_THAT(Texts(), Contains("The list is closed. Come back for the next tournament!"));
}

TEST_F(SignUpTest, OneOfTheLastBestThreeIsApplauded) {
  Tap("first/applaud");
  // Drops the message of the first applause, so that the check below can only find one sent for
  // the second.
  Sent();
  Tap("second/applaud");
  EXPECT_THAT(Sent(), Not(Contains(HasSubstr("CG_Click_Wonderful"))));
  EXPECT_THAT(Texts(), IsSupersetOf({"The last tournament's winners", "You have applauded this time."}));
}

TEST_F(SignUpTest, AWinnerStandsOnTheStageInHisCostume) {
  // Answers with one winner in the given costume, waits a few frames for the figure, and returns
  // the name of its model. The name is copied, because the next answer puts another figure there.
  const auto figure = [this](int32_t costume) {
    Answer("GC_Get_HistroyHigh",
           Join(R"({"roleInfo": [{"roleKey": 5, "heroInfoList": [{"heroId": 10015, "skinId": )", costume,
                "}]}]}"));
    Frames(3);
    return std::string(Find("stagePage/first").GetComponentInChildren<UIModel>()->AssetName());
  };
  constexpr int32_t kHarvestDress = 66001;
  EXPECT_NE(figure(kHarvestDress), figure(0));
}

TEST_F(SignUpTest, TheWidestNamesCanBeReadInTheBracketOnEachScreen) {
  // The panel is closed before the texts are switched and opened afterwards, so that it is filled
  // with what is served from then on.
  Close(panels::CompetitionPanel);
  Serve(Serving::Tagged);
  Open(panels::CompetitionPanel);
  Tap("yesterdayTab");
  ExpectReadable(*this, "bracket", "labelName", 15);
}

// As soon as the status reports a running knock-out, the stage shows that one, and the tab of the
// last tournament no longer opens its page.
TEST_F(SignUpTest, TheLastKnockOutIsWatchedOnlyBetweenTournaments) {
  Tap("yesterdayTab");
  EXPECT_TRUE(IsShown("yesterdayPage"));
  Tap("stageTab");
  Answer("GC_Get_ContestStatus", R"({"status": 3, "round": 1, "stage": 1, "countdown": 9000})");
  EXPECT_TRUE(IsShown("knockout"));
  Tap("yesterdayTab");
  EXPECT_FALSE(IsShown("yesterdayPage"));
}

// The page of the last knock-out is open when the tournament ends. It then has to ask for both the
// new last contest and the player's own fights, or it would go on showing the old ones.
TEST_F(SignUpTest, TheLastKnockOutIsFollowedByTheNextOne) {
  Tap("yesterdayTab");
  Sent();
  Answer("GC_Get_ContestStatus", R"({"status": 11, "countdown": 9000})");
  EXPECT_THAT(Sent(), IsSupersetOf({"CG_Get_LastContest", "CG_Get_SelfContest"}));
}

TEST_F(BestEightTest, TheCityCallsOnlyThoseWhoMayStillJoin) {
  // The wait after the city is reached leaves time for the tournament's news to arrive.
  const auto enter_city = [this] {
    GameStateManager::Instance().Start(SceneStart::City);
    Until(GameState::GS_CITY);
    Pass(1);
  };
  // This player is already in the tournament, so the building stands there without news. The
  // veteran has not signed up and is called.
  enter_city();
  EXPECT_TRUE(IsShown("tournament"));
  EXPECT_FALSE(IsShown("tournament/news"));
  SignIn("veteran");
  enter_city();
  EXPECT_THAT(Texts("tournament/news"), ElementsAre("Sign up!"));
}

TEST_F(BestEightTest, ABetIsPaidAndCounted) {
  Tap("decline");
  // The bet called gold is paid in Silver, so this is the count that has to fall by 20000.
  const int64_t gold = OwnedCount(EItemType::Silver);
  Tap("stagePage/bet");
  const std::string card = Join("candidates/", OtherCard());
  Tap(card + "/bet");
  Tap("goldBet");
  EXPECT_EQ(OwnedCount(EItemType::Silver), gold - 20000);
  EXPECT_TRUE(IsShown(card + "/ownGold"));
  SignInAgain();
  Open(panels::CompetitionPanel);
  // Turning the coin down is not remembered over a login, so it is offered again here and must be
  // declined before the stage can be used.
  Tap("decline");
  Tap("stagePage/bet");
  EXPECT_TRUE(IsShown(card + "/ownGold"));
}

TEST_F(BestEightTest, ACoinIsOfferedOnceInEachTournament) {
  Tap("decline");
  // The first time the knock-out is merely reported again, and the coin turned down must not come
  // back. The second time a new list lies between, which makes it another tournament with a coin
  // of its own.
  for (const bool is_next : {false, true}) {
    if (is_next) Answer("GC_Get_ContestStatus", R"({"status": 1, "countdown": 9000})");
    Answer("GC_Get_ContestStatus", R"({"status": 7, "countdown": 9000})");
    EXPECT_EQ(IsShown("toss"), is_next);
  }
}

TEST_F(BestEightTest, ACoinIsTossedForABoonThatStays) {
  Tap("toss");
  Pass(3);
  // The boon may help or harm, so both signs are allowed.
  EXPECT_THAT(Texts("buffText"), ElementsAre(MatchesRegex("Power [+-].*%")));
  Tap("fine");
  EXPECT_TRUE(IsShown("boon"));
  EXPECT_FALSE(IsShown("invitation"));
  SignInAgain();
  Open(panels::CompetitionPanel);
  // Unlike a coin turned down, a tossed one is settled for good: after the login the boon is there
  // and no further toss is offered.
  EXPECT_FALSE(IsShown("toss"));
  EXPECT_TRUE(IsShown("boon"));
}

TEST_F(BestEightTest, ACardHasRoomForABoonAndForBetsWhichNobodyPlacesOnHimself) {
  Tap("toss");
  Pass(3);
  Tap("fine");
  Tap("stagePage/bet");
  const int own = OwnCard();
  EXPECT_TRUE(IsShown(Join("candidates/", own, "/boon")));
  // Flipping the lowest bit gives the other card of the pair: 4 becomes 5, and 5 becomes 4.
  const int other = own ^ 1;  // beside it
  Tap(Join("candidates/", own, "/bet"));
  EXPECT_FALSE(IsOpen(panels::CompetitionBetChooseType));
  EXPECT_THAT(Texts(), Contains("Nobody bets on himself."));
  // Both kinds of bet go on the same card, to fill it as far as possible.
  for (const char* bet : {"goldBet", "diamondBet"}) {
    Tap(Join("candidates/", other, "/bet"));
    Tap(bet);
  }
  const auto height_of = [this](int card) {
    return Find(Join("candidates/", card, "/player")).WorldPosition().y;
  };
  EXPECT_TRUE(IsShown(Join("candidates/", other, "/ownDiamonds")));
  // One card carries a boon and the other one two bets. Their players must still stand at the same
  // height, so neither addition may push the rest of a card about.
  EXPECT_FLOAT_EQ(height_of(own), height_of(other));
}

TEST_F(BestEightTest, AFightIsWatchedAndOneTapCollectsAllRewards) {
  Tap("decline");
  EXPECT_TRUE(IsShown("ownTab/rewards"));
  Tap("ownTab");
  const int64_t points = OwnedCount(EItemType::CompetitionJiFen);
  Tap("previous");
  // The messages up to here are dropped, so that the count below holds only those the one tap on
  // reward sends.
  Sent();
  Tap("reward");
  EXPECT_GT(std::ranges::count_if(Sent(), Matches(StartsWith("CG_Get_ContestReward"))), 1);
  EXPECT_GT(OwnedCount(EItemType::CompetitionJiFen), points);
  while (IsShown("CommonRewardPanel/collect")) Tap("CommonRewardPanel/collect");
  EXPECT_FALSE(IsShown("reward"));
  EXPECT_FALSE(IsShown("ownTab/rewards"));
  // The chosen round is noted before the fight, since the panel must come back on the same page
  // and round.
  const auto watched = Texts("roundName");
  Tap("between/replay");
  WatchAndLeave();
  EXPECT_TRUE(IsShown("ownPage"));
  EXPECT_EQ(Texts("roundName"), watched);
}

// The player stays while the minutes pass on the server, and the panel with him.
class WholeTournamentTest : public GameTest {
 protected:
  WholeTournamentTest() : GameTest("veteran") {
    SignIn("veteran", Server());
    Open(panels::CompetitionPanel);
  }
  // The minute is counted from the start and not from the last call. The server takes hours, so 15
  // is sent as 0.25. Asking for the time afterwards tells the client of the jump, and the pause
  // lets the panels react to it.
  void PassUntilMinute(double minute) {
    Server().Get(Join("/misbehave?ahead=", std::to_string(minute / 60)));
    SystemCGMessage::CG_Sys_GetTime();
    Settle();
    Pass(6);
  }
  static int64_t OwnLetters() {
    return std::ranges::count_if(ItemsOf(MailDataCenter::Mails()), [](const auto& mail) {
      return mail->email->title == "function_tournament";
    });
  }
  static ServerProcess& Server() {
    // Built at the first call and kept until the program ends, so the login and the later jumps in
    // time reach the same server.
    static ServerProcess server;
    return server;
  }
};

TEST_F(WholeTournamentTest, ItsFirstVisitShowsTheMatchesThatWereDrawnSinceTheLogin) {
  SignInAgain();
  // The client asks for the contest before any match of the knock-out is drawn. What it holds is
  // therefore out of date when the panel opens, and the panel has to fetch the bracket anew.
  ContestCGMessage::CG_Get_MainContestInfo();  // as the city does
  PassUntilMinute(18.1);
  Open(panels::CompetitionPanel);
  EXPECT_TRUE(IsShown("knockout"));
  const auto texts = Texts("stagePage/bracket");
  // Without a second text the next check would read past the end, so the test stops here.
  ASSERT_THAT(texts, SizeIs(Gt(1u)));
  EXPECT_NE(texts[1], "Not known yet") << "the first of the quarter-finals";
}

// One panel stays open over the entire tournament, so each change of phase must reach it without
// being opened again.
TEST_F(WholeTournamentTest, AnOpenScreenLeadsFromTheListToTheNextOne) {
  Tap("signUp");
  Tap("join");
  Tap("UILogPanel/OKBtn");
  PassUntilMinute(7.7);  // two auditions
  EXPECT_TRUE(IsShown("knockout"));
  Tap("ownTab");
  EXPECT_TRUE(IsShown("match"));
  Tap("reward");
  while (IsShown("CommonRewardPanel/collect")) Tap("CommonRewardPanel/collect");
  Tap("previous");
  const auto looked_at = Texts("roundName");
  PassUntilMinute(8.7);
  // News of the running round must not pull the player away from the earlier one he has chosen to
  // look at.
  EXPECT_EQ(Texts("roundName"), looked_at) << "while the next round is fought";
  Tap("stageTab");

  PassUntilMinute(15);
  // Whether he has come through the auditions varies from run to run, and only then is there a
  // coin to turn down.
  if (IsShown("decline")) Tap("decline");
  Tap("stagePage/bet");
  // Six bets are tried and five are counted, which is the limit in this tournament.
  for (int bet = 0; bet < 6; ++bet) {
    Tap(Join("candidates/", OtherCard(), "/bet"));
    Tap("goldBet");
  }
  EXPECT_EQ(Competition::State().bettingCount, 5);
  PassUntilMinute(18.8);
  EXPECT_FALSE(IsOpen(panels::CompetitionBetPanel)) << "the first fights of the knock-out are over";
  EXPECT_TRUE(IsShown("knockout"));

  PassUntilMinute(22);
  EXPECT_FALSE(IsShown("missed")) << "he was there";
  Tap("ownTab");
  // His way may end in the auditions or in the knock-out, so either text is right.
  EXPECT_THAT(Texts("match"), Contains(AnyOf(EndsWith("Bravo!"), HasSubstr("auditions"))))
      << "how far he came";
  PassUntilMinute(27);
  EXPECT_THAT(Texts("signUp"), Contains("Sign up")) << "the next list, in place of his own fights";
  MailDataCenter::RequestMailList(false);
  Settle();
  EXPECT_EQ(OwnLetters(), 1) << "what the other matches brought";
  Tap("yesterdayTab");
  Tap("toOwn");
  EXPECT_TRUE(IsShown("fought/0"));
}

class OnlookerTest : public DuelTest {
 protected:
  OnlookerTest() : DuelTest("veteran") {}
};

// The list of modes lies below the tournament when the fight begins. Coming back has to restore
// both, in the same order, so that closing the upper one shows the list.
TEST_F(OnlookerTest, TheListOfModesIsThereAgainBehindAWatchedFight) {
  Open(panels::CompetitiveEntranceUIpanel);
  Open(panels::CompetitionPanel);
  Tap("yesterdayTab");
  Tap("yesterdayPage/bracket/replay");
  WatchAndLeave();
  EXPECT_TRUE(IsShown("yesterdayPage"));
  Close(panels::CompetitionPanel);
  EXPECT_TRUE(IsOpen(panels::CompetitiveEntranceUIpanel));
}

TEST(CompetitionRulesTest, TheCityLooksAMinuteAfterEachTurnOfTheDay) {
  CompetitionConstantsTemplateVO times;
  // The times are milliseconds of the day, so an hour and the 60'000 of a minute can be added up
  // directly.
  times.signupStart = 10 * kHour;
  // This ends at 12:59:30, and the look is due at 13:00 sharp: the seconds are dropped before the
  // minute is added.
  times.signupEnd = 12 * kHour + 59 * 60'000 + 30'000;
  times.auditionStart = 23 * kHour;
  times.roundTime = 600'000;  // the last round ends after midnight
  // Each look starts where the one before it ended, so a moment that has just come must not be
  // returned again. From 23:00, eleven rounds of ten minutes last until 24:50, and the look at
  // 24:51 stays above 24 hours instead of starting again at 0.
  const std::pair<int64_t, int64_t> cases[] = {{9 * kHour, 10 * kHour + 60'000},
                                               {10 * kHour + 60'000, 13 * kHour},
                                               {13 * kHour, 23 * kHour + 60'000},
                                               {23 * kHour + 60'000, 24 * kHour + 51 * 60'000}};
  for (const auto& [now, next] : cases) EXPECT_EQ(NextLook(times, 0, now), next) << now;
}

}  // namespace
}  // namespace game::competition
