/*
 * Tests the all-star championship and its cross-server counterpart: stages and their count-downs,
 * the requests sent at their ends, dots, brackets, bets and blessings. Step feeds the first, while
 * Stage and Teams feed the second. Pass moves the clock, and the tests then read the requests and
 * the stored state. The small constants tables in the fixture supply the limits that many expected
 * numbers come from.
 */
#include "data/all_star/all_star_data_center.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/dots/dots.h"
#include "data_types/ALLSTAR_DETAIL.h"
#include "enums/red_points.h"
#include "shell/texts.h"
#include "support/arenas_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct AllStarTest : ArenasTest {
  using Cross = CrossServAllStarDataCenter;

  AllStarTest() {
    Tables({{"AllStarConstantTemplateVO",
             "id,entryDisplay,arenaFightingCD,locationSwitching\n1,5000,30,\"2,x,3,3\"\n"},
            {"csaConstantTemplateVO", "id,stage5,changingLineupJudgment,preliminaryTarget\n1,900,100,3\n"},
            {"csaBuffTemplateVO", "ID,type1,value1,type2,value2,key\n1,1,1550,2,7,blessing\n"}});
  }
  // The edition's end is set twice as far away as the stage's, so a test can tell which of the two
  // count-downs a request follows.
  void Step(int32_t edition, int32_t stage, int64_t left = 0) {
    Receive<GC_AllStar_GetStep_Msg>([=](auto& step) {
      step.sortId = edition;
      step.stage = stage;
      step.countDown = Deadline::In(left);
      step.endCountDown = Deadline::In(left * 2);
    });
  }
  // The players of group g have the keys 10 g and 10 g + 1.
  static void AddMatches(const Shared<List<Shared<AllstarBattleInfo>>>& list, int32_t first, int32_t last) {
    // Added from the highest group down, so a test that expects rising groups also proves the
    // sorting.
    for (int32_t group = last; group >= first; --group) {
      AllstarBattleInfo& match = Add(list);
      match.group = group;
      for (const int32_t side : {0, 1}) {
        AllStarRoleInfo& player = Add(match.allStarRoleList);
        player.roleKey = group * 10 + side;
        player.popularity = side;
      }
    }
  }
  // An answer about a stage, and the one that is on, as EmCrossServAllStarStatus counts them: 1 announces,
  // 2 is the qualifying, 7 the groups and 9 the final.
  template <class Answer, class Fill = void (*)(Answer&)>
  void Stage(
      int32_t stage, int32_t current, int64_t left = 0, Fill fill = [](Answer&) {}) {
    Receive<Answer>([&](Answer& answer) {
      auto& record = *answer.crossAllStarStageBean;
      record.stageId = stage;
      record.nowStageId = current;
      record.endTime = Deadline::In(left);
      // Runs last, so that a test can add to or replace what was set above.
      fill(answer);
    });
  }
  void Teams(int32_t round, int32_t battle) {
    Stage<GC_Cross_Teambattle_msg_Msg>(7, 7, 0, [=](auto& teams) {
      teams.curRound = round;
      teams.championBttleNum = battle;
      // The key 21 is the second player of group 2, so the player takes part in round 1 but not in
      // groups 25 to 28.
      teams.myCrossRoleId = 21;
      AddMatches(teams.teamGameList, 1, 28);
    });
  }
  static std::vector<int32_t> Groups(const Cross::Matches& matches) {
    std::vector<int32_t> groups;
    for (const auto& match : matches) groups.push_back(match->group);
    return groups;
  }
};

TEST_F(AllStarTest, OnlyARankGainedByAChallengeOpensTheRankUpScreen) {
  // The first rank has nothing to be compared with. From 12 to 7 is a gain of 5 and opens the
  // screen; the same rank, a worse one, a gain without a challenge and rank 0 do not. None of
  // these later cases changes the stored gain.
  const std::tuple<int32_t, bool, bool> cases[] = {{12, true, false}, {7, true, true},   {7, true, false},
                                                   {20, true, false}, {9, false, false}, {0, true, false}};
  for (const auto& [rank, challenged, opens] : cases) {
    AllStarDataCenter::State().challenged = challenged;
    Receive<GC_Show_AllStar_Msg>([rank = rank](auto& view) { view.rank = rank; });
    EXPECT_EQ(WasOpened("City/AllStarRankUpPanel"), opens) << rank;
  }
  EXPECT_EQ(AllStarDataCenter::State().rankUp, 5);
}

TEST_F(AllStarTest, ARefusedChallengeNeedsNoRest) {
  // The rest starts with the request, before any answer. A refusal has to take it back, together
  // with the challenged flag.
  AllStarDataCenter::Challenge({});
  EXPECT_FALSE(AllStarDataCenter::State().fightCdTime.Passed());
  requests.last_ended({RequestEnd::Refused});
  EXPECT_TRUE(AllStarDataCenter::State().fightCdTime.Passed());
  EXPECT_TRUE(WasPublished(EmDataType::ALLSTAR_DETAIL));
  EXPECT_FALSE(AllStarDataCenter::State().challenged);
}

TEST_F(AllStarTest, TheKnockoutIsSortedAndItsListedGroupsChangeSides) {
  Receive<GC_AllStar_ChampionGame_Msg>([](auto& knockout) {
    Add(knockout.championGameList).group = 2;  // without players
    AddMatches(knockout.championGameList, 1, 3);
  });
  const auto& matches = *AllStarDataCenter::State().allStarChampionGameData->championGameList;
  std::vector<int64_t> first_players;
  for (const auto& match : matches) {
    AllStarDataCenter::RequestGuessInfo(match, 1);
    if (!match->allStarRoleList->empty()) first_players.push_back(match->allStarRoleList->front()->roleKey);
  }
  // The constants list groups 2, x, 3, 3. Group 2 changes sides and starts with 21, x is ignored,
  // and 3 is listed twice, which brings it back to 30.
  EXPECT_THAT(first_players, ElementsAre(10, 21, 30));
  // Four matches were asked about, but the one without players sends no request.
  EXPECT_EQ(requests.Take().size(), 3u);
}

TEST_F(AllStarTest, TheVeryFirstStepShowsItsButtonShortlyBeforeItsEnd) {
  Step(1, 1, 8000);
  EXPECT_FALSE(AllStarDataCenter::IsAllStarButtonOpen());
  // With 5000 left the button appears, which is the entryDisplay of the constants. The second
  // edition below shows it with 8000 left.
  Pass(3000);
  EXPECT_TRUE(AllStarDataCenter::IsAllStarButtonOpen());
  Step(2, 1, 8000);
  EXPECT_TRUE(AllStarDataCenter::IsAllStarButtonOpen());
}

TEST_F(AllStarTest, TheOpeningDotLightsOnceForEachLoginAndChampionship) {
  for (int login = 0; login < 2; ++login) {
    Step(1, 26);
    EXPECT_TRUE(IsDotLit(EmRedPointType::AllStarOpen));
    Step(2, 1);
    EXPECT_FALSE(IsDotLit(EmRedPointType::AllStarOpen));
    Step(2, 2);
    EXPECT_TRUE(IsDotLit(EmRedPointType::AllStarOpen));
    // Once cleared, the dot stays dark for stage 3 of the same championship. The second pass of
    // the loop shows that a new login lights it again.
    ClearDot(EmRedPointType::AllStarOpen);
    Step(2, 3);
    EXPECT_FALSE(IsDotLit(EmRedPointType::AllStarOpen));
    LogOut();
  }
}

TEST_F(AllStarTest, ItsNextEditionIsAskedForWhereverThePlayerIs) {
  Step(2, 1, 8000);
  Pass(7000);
  EXPECT_THAT(requests.Take(), ElementsAre());
  Pass(1500);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_AllStar_GetStep"));
  // Stage 1 asked at its own end after 8000. Stage 2 does not ask at 9000, because its edition
  // ends at 16'000.
  Step(2, 2, 8000);
  Pass(9000);
  EXPECT_THAT(requests.Take(), ElementsAre()) << "before the edition's end";
  Step(2, 26);  // which comes in the moment of this answer
  Pass(5500);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_AllStar_GetStep"));
}

TEST_F(AllStarTest, TheStageIsAskedForAgainAtItsOwnEndAndNotAfterALogOut) {
  Stage<GC_Cross_Prebattle_msg_Msg>(2, 2, 10'000);
  Pass(6000);
  // An answer about stage 1 must not overwrite the count-down of stage 2, which is on and has
  // 10'000 - 6000 = 4000 left. The end of the whole activity is taken from it all the same.
  Stage<GC_Cross_AllStar_Entrance_Msg>(1, 2, 99'000, [](auto& answer) {
    answer.crossAllStarStageBean->activityEndTime = Deadline::In(50'000);
  });
  EXPECT_EQ(Cross::State().statusCountDown.Left(), 4000);
  EXPECT_EQ(Cross::State().activityEndCountDown.Left(), 50'000);
  // The stage has been over for 500, but 4500 is less than the 5 s that must follow an answer. The
  // next 1000 passes that limit.
  Pass(4500);
  EXPECT_THAT(requests.Take(), ElementsAre()) << "5 s after an answer at the earliest";
  Pass(1000);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Cross_AllStar_Request_stage_info"));

  Pass(60'000);
  Stage<GC_Cross_AllStar_Entrance_Msg>(1, 2);  // the stage is long over, and its answer was lost
  Pass(5500);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Cross_AllStar_Request_stage_info"));

  Stage<GC_Cross_Prebattle_msg_Msg>(2, 2, 1000);
  LogOut();
  Pass(6000);
  EXPECT_THAT(requests.Take(), ElementsAre());
  EXPECT_FALSE(Cross::HasEntrance());
}

TEST_F(AllStarTest, TheDotsAskForThePreliminariesOnceAStage) {
  // Three answers about the same stage lead to one request, so repeated answers do not multiply
  // the traffic.
  for (int answers = 0; answers < 3; ++answers) Stage<GC_Cross_AllStar_Entrance_Msg>(1, 1);
  EXPECT_EQ(requests.Take().size(), 1u);
  for (const int32_t current : {2, 3}) {
    Stage<GC_Cross_Prebattle_msg_Msg>(2, current, 0, [=](auto& answer) {
      answer.canfightTimes = 1;
      // In stage 2 there is a fight left, but two fights miss the preliminaryTarget of 3. In stage
      // 3 the three fights reach it and light the box, while the fight dot goes out.
      answer.fightTimes = current;
    });
    EXPECT_EQ(IsDotLit(EmRedPointType::CrossServAllStar_Prebattle_FightTimes), current == 2);
    EXPECT_EQ(IsDotLit(EmRedPointType::CrossServAllStar_prebattle_ChallengeBox), current == 3);
  }
}

TEST_F(AllStarTest, TheBracketIsCutIntoPagesUpToTheCurrentRound) {
  Teams(1, 1);
  // Round 1 has groups 1 to 16, which makes four on each of four pages, so page index 2 holds 9 to
  // 12. Later rounds stay empty until they are current.
  EXPECT_THAT(Groups(Cross::GetTeamBattleData(4, 2)[0]), ElementsAre(9, 10, 11, 12));
  EXPECT_THAT(Cross::GetTeamBattleData(4, 2)[1], ElementsAre());
  EXPECT_TRUE(Cross::IsTeamBattleHasMe());
  // The second players share popularity 1, and ties keep the order of the groups, so 21 follows
  // 11.
  EXPECT_EQ(Cross::GetPopularRank(), 2);

  Teams(3, 1);
  // Round 2 has groups 17 to 24, two on a page, and round 3 has 25 to 28, one on a page. Page
  // index 4 is past the end and gives an empty list.
  EXPECT_THAT(Groups(Cross::GetTeamBattleData(4, 3)[1]), ElementsAre(23, 24));
  EXPECT_THAT(Groups(Cross::GetTeamBattleData(4, 3)[2]), ElementsAre(28));
  EXPECT_THAT(Groups(Cross::GetTeamBattleData(0, 0)[2]), ElementsAre(25));
  EXPECT_THAT(Cross::GetTeamBattleData(4, 4)[2], ElementsAre());
  EXPECT_EQ(Cross::GetPopularRank(), 0);

  for (const int32_t round : {4, 5}) {
    Stage<GC_Cross_Championbattle_msg_Msg>(9, 9, 0, [=](auto& champions) {
      champions.curRound = round;
      AddMatches(champions.championGameList, 29, 32);
    });
    EXPECT_EQ(Cross::GetChampionBattleData()[2].size(), round == 5 ? 1u : 0u);
    // In round 4 the key 301 comes after 291, and in round 5 the key 321 comes after 311.
    EXPECT_EQ(Cross::GetPopularRank(round == 5 ? 321 : 301), 2);
  }
}

TEST_F(AllStarTest, WhoeverHasAskedAboutAStageToComeStillSeesTheMatches) {
  // The empty answer about stage 7 arrives while 6 is on. It must not hide the matches that the
  // answer about stage 6 brings next.
  Stage<GC_Cross_Teambattle_msg_Msg>(7, 6);
  Stage<GC_Cross_Teambattle_msg_Msg>(6, 6, 0, [](auto& teams) {
    teams.curRound = 1;
    AddMatches(teams.teamGameList, 1, 16);
  });
  EXPECT_THAT(Groups(Cross::GetTeamBattleData(4, 0)[0]), ElementsAre(1, 2, 3, 4));

  Stage<GC_Cross_Prebattle_msg_Msg>(3, 1);
  Stage<GC_Cross_Scorebattle_msg_Msg>(4, 4, 0, [](auto& scores) { Add(scores.crossArenaRankBean); });
  EXPECT_EQ(Cross::GetScoreBattlePlayers()->size(), 1u);
}

TEST_F(AllStarTest, BetsAreCountedByRoundUntilItsSecondBattle) {
  Teams(1, 1);
  Receive<GC_Cross_AllStar_BetInfo_Msg>([](auto& history) {
    for (const auto& [group, side] : {std::pair(3, 1), {5, 0}, {20, 2}}) {
      auto& bet = Add(history.betInfoList);
      bet.groupId = group;
      bet.betResult = side;
      bet.homeRoleKey = 7;
      bet.guestRoleKey = 8;
    }
  });
  Receive<GC_Cross_AllStar_Bet_Msg>([](auto& answer) {
    answer.betInfo->groupId = 16;
    answer.betInfo->betResult = 1;
    answer.betInfo->homeRoleKey = 7;
  });
  // Side 1 stands for the home player 7 and side 2 for the guest 8; side 0 adds nobody, and the
  // repeated 7 is kept once.
  EXPECT_THAT(Cross::State().BetRoleKeyList, ElementsAre(7, 8));
  // Round 1 has 16 matches. The bets on groups 3, 5 and 16 count against it and the one on 20
  // belongs to round 2, so 16 - 3 = 13 remain.
  EXPECT_EQ(Cross::GetRemainBetNum(), 13);
  EXPECT_TRUE(IsDotLit(EmRedPointType::CrossServAllStar_CanBetTimes));
  Teams(1, 2);
  EXPECT_FALSE(IsDotLit(EmRedPointType::CrossServAllStar_CanBetTimes));
}

TEST_F(AllStarTest, TheLineUpIsLockedShortlyBeforeTheMatches) {
  // The matches start at 900 and the lock lasts 100 before that. Both bounds, 800 and 900, are
  // still open.
  for (const auto& [now, open] : {std::pair(800, true), {801, false}, {899, false}, {900, true}}) {
    SetServerNow(now);
    EXPECT_EQ(Cross::IsCanSetFormation(), open) << now;
  }
}

TEST_F(AllStarTest, BlessingsAreReadFromTheStagesText) {
  EXPECT_EQ(Cross::Buff2(), 200);
  Stage<GC_Cross_AllStar_Entrance_Msg>(
      1, 1, 0, [](auto& answer) { answer.crossAllStarStageBean->buffStr = "0_305_x_201"; });
  // The 0 and the x are passed over. Of the two that remain, 201 becomes the first blessing,
  // although it stands last.
  EXPECT_EQ(std::pair(Cross::Buff1(), Cross::Buff2()), std::pair(201, 305));
  Localization::Install("blessing = {0}/{1}/{2}");
  // The value 1550 of type 1 is shown as a whole percentage, 15%, and the 7 of type 2 as it is.
  // The row has no third value, so {2} becomes empty.
  EXPECT_EQ(Cross::GetCsaBuffShow(1), "15%/7/");
  Localization::Clear();
}

}  // namespace
}  // namespace game
