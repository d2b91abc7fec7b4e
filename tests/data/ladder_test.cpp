/*
 * Feeds server answers to the data centers of the ladder, the rankings and both arenas, then reads
 * back the state they keep. Much of what is checked depends on the answer before: a rise in dan,
 * the places gained, or the order of players with equal rank. The cases in such loops therefore
 * form a sequence and cannot be reordered. The clock and its zone are shared as well, so the test
 * that changes the zone puts it back.
 */
#include "tables/rows/ladder.h"
#include "data/arena/arena_data_center.h"
#include "data/arena/arena_new_data_center.h"
#include "data/dots/dots.h"
#include "data/ladder/ladder_data_center.h"
#include "data/rankings/ranking_data_center.h"
#include "data_types/RANKING_EQUIPMENT.h"
#include "enums/red_points.h"
#include "support/arenas_test.h"
#include "tables/rows/arena.h"

namespace game {
namespace {

using testing::ElementsAre;

struct LadderTest : ArenasTest {
  using Ladder = LadderDataCenter;

  // A lower ladderID is the better dan: 1 starts at 2000 points and 3 at 0.
  LadderTest() {
    // Rewards of type 1 are for medals, those of type 2 for reaching a dan.
    Tables({{"LadderDanTemplateVO", "ladderID,ladderIntegral\n1,2000\n2,1000\n3,0\n"},
            {"RankRewardTemplateVO",
             "ladderRewardID,rewardType,rewardConditions\n1,1,2\n2,1,5\n3,2,2\n4,2,1\n5,3,3\n6,4,0\n7,5,0\n"},
            {"ArenaDailyRewardTemplateVO", "ID,seasonRankMinLevel,seasonRankMaxLevel\n1,1,3\n2,4,10\n"},
            {"VipPrivilegeTemplateVO", "ID,vipLv,arenaFreeCount\n1,0,3\n2,1,5\n"}});
  }
  void Points(int32_t points, int32_t medals = 0) {
    Receive<GC_Show_Ladder_Match_Info_Msg>([=](auto& answer) {
      answer.integral = points;
      answer.medalDay = medals;
    });
  }
};

TEST_F(LadderTest, OnlyARiseIntoAnotherDanIsAnnounced) {
  // Each case is compared with the one before. 900 is the first answer and announces nothing, 1000
  // rises from dan 3 to 2, and 1500 stays there. At 5000 the best dan is its own next one. The
  // fall to -1 points lands in the lowest dan without being announced.
  const std::tuple<int32_t, int32_t, int32_t, bool> cases[] = {
      {900, 3, 2, false}, {1000, 2, 1, true}, {1500, 2, 1, false}, {5000, 1, 1, true}, {-1, 3, 2, false}};
  for (const auto& [points, dan, next, announced] : cases) {
    Points(points);
    EXPECT_EQ(Ladder::GetMyDanVO()->ladderID, dan) << points;
    EXPECT_EQ(Ladder::GetMyNextDanVO()->ladderID, next) << points;
    EXPECT_EQ(Ladder::State().isDanUp, announced) << points;
  }
}

TEST_F(LadderTest, MedalsAndPromotionsAreClaimedOnce) {
  constexpr auto kAnyType = LadderMatchRewardData::kAnyType;
  Ladder::InitData();
  Points(1000, 2);
  EXPECT_THAT(Ladder::GetCurCanGetReward(kAnyType), ElementsAre()) << "some may have been claimed before";
  Receive<GC_Ladder_Match_Show_Reward_Msg>([](auto&) {});
  // Two medals meet reward 1, and dan 2 meets reward 3. The rows of types 3 to 5 are not offered,
  // though two of them have condition 0.
  EXPECT_THAT(Ladder::GetCurCanGetReward(kAnyType), ElementsAre(1, 3));
  // Claiming 99, which is not in the table, changes nothing. After 1 is claimed the dot stays lit
  // for 3, and it goes out with the last one.
  for (const auto& [id, lit] : {std::pair(99, true), {1, true}, {3, false}}) {
    Receive<GC_Ladder_Match_Get_Reward_Msg>([id = id](auto& answer) { answer.id->push_back(id); });
    EXPECT_EQ(IsDotLit(EmRedPointType::LadderMatchReward), lit) << id;
  }
  Points(2000, 5);
  // Five medals and dan 1 add rewards 2 and 4, while those already claimed stay away.
  EXPECT_THAT(Ladder::GetCurCanGetReward(kAnyType), ElementsAre(2, 4));
  // Each reward knows the condition of the one before it in its type, here the 2 medals of reward
  // 1.
  EXPECT_EQ(Ladder::GetLadderMatchRewardListByType(1).at(1)->lastCondition, 2);
}

TEST_F(LadderTest, TheLadderRestsOnTheServersMondayMorning) {
  // Midnight at +08:00 is 16:00 UTC on the day before, hence four days less eight hours after the
  // epoch, in milliseconds.
  constexpr int64_t kMinute = 60'000,
                    kMonday = (4 * 24 - 8) * 60 * kMinute;  // 5 January 1970, 00:00 at +08:00
  const int32_t zone = ServerZoneMinutes();
  SetServerZoneMinutes(8 * 60);
  // The ladder closes at midnight and opens again at minute 720, which is noon; minute 719 is
  // still closed.
  for (const auto& [minute, open] : {std::pair(-1, true), {0, false}, {719, false}, {720, true}}) {
    SetServerNow(kMonday + minute * kMinute);
    EXPECT_EQ(Ladder::IsCheckLadderMatchOpen(), open) << minute;
  }
  SetServerZoneMinutes(zone);
}

TEST_F(LadderTest, OnlyArenaRankingsSetTheRankThatTheShopSellsBy) {
  using enum ERankingType;
  // The arena's rank comes first, so the two later answers would overwrite the 12 if they counted.
  for (const auto& [kind, rank] :
       {std::pair(PvpMiddleRanking, 12), {LevelRanking, 1}, {CompetitionRanking, 2}}) {
    Receive<GC_Self_Rank_Msg>([kind = kind, rank = rank](auto& own) {
      own.rankType = static_cast<int32_t>(kind);
      own.rank = rank;
    });
  }
  RankingDataCenter::OnPanelOpened();
  EXPECT_EQ(RankingDataCenter::selfPvpRank(), 12);
  // All four kinds arrive in the same message. The last one expects nothing published right after
  // two that were, so an earlier publication must not count again.
  for (const auto& [kind, of_equipment] : {std::pair(HeroFightAdvanceRanking, false),
                                           {EquipLowRanking, true},
                                           {EquipAdvanceRanking, true},
                                           {OrnamentLowRanking, false}}) {
    Receive<GC_EquipOrnamentsShow_Rank_Msg>(
        [kind = kind](auto& ranking) { ranking.rankType = static_cast<int32_t>(kind); });
    EXPECT_EQ(WasPublished(EmDataType::RANKING_EQUIPMENT), of_equipment) << static_cast<int32_t>(kind);
  }
}

TEST_F(LadderTest, TheNewArenasBandsAndFreeChallenges) {
  // The bands cover ranks 1 to 3 and 4 to 10. Rank 0, which is no rank yet, gets the last band,
  // and 11 lies beyond them all and gets none.
  for (const auto& [rank, id] : {std::pair(0, 2), {3, 1}, {5, 2}, {11, 0}}) {
    const auto band = ArenaNewDataCenter::GetArenaDailyRewardByRank(rank);
    EXPECT_EQ(band ? band->ID : 0, id) << rank;
  }
  // The free challenges follow the VIP level: 3 at level 0, and 5 once it is 1.
  EXPECT_EQ(ArenaNewDataCenter::GetCurrentVIPFreeTimes(), 3);
  RoleDataCenter::Info().vipLv = 1;
  EXPECT_EQ(ArenaNewDataCenter::GetCurrentVIPFreeTimes(), 5);
}

TEST_F(LadderTest, ArenaPlayersWhoMoveStandBehindThoseOfTheirNewRank) {
  const auto list = [&](std::vector<std::pair<int64_t, int32_t>> ranks) {
    Receive<GC_Show_Arena_Msg>([&](auto& answer) {
      for (const auto& [role, rank] : ranks) {
        auto& entry = Add(answer.arenaInfoList);
        entry.roleKey = role;
        entry.rank = rank;
      }
    });
    std::vector<int64_t> roles;
    for (const auto& entry : ArenaDataCenter::State().arenaInfoList) roles.push_back(entry->roleKey);
    return roles;
  };
  // Only sets the order that the next answer is compared with.
  list({{2, 1}, {3, 5}, {4, 6}});
  // Player 3 held rank 5 already and stays in front. Players 5 and 2 are new to that rank and
  // follow in the order told. The repeated 3 appears once, and 4, who is not told again, is gone.
  EXPECT_THAT(list({{5, 5}, {2, 5}, {3, 5}, {3, 5}}), ElementsAre(3, 5, 2));
}

TEST_F(LadderTest, AnArenaPlayerWhoStaysInPlaceIsShownAsLastTold) {
  for (const int32_t applause : {210, 35}) {  // a new day counts anew
    Receive<GC_Show_Arena_Msg>([&](auto& answer) {
      auto& entry = Add(answer.arenaInfoList);
      entry.roleKey = 2;
      entry.rank = 1;
      entry.worshipNum = applause;
      // Only the first answer brings heroes. The second must keep them, yet replace the applause
      // although 35 is less than 210.
      if (applause == 210) Add(entry.arenaHeroList).key = 7;
    });
    const auto player = ArenaDataCenter::State().arenaInfoList.front();
    EXPECT_EQ(player->worshipNum, applause);
    EXPECT_EQ(player->arenaHeroList->size(), 1u) << "they are not told each time";
  }
}

TEST_F(LadderTest, ThePlacesGainedInTheArenaAreThoseOfTheLastBetterRank) {
  // The first rank gains nothing, and 50 after 80 gains 30. The worse 60 and the missing rank 0
  // leave that number alone. Rank 20 gives 30 again, not the 40 it would be against 60, and 15
  // after 20 gives 5.
  for (const auto& [rank, gained] : {std::pair(80, 0), {50, 30}, {60, 30}, {0, 30}, {20, 30}, {15, 5}}) {
    Receive<GC_Show_Arena_Msg>([rank = rank](auto& answer) { answer.rank = rank; });
    EXPECT_EQ(ArenaDataCenter::State().rankUp, gained) << rank;
  }
}

}  // namespace
}  // namespace game
