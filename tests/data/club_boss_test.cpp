/*
 * Sends the club boss data center server answers and checks the state they leave behind. The
 * fixture's helpers build one bag or distribution answer each and print the warehouse as strings
 * such as "2x5", key before count, so a test reads as a run of messages followed by the list they
 * should leave.
 */
#include "data/club/club_boss_data_center.h"
#include "support/club_stores.h"

namespace game {
namespace {

using testing::ElementsAre;

struct ClubBossTest : ClubStores {
  using Boss = ClubBossDataCenter;
  void Stock(std::vector<std::pair<int64_t, int32_t>> items) {
    Receive<GC_ClubBoss_Show_BagInfo_List_Msg>([&](auto& answer) {
      for (const auto& values : items) {
        auto& item = Add(answer.showClubBossBagList);
        std::tie(item.key, item.count) = values;
      }
    });
  }
  void Distributed(int64_t key) {
    Receive<GC_ClubBoss_Send_Item_Msg>([=](auto& answer) { answer.key = key; });
  }
  static Names Warehouse() {
    Names entries;
    for (const auto& entry : Boss::wareHouseList())
      entries.push_back(Join(entry->Key(), 'x', entry->bossItem->count));
    return entries;
  }
};

// A second answer of the same club overwrites the count of key 2 in its old place (1 becomes 5)
// and appends the new key 1. Once the role's club id differs, the next answer starts an empty
// list.
TEST_F(ClubBossTest, TheWarehouseMergesAnswersOfOneClubOnly) {
  Stock({{2, 1}, {3, 1}});
  Stock({{1, 4}, {2, 5}});
  EXPECT_THAT(Warehouse(), ElementsAre("2x5", "3x1", "1x4"));
  RoleDataCenter::Info().clubId = 5;
  Stock({{7, 1}});
  EXPECT_THAT(Warehouse(), ElementsAre("7x1"));
}

TEST_F(ClubBossTest, EachDistributionTakesTheCountOfItsOwnRequest) {
  Stock({{1, 9}, {2, 3}});
  constexpr int64_t kMember = 5;
  // The distribution answer carries only a key, so the count comes from the remembered request.
  // The refused 8 must be forgotten, or 9 would fall to 1 instead of 9 - 2 = 7. Key 2 drops to 0
  // and leaves the list.
  Boss::SendItem(1, /*count=*/8, kMember);
  RefuseLastRequest();
  Boss::SendItem(1, /*count=*/2, kMember);
  Boss::SendItem(2, /*count=*/3, kMember);
  Distributed(1);
  Distributed(2);
  Distributed(1);  // that nobody asked for
  EXPECT_THAT(Warehouse(), ElementsAre("1x7"));
}

TEST_F(ClubBossTest, BoughtFightsDependOnTheVipLevelAndNeedTheBossList) {
  EXPECT_EQ(Boss::BuyLimitAtVip(1), 0);
  Tables({{"ArmyBossBuyTemplateVO", "ID,vip,buyNum\n1,0,1\n2,5,3\n3,5,2\n4,10,4\n"}});
  // Level 5 has two rows and takes the 3, level 12 lies past the last row and takes its 4, and
  // level 7 falls between rows and gets 0.
  for (const auto& [vip, count] : {std::pair(5, 3), {12, 4}, {7, 0}})
    EXPECT_EQ(Boss::BuyLimitAtVip(vip), count);
  Receive<GC_ClubBoss_Buy_BattleCount_Msg>();
  Receive<GC_Get_Club_BossInfo_Msg>([](auto& answer) { answer.surplustimes = 2; });
  Receive<GC_ClubBoss_Buy_BattleCount_Msg>();
  EXPECT_EQ(Boss::State().clubBossInfo->surplustimes, 3);
}

TEST_F(ClubBossTest, BarsCompareWithTheLastLeaderAndAreEmptyWithoutOne) {
  EXPECT_EQ(Boss::ShareOfFirstHurt(5), 0);
  Receive<GC_Get_Club_BossRanking_Msg>([](auto& answer) { Add(answer.roleList).hurt = 20; });
  // This ranking is empty and keeps the earlier leader, so the share is 5 / 20 = 0.25.
  Receive<GC_Get_Club_BossRanking_Msg>();
  EXPECT_EQ(Boss::ShareOfFirstHurt(5), 0.25f);
}

}  // namespace
}  // namespace game
