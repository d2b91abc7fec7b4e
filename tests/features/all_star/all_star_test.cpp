/*
 * Drives the two championships, the one of the own server and the one between servers, through
 * their screens against a test server. Each fixture signs in a sample player who stands at a
 * certain stage, so a test can begin there without playing up to it. Three fixtures keep a server
 * of their own and put its clock forward, to follow a player through the stages. Other tests feed
 * in an answer or change the client's data and publish it, which makes the open screens redraw. A
 * new login in the middle of a test shows that the result was kept beyond the screen.
 */
#include "app/back_key.h"
#include "app/server_process.h"
#include "data/all_star/all_star_data_center.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/formation/duellists.h"
#include "data/lists.h"
#include "data/mail/mail_data_center.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/ALLSTAR_CHAMPION_DETAIL.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/accelerometer.h"
#include "engine/ui/sprite.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "features/all_star/guess.h"
#include "features/all_star/rewards.h"
#include "features/all_star/rounds.h"
#include "framework/ui_context.h"
#include "panels/AllStarAwardPanel.h"
#include "panels/AllStarBuyChallege.h"
#include "panels/AllStarChampionBattlePanel.h"
#include "panels/AllStarEnterPanel.h"
#include "panels/AllStarGuessHistoryPanel.h"
#include "panels/AllStarGuessPanel.h"
#include "panels/AllStarLastRankPanel.h"
#include "panels/AllStarPanel.h"
#include "panels/AllStarPreheatingPanel.h"
#include "panels/AllStarRankUpPanel.h"
#include "panels/AllStarViewFightPanel.h"
#include "panels/CombineShopPanel.h"
#include "panels/CrossServAllStarScorebattle_Battle.h"
#include "panels/CrossServAllStarScorebattle_Rank.h"
#include "panels/CrossServerAllStarBlessingPanel.h"
#include "panels/CrossServerAllStarChampionshipsMatchPanel.h"
#include "panels/CrossServerAllStarEntranceUIpanel.h"
#include "panels/CrossServerAllStarGroupPhasePanel.h"
#include "panels/CrossServerAllStarGuessAwardPanel.h"
#include "panels/CrossServerAllStarGuessMainPanel.h"
#include "panels/CrossServerAllStarHonorPanel.h"
#include "panels/CrossServerAllStarInspirePanel.h"
#include "panels/CrossServerAllStarInvitationPanel.h"
#include "panels/CrossServerAllStarPreheatingEndPanel.h"
#include "panels/CrossServerAllStarQualifyingPanel.h"
#include "panels/CrossServerAllStarViewFightPanel.h"
#include "panels/FormationOthersPanel.h"
#include "panels/FormationPanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "panels/RoleGodBeastDetailPanel.h"
#include "panels/WorldBossEntencePanel.h"
#include "protocol/system.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/duel_test.h"
#include "widgets/grid/super_grid.h"

namespace game::all_star {
namespace {

using namespace testing;
using LocalStars = AllStarDataCenter;
using WorldStars = CrossServAllStarDataCenter;

// How the screen of the bets between servers is opened: on a page, and from where.
constexpr int32_t kMatchBets = 0, kChampionBets = 1, kBetHistory = 2, kFromGroups = 1;

// Holds only what has been fetched, so the tests call RequestMailList and Settle first.
std::vector<std::string> MailTitles() {
  std::vector<std::string> titles;
  for (const auto& mail : ItemsOf(MailDataCenter::Mails())) titles.push_back(mail->email->title);
  return titles;
}

// The sample players star1 to star10 are each in another stage of the two championships: that of the own
// server (Local), and that between servers (World).
struct QualifyingTest : DuelTest {
  QualifyingTest() : DuelTest("star2") {}
  // Looks the player up by his role key in the ladder that was last received. 0 means that he is
  // not in it; otherwise a smaller number is a better place.
  static int32_t OwnPlace() {
    const auto answer = WorldStars::GetPlayerPerBattle();
    const auto own = FirstWhere(*answer->crossArenaRankBean, [](const auto& player) {
      return player->roleId == RoleDataCenter::Info().roleKey;
    });
    return own ? own->rank : 0;
  }
};
struct QualifiedTest : GameTest {
  QualifiedTest() : GameTest("star3") {}
};
struct QuarterFinalTest : DuelTest {
  QuarterFinalTest() : DuelTest("star4") {}
};
struct WarmUpTest : DuelTest {
  WarmUpTest() : DuelTest("star1") {}
};

struct ScoreBattleTest : DuelTest {
  ScoreBattleTest() : DuelTest("star4") {}
};
struct DrawnGroupsTest : DuelTest {
  DrawnGroupsTest() : DuelTest("star6") {}
};
struct GroupsTest : DuelTest {
  GroupsTest() : DuelTest("star7") {}
};
struct FinalTest : GameTest {
  FinalTest() : GameTest("star9") {}
};
// Stays signed in while the server's time passes, and asks what goes on.
struct LongEveningTest : FinalTest {
  // The base class has signed in already; this second login moves the player to the server whose
  // clock the test puts forward.
  LongEveningTest() { SignIn("star9", Server()); }
  // Counts from the start of the server and not from the last call: 6 and then 86.5 end at 86.5
  // minutes. The server takes hours, hence the division by 60. Asking for the stage afterwards
  // makes the client notice the change.
  void PassMinutes(double minutes) {
    Server().Get(Join("/misbehave?ahead=", std::to_string(minutes / 60)));
    WorldStars::RequestDataByStatus(WorldStars::Stage::CSASS_None);
    Settle();
  }
  static ServerProcess& Server() {
    // Started at the first use and shared by the tests of this fixture that run in the same
    // process.
    static ServerProcess server;
    return server;
  }
};

// Stays from the warm-up of an edition until the next one; both championships begin in minutes of their own.
struct WholeEditionTest : DuelTest {
  WholeEditionTest() : DuelTest("star1") { SignIn("star1", Server()); }
  // Unlike the one above, this adds up: calls with 5 and 5.5 put the server 10.5 minutes ahead.
  // The client asks for the new time first; then time runs on, so that screens waiting for the end
  // of a step can react, and what they request is awaited.
  void PassMinutes(double minutes) {
    Server().Get(Join("/misbehave?ahead=", std::to_string((passed_ += minutes) / 60)));
    SystemCGMessage::CG_Sys_GetTime();
    Settle();
    Pass(6);
    Settle();
  }
  static ServerProcess& Server() {
    static ServerProcess server;
    return server;
  }

 private:
  // Each test gets a new fixture and so begins at 0 again, though the server process may be the
  // same.
  double passed_ = 0;
};

struct FinalistTest : GameTest {
  FinalistTest() : GameTest("star10") {}
};

// The player of the qualifying goes on with the championship, whose minutes pass while he is away. Players
// qualify until minute 12 and fight for scores from 14 to 20. Then the groups are drawn, which fight from 23
// on, and by 39 there is a champion.
struct WholeChampionshipTest : QualifyingTest {
  WholeChampionshipTest() { SignIn("star2", Server()); }
  // Takes a minute of the championship, not a span. The server starts in minute 3, so minute 13
  // means 10 minutes ahead, or 1/6 of an hour. The new login fetches everything as it stands then.
  void ComeBackInMinute(double minute) {
    constexpr double kFirst = 3;
    Server().Get(Join("/misbehave?ahead=", std::to_string((minute - kFirst) / 60)));
    SignInAgain();
  }
  static ServerProcess& Server() {
    static ServerProcess server;
    return server;
  }
};

TEST_F(WholeChampionshipTest, APlayerQualifiesCheersWatchesBetsAndCollects) {
  constexpr int32_t kQualified = 40;
  Open(panels::CrossServerAllStarQualifyingPanel);
  Tap("team");
  Frames(5);
  Tap("saveFomationBtn");
  Pass(3);
  // Fights the first rival until the place is good enough, at most once in each of the minutes 4
  // to 9, which leaves time before the qualifying ends in minute 12. Coming back also reloads the
  // ladder that OwnPlace reads.
  for (int minute = 4; OwnPlace() > kQualified && minute < 10; ++minute) {
    Tap("rivals/0/fight");
    WatchAndLeave();
    ComeBackInMinute(minute);
    Open(panels::CrossServerAllStarQualifyingPanel);
  }
  ASSERT_LE(OwnPlace(), kQualified);

  // Between the end of the qualifying and the first fight for scores, when the contenders can be
  // cheered.
  ComeBackInMinute(13);
  Open(panels::CrossServerAllStarPreheatingEndPanel);
  ASSERT_TRUE(WorldStars::GetSelfScoreBattle());
  Tap("players/0/cheer");
  Tap("max");
  Tap("CrossServerAllStarInspirePanel/sure");
  Tap("collect");
  EXPECT_THAT(Texts("CommonRewardPanel"), Not(IsEmpty()));

  // Just before the fights for scores end in minute 20, so that there is one to replay.
  ComeBackInMinute(19.5);
  Open(panels::CrossServAllStarScorebattle_Battle);
  Tap("fights/0/replay");
  WatchAndLeave();

  // The groups are drawn but do not fight before minute 23, so bets are still taken.
  ComeBackInMinute(21.5);
  Open(panels::CrossServerAllStarGuessMainPanel, {kMatchBets, kFromGroups});
  // 50 * 1.15 is 57.5, of which the screen shows the whole part.
  EXPECT_THAT(Texts(), testing::Contains("57")) << "50, and 15% for the bets of this edition";
  // The first entry names its type, which lets the second one be written as bare braces.
  for (const auto& [bet, way] :
       {std::pair("matches/0/bet", "way 1/choose"), {"matches/1/bet", "way 4/choose"}}) {
    Tap(bet);
    Tap(way);
    Tap("confirm");
  }

  ComeBackInMinute(25);
  Open(panels::CrossServerAllStarGuessMainPanel, {kBetHistory, kFromGroups});
  ASSERT_EQ(WorldStars::State().BetList.size(), 2);
  for (const auto& bet : WorldStars::State().BetList) {
    const auto match =
        FirstWhere(WorldStars::GetPlayer16(), [&](const auto& one) { return one->group == bet->groupId; });
    // The bet counts the sides from 1 and WinnerOf counts them from 0, so a betResult of 1 is
    // right when WinnerOf gives 0. The verdict is worked out from the match itself, because the
    // outcome of the fights is not fixed here.
    const bool right = WinnerOf(*match) == static_cast<size_t>(bet->betResult - 1);
    EXPECT_EQ(bet->resultStatus, right ? kRight : kWrong);
  }

  // Past minute 39, when the champion is known and the prizes have gone out by mail.
  ComeBackInMinute(45);
  MailDataCenter::RequestMailList(false);
  Settle();
  EXPECT_THAT(MailTitles(), IsSupersetOf({"WorldStar_Mail_Prize", "WorldStar_Mail_Reached"}));
  Open(panels::CrossServerAllStarHonorPanel);
  Tap("collectPrize");
  EXPECT_THAT(Texts("CommonRewardPanel"), Not(IsEmpty()));
}

TEST_F(WholeChampionshipTest, WhoeverHasNotQualifiedWatchesTheContenders) {
  // No fight was won before, so the player is not among the contenders. He still gets the first
  // row, but as an onlooker: without a button to cheer for himself, and without the team and the
  // fights in the footer.
  ComeBackInMinute(15);
  Open(panels::CrossServAllStarScorebattle_Rank);
  EXPECT_THAT(Texts("players/0"),
              testing::IsSupersetOf<std::string>({RoleDataCenter::Info().name, "You watch"}));
  EXPECT_FALSE(IsShown("players/0/cheer"));
  EXPECT_TRUE(IsShown("players/4/cheer"));
  EXPECT_FALSE(IsShown("footer/team"));
  EXPECT_FALSE(IsShown("footer/fights"));
}

TEST_F(QualifyingTest, TheChampionIsCalledSoAfterTheFinal) {
  // Takes the place of the fixture's star2, who is still in the qualifying.
  SignIn("star10");
  Open(panels::CrossServerAllStarChampionshipsMatchPanel);
  EXPECT_THAT(Texts("standing/onlooker"), ElementsAre("You are the champion!"));
  EXPECT_FALSE(IsShown("standing/team")) << "which fights no more";
}

TEST_F(QualifyingTest, AWonChallengeMovesThePlayerUpTheLadder) {
  Open(panels::CrossServerAllStarEntranceUIpanel);
  Tap("sections/0/enter");
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarQualifyingPanel));
  const int32_t before = OwnPlace();
  Tap("rivals/0/fight");
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarQualifyingPanel));
  const int32_t after = OwnPlace();
  // Moving up means a smaller number. The place is compared again after a new login, so that a
  // change in the client alone would not pass.
  EXPECT_LT(after, before);
  EXPECT_THAT(Texts("fightsLeft"), ElementsAre(HasSubstr("9")));
  SignInAgain();
  Open(panels::CrossServerAllStarQualifyingPanel);
  EXPECT_EQ(OwnPlace(), after);
}

TEST_F(WarmUpTest, NoFightIsSoldOnceTheLadderIsOver) {
  Open(panels::AllStarPanel);
  Tap("buy");
  ASSERT_TRUE(IsOpen(panels::AllStarBuyChallege));
  // Comes in while the purchase is open, as it does when the ladder ends in the middle of it. The
  // answer alone must close the screen, without a tap.
  Answer("GC_Show_AllStar", R"({"period": 3})");
  EXPECT_FALSE(IsOpen(panels::AllStarBuyChallege));
}

TEST_F(QualifiedTest, EachPlaceOfTheKnockoutHasAName) {
  constexpr int32_t kLast = 16;
  for (int32_t place = 1; place <= kLast; ++place) EXPECT_NE(PlaceName(place), "") << place;
  // One past the last place gives an empty name instead of one that is made up.
  EXPECT_EQ(PlaceName(kLast + 1), "");
}

TEST_F(QualifiedTest, EnoughCheersBringAReward) {
  Open(panels::CrossServerAllStarPreheatingEndPanel);
  const auto popularity = [this] { return Texts("players/0/popularity").front(); };
  const std::string before = popularity();
  // Sets the amount for one contender to the maximum and gives up. The next one must start from 1
  // again, or a player would spend on him what he had chosen for another.
  Tap("players/1/cheer");
  Tap("max");
  Close(panels::CrossServerAllStarInspirePanel);
  Tap("players/0/cheer");
  EXPECT_EQ(Texts("cheered"), Texts("players/0/labelName"));
  EXPECT_THAT(Texts("stepper"), testing::Contains("1")) << "whatever the other one was to get";
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarInspirePanel));
  Tap("max");
  Tap("CrossServerAllStarInspirePanel/sure");
  EXPECT_FALSE(IsOpen(panels::CrossServerAllStarInspirePanel));
  EXPECT_NE(popularity(), before);
  Tap("collect");
  EXPECT_THAT(Texts("CommonRewardPanel"), Not(IsEmpty()));
  SignInAgain();
  Open(panels::CrossServerAllStarPreheatingEndPanel);
  // The reward was taken before the new login, so it must not be offered again.
  EXPECT_FALSE(IsShown("collect"));
}

TEST_F(QualifyingTest, ABetIsPlacedOnceAndSettledWhenItsRoundIsOver) {
  Open(panels::AllStarChampionBattlePanel);
  const int64_t gold = RoleDataCenter::Resources().gold;
  Tap("bracket/rounds/0/0/bet");
  ASSERT_TRUE(IsOpen(panels::AllStarGuessPanel));
  Tap("way 1/choose");
  Tap("confirm");
  EXPECT_LT(RoleDataCenter::Resources().gold, gold);
  // The button to bet gives way to one that shows the player's own bet. That one opens the same
  // screen, but without anything to confirm, which is what keeps a second bet from being placed.
  EXPECT_FALSE(IsShown("bracket/rounds/0/0/bet"));
  Tap("bracket/rounds/0/0/ownBet");
  EXPECT_TRUE(IsShown("placed"));
  EXPECT_FALSE(IsShown("confirm"));
  SignInAgain();
  Open(panels::AllStarGuessHistoryPanel);
  EXPECT_THAT(Texts("betsPlaced/0"), testing::Contains("Your bet"));
  ComeBackAfter(1);
  Open(panels::AllStarGuessHistoryPanel);
  // Either verdict will do, since the fights decide it; what counts is that the bet is no longer
  // open.
  EXPECT_THAT(Texts("betsPlaced/0"), testing::Contains(AnyOf("Right", "Wrong")));
}

TEST_F(QualifyingTest, ASeatIsDrawnOnceAndCanWait) {
  Open(panels::AllStarChampionBattlePanel);
  Tap("draw");
  // The back key puts the draw off. The bracket must stay open below, and the second tap on the
  // button must bring the draw back.
  ReturnUtil::AndroidEscapeForReturn();
  Settle();
  Pass(1);
  ASSERT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
  EXPECT_FALSE(IsShown("drawSeat"));
  Tap("draw");
  // Two readings are needed, since a shake shows in the change between them: the first is at rest
  // and the second is 3 to the side.
  for (const float sideways : {0.0f, 3.0f}) {  // the device is shaken
    Accelerometer::Current().Report({sideways, 0, 1});
    Frames(1);
  }
  Settle();
  Tap("later");  // it is too late for that
  Pass(1);
  // The sensor is released once the seat is drawn, so it does not go on running behind the
  // bracket.
  EXPECT_FALSE(Accelerometer::Exists());
  EXPECT_THAT(Texts("UILogPanel"), testing::Contains(HasSubstr("seat")));
  Tap("UILogPanel/OKBtn");
  EXPECT_FALSE(IsShown("draw"));
}

TEST_F(QualifyingTest, GemsAreStakedOnAResultAndComeBackByItsOdds) {
  Open(panels::AllStarChampionBattlePanel);
  // On one of them the player himself plays, and of some matches the score is certain.
  for (int match = 0; match < 4; ++match) {
    Tap(Join("bracket/rounds/0/", match, "/bet"));
    if (IsShown("winnerStakes")) Tap("scoreStakes");
    // Odds with a × show that this score can be bet on. The loop then stops with the screen still
    // open, and the steps below go on in it; otherwise it is closed before the next match is
    // tried.
    if (IsShown("option 2") && testing::Matches(testing::Contains(HasSubstr("×")))(Texts("option 2"))) break;
    Close(panels::AllStarGuessPanel);
  }
  // Nothing is chosen yet, so this must bring a hint and leave the screen open.
  Tap("confirm");
  EXPECT_THAT(Texts(), testing::Contains("Choose what you bet on."));
  const int64_t gems = RoleDataCenter::Resources().diamond;
  EXPECT_FALSE(IsShown("firstFights/fight 1"));
  Tap("option 2/choose");
  const auto mark = [this](std::string_view fight) {
    return Find(fight).GetComponent<UISprite>()->SpriteName();
  };
  // Option 2 stands for 2:1, which leaves one fight to the other side. The preview puts that loss
  // in fight 1 or fight 3, so fight 2 is won in the first row and lost in the second.
  EXPECT_EQ(mark("firstFights/fight 2"), "marks/glyph_check");
  EXPECT_EQ(mark("secondFights/fight 2"), "marks/glyph_close");
  EXPECT_THAT(Texts("stakeGain"), ElementsAre(HasSubstr("gems")));
  Tap("confirm");
  Tap("UILogPanel/OKBtn");
  EXPECT_FALSE(IsOpen(panels::AllStarGuessPanel));
  // The stake of 10 is gone as soon as the question is answered. The history must name the same 10
  // together with the score after a new login.
  EXPECT_EQ(RoleDataCenter::Resources().diamond, gems - 10);
  SignInAgain();
  Open(panels::AllStarGuessHistoryPanel);
  EXPECT_THAT(Texts("betsPlaced/0"), testing::IsSupersetOf<std::string>({"2:1", "10", "Your bet"}));
}

TEST_F(DrawnGroupsTest, TheFinalsCardTellsWhenItBeginsAndTakesBets) {
  Open(panels::AllStarChampionBattlePanel);
  // Before the first fight there is a countdown and a bet to place, but nothing to watch. The next
  // test has the opposite case.
  EXPECT_THAT(Texts("finalClock"), ElementsAre(HasSubstr("Begins in")));
  EXPECT_FALSE(IsShown("finalView"));
  Tap("finalCard/bet");
  EXPECT_TRUE(IsOpen(panels::AllStarGuessPanel));
}

TEST_F(GroupsTest, TheFinalsCardCountsItsFightsAndShowsThem) {
  Open(panels::AllStarChampionBattlePanel);
  EXPECT_THAT(Texts("finalFights"), ElementsAre("Fights so far: 2"));
  EXPECT_THAT(Texts("finalClock"), ElementsAre(StartsWith("Goes on")));
  EXPECT_FALSE(IsShown("finalCard/bet"));
  Tap("upperTab");
  EXPECT_FALSE(IsShown("finalCard"));
  Tap("tabs/tab");
  // Changes the client's own copy of the last fight. Publishing is what tells the screen to read
  // it again, and the frames give it time to redraw. The clock then counts to the end of this
  // fight instead of to the next one.
  LocalStars::State().allStarChampionGameData->championGameList->back()->winuid = 7;  // the last fight runs
  Publish(EmDataType::ALLSTAR_CHAMPION_DETAIL);
  Frames(3);
  EXPECT_THAT(Texts("finalClock"), ElementsAre(StartsWith("Ends")));
  Tap("finalView");
  EXPECT_TRUE(IsOpen(panels::AllStarViewFightPanel));
}

TEST_F(QuarterFinalTest, ABetOnAWrongScoreKeepsTheWinnersCrown) {
  Open(panels::AllStarGuessHistoryPanel);
  // Each row is the result that is sent and who should wear the crown: 1 the first player, 2 the
  // second, 0 nobody. The resultStatus stays 2 throughout, so the crown has to follow the result
  // and not the fate of the bet.
  for (const auto& [winner, first, second] :
       {std::tuple(1, true, false), {2, false, true}, {0, false, false}}) {
    Answer(
        "GC_AllStar_BetLog",
        Join(
            R"({"betLogList": [{"period": 1, "betType": 1, "betUid": 7, "scoreBetId": 1, "odds": 20000, "betNum": 5,
             "resultStatus": 2, "homeRoleKey": 7, "homeName": "Wren", "guestRoleKey": 8, "guestName": "Pip", "result": )",
            winner, "}]}"));
    EXPECT_EQ(IsShown("betsPlaced/0/first/won"), first) << winner;
    EXPECT_EQ(IsShown("betsPlaced/0/second/won"), second) << winner;
  }
}

TEST_F(QuarterFinalTest, AFightIsWatchedAgainAndLeadsBackToTheBracket) {
  Open(panels::AllStarChampionBattlePanel);
  Tap("bracket/rounds/0/0/replay");
  ASSERT_TRUE(IsOpen(panels::AllStarViewFightPanel));
  Tap("fights/2/replay");
  WatchAndLeave();
  // The list of fights was opened from the bracket, and it is the bracket that must be there after
  // the replay.
  EXPECT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
}

TEST_F(QuarterFinalTest, AStepThatEndsLeadsToTheNextScreen) {
  ComeBackAfter(1);  // the champion has been crowned meanwhile
  Open(panels::AllStarChampionBattlePanel);
  // Asks for the current step by hand, so that the test need not wait for the screen to do it. The
  // answer replaces the bracket with the final ranking, from which the bracket can still be opened
  // to look back.
  AllstarCGMessage::CG_AllStar_GetStep(true);
  Settle();
  EXPECT_FALSE(IsOpen(panels::AllStarChampionBattlePanel));
  ASSERT_TRUE(IsOpen(panels::AllStarLastRankPanel));
  Tap("playback");
  EXPECT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
}

TEST_F(WarmUpTest, TheLadderTellsOfAPlaceThatWasGained) {
  Open(panels::AllStarPanel);
  Tap("rivals/0/challenge");
  WatchToTheResult();
  EXPECT_THAT(Texts("lblNotGetExtraAward"), ElementsAre(HasSubstr("place on the ladder")));
  LeaveResult();
  EXPECT_TRUE(IsOpen(panels::AllStarRankUpPanel));
  Tap("AllStarRankUpPanel/closeButton");
  // Read after the fight was won and compared after the new login. The award screen has to show
  // the same place.
  const int32_t place = LocalStars::State().allstarData->rank;
  SignInAgain();
  Open(panels::AllStarPanel);
  EXPECT_EQ(LocalStars::State().allstarData->rank, place);
  Open(panels::AllStarAwardPanel, {1});
  EXPECT_THAT(Texts("ownPlace"), ElementsAre(TextOf("AllStar_YourPlace", place)));
  // By then the ladder is over and its prizes are paid. The mail is fetched explicitly before its
  // titles are read.
  ComeBackAfter(1);
  MailDataCenter::RequestMailList(false);
  Settle();
  EXPECT_THAT(MailTitles(), testing::Contains("AllStar_Mail_Ladder"));
}

TEST_F(WarmUpTest, TheCityInvitesToTheWorldChampionshipBeforeItBegins) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  // The invitation comes up by itself some time after the city has opened.
  Pass(2);
  EXPECT_TRUE(IsOpen(panels::CrossServerAllStarInvitationPanel));
}

TEST_F(WarmUpTest, AChampionshipIsNoNewsOnceItWasVisited) {
  for (const auto panel : std::initializer_list<std::string_view>{panels::AllStarPreheatingPanel,
                                                                  panels::AllStarChampionBattlePanel}) {
    // Lit again for each screen, because the first one has put it out and the second would pass
    // without doing anything.
    SetDot(EmRedPointType::AllStarOpen, 1);
    Open(panel);
    EXPECT_FALSE(IsDotLit(EmRedPointType::AllStarOpen)) << panel;
  }
}

TEST_F(WarmUpTest, OneOfTheLastFourIsInvitedWhateverHisPlaceInTheArena) {
  Open(panels::AllStarPreheatingPanel);
  // The player's own role key is put on place 4, the last one that brings an invitation by itself.
  // The text must speak of that and not of his place in the arena.
  Answer("GC_AllStar_EightStrong",
         Join(R"({"rankList": [{"rank": 4, "roleKey": )", RoleDataCenter::Info().roleKey, "}]}"));
  EXPECT_THAT(Texts("arenaPlace"), ElementsAre(HasSubstr("invited again")));
}

TEST_F(WarmUpTest, WhoeverHasNoPlaceInTheArenaIsToldSo) {
  Open(panels::AllStarPreheatingPanel);
  // A rank of 0 stands for no place at all and needs a sentence of its own, or the screen would
  // call him number 0.
  for (const auto& [rank, text] : {std::pair(17, "You are number 17"), {0, "You have no place"}}) {
    Answer("GC_Show_Arenanew", Join(R"({"rank": )", rank, "}"));
    EXPECT_THAT(Texts("arenaPlace"), ElementsAre(StartsWith(text)));
  }
}

TEST_F(ScoreBattleTest, AFightForScoresIsWatchedAgain) {
  Open(panels::CrossServAllStarScorebattle_Battle);
  // The row itself opens the opponent's card, while the button inside it starts the replay. Both
  // are tried, so that one does not swallow the other's tap.
  Tap("fights/0");
  ASSERT_TRUE(IsOpen(panels::OtherPlayerInfoPanel)) << "the opponent's card";
  Close(panels::OtherPlayerInfoPanel);
  Tap("fights/0/replay");
  WatchAndLeave();
  EXPECT_TRUE(IsOpen(panels::CrossServAllStarScorebattle_Battle));
}

TEST_F(ScoreBattleTest, TheFightsOfAnotherLeadBackIntoTheChampionship) {
  Open(panels::CrossServerAllStarEntranceUIpanel);
  Tap("sections/1/enter");
  Tap("contenders");
  Tap("players/1");
  Tap("fights/0/replay");
  // A fight takes the player out of these screens. Afterwards the one he came from must be back on
  // top, with the entrance still below it, so that closing leads out step by step.
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::CrossServAllStarScorebattle_Rank));
  Close(panels::CrossServAllStarScorebattle_Rank);
  EXPECT_TRUE(IsOpen(panels::CrossServerAllStarEntranceUIpanel));
}

TEST_F(ScoreBattleTest, TheContendersSeeANewTeamAtOnce) {
  Open(panels::CrossServAllStarScorebattle_Rank);
  const auto before = Texts("players/0/labelPower");
  Tap("team");
  Frames(5);
  // A tap on a portrait changes the line-up, and with it the power of the team. There is no new
  // login before the comparison, so the list has to follow the saved team by itself.
  Tap("upFormationGrid/item 1/portrait");
  Tap("saveFomationBtn");
  EXPECT_NE(Texts("players/0/labelPower"), before);
}

TEST_F(DrawnGroupsTest, ABetOnAMatchIsKeptUntilTheRoundIsOver) {
  Open(panels::CrossServerAllStarGroupPhasePanel);
  EXPECT_THAT(Texts("matches"), testing::Contains(RoleDataCenter::Info().name)) << "his own area";
  Tap("bets");
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarGuessMainPanel));
  const int64_t gold = RoleDataCenter::Resources().gold;
  Tap("matches/0/bet");
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarGuessAwardPanel));
  Tap("way 1/choose");
  // Confirming closes the screen, takes the coins and removes the button of this match. The
  // history shows the bet as open until the round has been fought.
  Tap("confirm");
  EXPECT_FALSE(IsOpen(panels::CrossServerAllStarGuessAwardPanel));
  EXPECT_LT(RoleDataCenter::Resources().gold, gold);
  EXPECT_FALSE(IsShown("matches/0/bet"));
  SignInAgain();
  Open(panels::CrossServerAllStarGuessMainPanel, {kBetHistory, kFromGroups});
  EXPECT_THAT(Texts("betsPlaced/0"), testing::Contains("Open"));
  ComeBackAfter(1);
  Open(panels::CrossServerAllStarGuessMainPanel, {kBetHistory, kFromGroups});
  EXPECT_THAT(Texts("betsPlaced/0"), testing::Contains(AnyOf("Right", "Wrong")));
}

TEST_F(DrawnGroupsTest, AnOpenBetSaysHowLongItIsTakenAndThatItIsTooLate) {
  Open(panels::CrossServerAllStarGuessMainPanel, {kMatchBets, kFromGroups});
  Tap("matches/0/bet");
  Tap("way 1/choose");
  EXPECT_THAT(Texts("choice"), testing::Contains(HasSubstr("until the first fight is over")));
  // The time runs out while the screen is open and a way is already chosen. The button to confirm
  // has to go all the same, or a bet could be sent after the first fight.
  LetHoursPass(1);
  EXPECT_FALSE(IsShown("confirm"));
  EXPECT_THAT(Texts("choice"), testing::Contains("No more bets are taken."));
}

TEST_F(DrawnGroupsTest, TheChampionWhoWasBackedStandsAmongTheBets) {
  const auto is_dot_lit = [] { return IsDotLit(EmRedPointType::CrossServAllStar_CanBetTimes); };
  // The dot stays lit as long as something can still be bet on. One bet on a champion is not
  // enough to put it out.
  EXPECT_TRUE(is_dot_lit()) << "before the bets have been opened";
  Open(panels::CrossServerAllStarGuessMainPanel, {kChampionBets, kFromGroups});
  Tap("candidates/0/bet");
  Tap("way 1/choose");
  Tap("confirm");
  Tap("historyTab");
  EXPECT_THAT(Texts("betsPlaced/0"), IsSupersetOf({"Your champion", "Open"}));
  constexpr int32_t kOnMatch = 0, kFirstRound = 1, kFirstWins = 1, kStake = 1;
  for (const auto& match : WorldStars::GetPlayer16()) {
    // Sent directly instead of through the screens, one bet for each match, always on the first
    // player to win the first round with a stake of 1. With these and the champion, no bet is left
    // to place.
    CrossallstarCGMessage::CG_Cross_AllStar_Bet(kOnMatch, match->group, kFirstRound, kWithCoins, kFirstWins,
                                                kStake, match->allStarRoleList->front()->roleKey);
  }
  Settle();
  EXPECT_FALSE(is_dot_lit());
}

TEST_F(DrawnGroupsTest, WhoeverIsNotAmongThePlayersLooksOn) {
  Open(panels::CrossServerAllStarGroupPhasePanel);
  EXPECT_TRUE(IsShown("team") && IsShown("prizeLine") && !IsShown("onlooker"));
  // No player has this key, so the client finds itself in none of the groups. Only local data
  // changes; the published update makes the open screen look again.
  WorldStars::State().crossServRoleKey = 1;  // nobody's
  Publish(EmDataType::CrossServAllStarDataUpdate);
  Frames(2);
  EXPECT_FALSE(IsShown("team") || IsShown("prizeLine"));
  EXPECT_TRUE(IsShown("onlooker"));
}

TEST_F(DrawnGroupsTest, WhoeverHasMissedTheGroupsIsSoldNoBlessing) {
  Open(panels::CrossServAllStarScorebattle_Battle);
  EXPECT_TRUE(IsShown("bless"));
  WorldStars::State().crossServRoleKey = 1;  // nobody's
  Publish(EmDataType::CrossServAllStarDataUpdate);
  Frames(2);
  EXPECT_FALSE(IsShown("bless"));
  // The place of the button is taken by the reason why it is gone.
  EXPECT_THAT(Texts("own blessings"), ElementsAre(StartsWith("Your matches are over")));
}

TEST_F(GroupsTest, AMatchIsWatchedAgainAndABlessingGrows) {
  Open(panels::CrossServerAllStarGroupPhasePanel);
  Tap("matches/0/replay");
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarViewFightPanel));
  Tap("fights/0/replay");
  WatchAndLeave();
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarGroupPhasePanel));
  Tap("bless");
  ASSERT_TRUE(IsOpen(panels::CrossServerAllStarBlessingPanel));
  // The effect is compared as text, before and after raising it, and again after a new login to
  // show that the server has kept it.
  const std::string before = Texts("blessing 1/effectNow").front();
  Tap("blessing 1/raise");
  Tap("OKBtn");
  EXPECT_NE(Texts("blessing 1/effectNow").front(), before);
  SignInAgain();
  Open(panels::CrossServerAllStarBlessingPanel);
  EXPECT_NE(Texts("blessing 1/effectNow").front(), before);
}

TEST_F(GroupsTest, NoBlessingIsSoldToWhoeverIsOut) {
  Open(panels::CrossServerAllStarGroupPhasePanel);
  Tap("bless");
  const int64_t own = WorldStars::State().crossServRoleKey;
  for (const auto& match : WorldStars::GetPlayer16()) {
    const int64_t first = match->allStarRoleList->front()->roleKey,
                  second = match->allStarRoleList->back()->roleKey;
    // Leaves the matches of others as they are; only the player's own are rewritten.
    if (first != own && second != own) continue;
    const int64_t winner = first == own ? second : first;
    // Gives all three fights to the rival. If his key is 8, the text is "1#8=2#8=3#8": the number
    // of the fight, then who won it.
    match->battleinfoStr = Join("1#", winner, "=2#", winner, "=3#", winner);
  }
  Publish(EmDataType::CrossServAllStarDataUpdate);
  Settle();
  // The screen was open when the player went out, and it must close by itself. Hiding the button
  // alone would leave him in the middle of buying.
  EXPECT_FALSE(IsOpen(panels::CrossServerAllStarBlessingPanel));
  EXPECT_FALSE(IsShown("bless"));
  EXPECT_THAT(Texts("onlooker"), ElementsAre(StartsWith("Your matches are over")));
}

TEST_F(FinalTest, TheLoginBringsTheStageAndTheHistoryMarksItsEdition) {
  EXPECT_FALSE(WorldStars::State().statusCountDown.Passed());
  // Opened twice, because the mark must be there on a second visit as well as on the first.
  for (int visit = 0; visit < 2; ++visit) {
    Open("City/UIAllStarRankingPanel");
    EXPECT_TRUE(IsShown("editions/0/chosen")) << visit;
    Close("City/UIAllStarRankingPanel");
  }
}

TEST_F(FinalTest, BothSemiFinalistsHaveTheThirdMedalAndSoHasThePlayerAmongThem) {
  Open(panels::AllStarLastRankPanel);
  const int64_t own = RoleDataCenter::Info().roleKey;
  Answer("GC_AllStar_EightStrong", Join(R"({"rankList": [{"roleKey": 1, "rank": 1}, {"roleKey": 2, "rank": 2},
         {"roleKey": 3, "rank": 3}, {"roleKey": )",
                                        own, R"(, "rank": 4}, {"roleKey": 5, "rank": 5}]})"));
  // Rows count from 0, so these are the places 3 and 4, and the player's own row has place 4 too.
  // Place 5 is the first of these to show a number instead of a medal.
  for (const std::string_view line : {"ranks/2", "ranks/3", "ownRow"})
    EXPECT_EQ(Find(Join(line, "/medal")).GetComponent<UISprite>()->SpriteName(), "marks/medal_3") << line;
  EXPECT_THAT(Texts("ranks/4/rank"), ElementsAre("5"));
}

TEST_F(FinalTest, EachMatchTellsWhatItIsForAndWhatTheCrowdThinks) {
  Open(panels::CrossServerAllStarChampionshipsMatchPanel);
  const auto match = MakeShared<AllstarBattleInfo>();
  // Only the last two matches have a title: 31 is the final and 32 the match for third place. An
  // earlier one such as 29 leaves it empty.
  for (const auto& [group, name] : {std::pair(29, ""), {31, "Final"}, {32, "For third place"}}) {
    match->group = group;
    EXPECT_EQ(LineOf(match).title, name);
  }
  // Which of the four players the crowd favours is not fixed, so a medal on any of them will do.
  EXPECT_TRUE(IsShown("matches/0/firstFan/medal") || IsShown("matches/0/secondFan/medal") ||
              IsShown("matches/1/firstFan/medal") || IsShown("matches/1/secondFan/medal"));
  Tap("matches/0/secondFan/cheer");
  EXPECT_TRUE(IsOpen(panels::CrossServerAllStarInspirePanel));
}

TEST_F(LongEveningTest, WhoStaysSignedInSeesTheEndAndThenTheNextEdition) {
  Open(panels::CrossServerAllStarChampionshipsMatchPanel);
  ASSERT_TRUE(IsShown("matches/0/replay"));
  const int32_t before = WorldStars::GetSessionCount();
  PassMinutes(6);
  EXPECT_THAT(Texts("matches"), IsSupersetOf({"Final"})) << "with its result";
  Open(panels::CrossServerAllStarHonorPanel);
  // The edition that has just ended now counts among the past ones.
  EXPECT_EQ(WorldStars::GetSessionCount(), before + 1);
  EXPECT_TRUE(IsShown("collectPrize"));
  Close(panels::CrossServerAllStarHonorPanel);

  // Minutes: an edition lasts so long, and its groups are drawn so much earlier in it than now.
  constexpr double kEdition = 99, kGroupsDrawn = -12.5;
  // 99 - 12.5 = 86.5 minutes from the start of the test, not from the 6 above. There the groups of
  // the next edition are drawn, but have not fought yet.
  PassMinutes(kEdition + kGroupsDrawn);
  EXPECT_EQ(WorldStars::State().crtStatus, WorldStars::Stage::CSASS_Teambattle_Show);
  // The screen of the finals is still open and must drop the matches of the old edition, without a
  // new login.
  EXPECT_FALSE(IsShown("matches/0"));
  Open(panels::CrossServerAllStarGroupPhasePanel);
  EXPECT_TRUE(IsShown("matches/0"));
  EXPECT_FALSE(IsShown("matches/0/replay"));
}

TEST_F(WholeEditionTest, AnOpenKnockoutLeadsToItsChampionAndToTheNextOne) {
  const auto bet = [this] {
    Tap("bracket/bet");
    Tap("way 1/choose");
    Tap("confirm");
  };
  Open(panels::AllStarPreheatingPanel);
  // The sums are 5, 10.5, 16 and 21.5 minutes. Each stop falls into a time when the next round can
  // be bet on, so the loop places four bets.
  for (const double minutes : {5.0, 5.5, 5.5, 5.5}) {  // until the teams of the next round are set
    PassMinutes(minutes);
    ASSERT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
    bet();
  }
  // At 26.5 minutes the last round is over and the four bets are settled, each as right or wrong.
  PassMinutes(5);
  EXPECT_TRUE(IsOpen(panels::AllStarChampionBattlePanel)) << "with its champion";
  Open(panels::AllStarGuessHistoryPanel);
  for (int placed = 0; placed < 4; ++placed) {
    EXPECT_THAT(Texts(Join("betsPlaced/", placed)), testing::Contains(AnyOf("Right", "Wrong")));
  }
  Close(panels::AllStarGuessHistoryPanel);

  PassMinutes(7);
  EXPECT_TRUE(IsOpen(panels::AllStarLastRankPanel)) << "until the next edition warms up";
  // From 33.5 to 93.5 minutes, into the warm-up of the next edition; five more open its bracket.
  // There is nothing to replay there yet, and bets are taken again.
  PassMinutes(60);
  ASSERT_TRUE(IsOpen(panels::AllStarPreheatingPanel));
  PassMinutes(5);
  ASSERT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
  EXPECT_FALSE(IsShown("bracket/replay"));
  bet();
}

TEST_F(WholeEditionTest, APlaceIsPaidToWhoeverHasOnlyLookedAtHisTeamWhichStaysFree) {
  Open(panels::AllStarPreheatingPanel);
  PassMinutes(5);
  EXPECT_TRUE(IsShown("team/teamWaits"));
  Tap("AllStarChampionBattlePanel/team");
  Frames(5);
  // Closed without saving. The reminder goes out because the team was looked at, but no line-up is
  // stored, and so none is locked for the championship.
  Tap("CommonFormationPanel/closeButton");
  EXPECT_FALSE(IsShown("team/teamWaits"));
  EXPECT_FALSE(CommonFormation::Load(CommonFormation::AllStarFormationTag));
  // 35 minutes in all, when the championship is over and the prize must have come although no team
  // was ever saved.
  PassMinutes(30);
  MailDataCenter::RequestMailList(false);
  Settle();
  EXPECT_THAT(MailTitles(), testing::Contains("AllStar_Mail_Prize"));
  EXPECT_THAT(CommonFormation::GetFormation(CommonFormation::AllStarFormationTag), IsEmpty())
      << "for the next championship";
}

TEST_F(WholeEditionTest, WhoeverIsInTheShopMeanwhileFindsTheNextStepAfterwards) {
  Open(panels::AllStarPreheatingPanel);
  Tap("AllStarPreheatingPanel/shop");
  ASSERT_TRUE(IsOpen(panels::CombineShopPanel));
  // The warm-up ends under the shop. The shop must stay on top, so that the player is not torn out
  // of it, and the step that has begun meanwhile is found when he closes it.
  PassMinutes(5);
  EXPECT_TRUE(UIPanelManagerLocal::Instance().IsTopPanel(panels::CombineShopPanel));
  Close(panels::CombineShopPanel);
  EXPECT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
  EXPECT_FALSE(IsOpen(panels::AllStarPreheatingPanel));
}

TEST_F(WholeEditionTest, WhoeverLooksAtARivalWhenTheLadderEndsIsLedOnAfterwards) {
  Open(panels::AllStarPanel);
  Tap("rivals/0/view");
  ASSERT_TRUE(IsOpen(panels::FormationOthersPanel));
  // The same rule as for the shop, for a screen that was opened from the ladder: it stays on top,
  // and only what lies below is exchanged.
  PassMinutes(5);
  EXPECT_TRUE(UIPanelManagerLocal::Instance().IsTopPanel(panels::FormationOthersPanel));
  Close(panels::FormationOthersPanel);
  EXPECT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
  EXPECT_FALSE(IsOpen(panels::AllStarPanel));
}

TEST_F(WholeEditionTest, TheWarmUpLeadsToTheLadderWhichEndsWithIt) {
  Open(panels::AllStarPreheatingPanel);
  Tap("steps");
  Tap("step 1/enter");
  ASSERT_TRUE(IsOpen(panels::AllStarPanel));
  // Tries up to five rivals until the screen of a beast opens.
  for (int rival = 0; rival < 5 && !IsOpen(panels::RoleGodBeastDetailPanel); ++rival) {
    Tap(Join("rivals/", rival, "/beast"));  // not everybody has one
  }
  EXPECT_TRUE(IsOpen(panels::RoleGodBeastDetailPanel));
  constexpr double kWarmUpIsOver = 5;
  // Here nothing stays open: the ladder, the menu that led to it and the beast's screen all close,
  // and the bracket takes their place.
  PassMinutes(kWarmUpIsOver);
  EXPECT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
  EXPECT_FALSE(IsOpen(panels::AllStarPanel));
  EXPECT_FALSE(IsOpen(panels::AllStarEnterPanel));
  EXPECT_FALSE(IsOpen(panels::RoleGodBeastDetailPanel));
}

// As it stands after a fight: alone, with the line-up that its button opens.
TEST_F(WholeEditionTest, TheLadderByItselfLeadsOnWhenItEndsAndCanBeLookedAtLater) {
  Open(panels::AllStarPanel);
  EXPECT_THAT(Texts("standing/labelPower"), ElementsAre(Format("{0:N0}", DuellistsPower())));
  Tap("team");
  ASSERT_TRUE(IsOpen(panels::FormationPanel));
  // The line-up belongs to the ladder that has just ended, so it closes too, unlike the line-up of
  // a rival.
  PassMinutes(5);
  EXPECT_TRUE(IsOpen(panels::AllStarChampionBattlePanel));
  EXPECT_FALSE(IsOpen(panels::FormationPanel));
  EXPECT_FALSE(IsOpen(panels::AllStarPanel));
  Open(panels::AllStarEnterPanel);
  EXPECT_TRUE(IsShown("step 3/enter")) << "where the last 16 fight";
  // The ladder is offered to look at and no longer to enter. Opened this way it must say that it
  // is over and not lead on to the bracket at once.
  Tap("step 1/view");
  ASSERT_TRUE(IsOpen(panels::AllStarPanel));
  EXPECT_TRUE(IsShown("over"));
}

TEST_F(WholeEditionTest, TheDoorsOfTheWorldOpenOneAfterTheOther) {
  std::string_view left_open;
  // Lets the time pass with the last screen still open, closes that and enters the section from
  // the entrance below. The first call has nothing to close. The minutes add to those of the calls
  // before: 2, 12, 16, 21 and 31.
  const auto enter = [&](double minutes, int section, std::string_view screen) {
    PassMinutes(minutes);
    if (!left_open.empty()) Close(left_open);
    Tap(Join("sections/", section, "/enter"));
    EXPECT_TRUE(IsOpen(screen)) << screen;
    left_open = screen;
  };
  Open(panels::CrossServerAllStarEntranceUIpanel);
  enter(2, 0, panels::CrossServerAllStarQualifyingPanel);
  Tap("rivals/0/fight");  // or others go on in his place
  WatchAndLeave();
  enter(10, 0, panels::CrossServerAllStarPreheatingEndPanel);
  enter(4, 1, panels::CrossServAllStarScorebattle_Battle);
  enter(5, 2, panels::CrossServerAllStarGroupPhasePanel);
  enter(10, 3, panels::CrossServerAllStarChampionshipsMatchPanel);
  EXPECT_TRUE(IsShown("matches/0"));
  // 39 minutes in all: there is a champion, and the prize can be collected. The screens opened for
  // it are closed again, so that the entrance can be reached for the last door, at 101 minutes.
  PassMinutes(8);
  Open(panels::CrossServerAllStarHonorPanel);
  Tap("collectPrize");
  Tap("CommonRewardPanel/collect");
  Close(panels::CrossServerAllStarHonorPanel);
  enter(62, 0, panels::CrossServerAllStarQualifyingPanel);
  EXPECT_TRUE(IsShown("rivals/0/fight")) << "of the next edition";
}

TEST_F(FinalistTest, TheLimitedEventsTellWhenTheNextEditionBegins) {
  Open(panels::WorldBossEntencePanel);
  auto& events = *Find("WorldBossEntencePanel/grid").GetComponentInChildren<UISuperGrid>();
  std::vector<std::string> told;
  // Goes through the events one by one, since the grid may show only some of them at a time. The
  // texts are gathered from every position, so it does not matter where the championship stands.
  for (int event = 0; event < events.itemInfoCount(); ++event) {  // this one stands below the week's
    events.SelectItem(event, {.beSelect = false});
    Frames(2);
    std::ranges::copy(Texts("grid"), std::back_inserter(told));
  }
  EXPECT_THAT(told, testing::Contains("Next one in:"));
}

TEST_F(FinalistTest, WhoIsHonouredCollectsHisPrizeOnce) {
  Open(panels::CrossServerAllStarHonorPanel);
  // The strongest of all may still lose his last duel.
  EXPECT_THAT(Texts("ownPlace"), ElementsAre(testing::AnyOf("You are the champion!", "You came second!")));
  Tap("collectPrize");
  EXPECT_THAT(Texts("CommonRewardPanel"), Not(IsEmpty()));
  SignInAgain();
  Open(panels::CrossServerAllStarHonorPanel);
  // The button must stay away after a new login, which shows that the server remembers the prize
  // as taken.
  EXPECT_FALSE(IsShown("collectPrize"));
}

}  // namespace
}  // namespace game::all_star
