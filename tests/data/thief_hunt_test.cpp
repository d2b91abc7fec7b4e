/*
 * Feeds server messages to the static store of the hunt and checks what it derives from them:
 * caught bosses, days, countdowns, pool choices, shop limits and the requests that follow. The
 * fixture loads three tables and one activity message, so a test starts with team 1, three bosses
 * and one pool of rewards. A test then sends more messages, lets time or frames pass, and reads
 * the store or the recorded tips, errors and requests.
 */
#include "data/thief_hunt/wipe_out_thief_data_center.h"
#include "data_types/WipeOutThierErrorCode.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t kItemRefused = -2194, kRefused = -1002;

// The store is static, so tests reach it through the alias Hunt and never create one.
struct ThiefHuntTest : ModeTest {
  using Hunt = WipeOutThierDataCenter;

  ThiefHuntTest() {
    Tables({{"TumblingTeamTemplateVO", "id\n1\n2\n"},
            {"TumblingBossTemplateVO", "id\n1\n2\n3\n4\n"},
            {"TumblingShopTemplateVO", "ID,shopType,sort\n1,1,5\n2,2,5\n"}});
    Receive<GC_Show_Tumbling_Activity_ILR_Msg>([](auto& msg) {
      msg.teamId = 1;
      // The table has four bosses but the hunt counts three, so boss 3 is the last and boss 4 must
      // never be marked.
      msg.bossNum = 3;
      // This is the damage that fells the last boss: 999 leaves it standing, 1000 does not.
      msg.lastBossHp = 1000;
      msg.beginTime = kMonday;
      // The bit over 48 hours begins a third day, which the total of 3 days depends on.
      msg.endTime = kMonday + 48 * kHour + 1;
      ActivityItemBean& pool = Add(msg.activityItemList);
      for (const int32_t id : {11, 12}) Add(pool.itemRewardList).rewardId = id;
    });
  }

  // The marks of all four bosses, '+' for those that are caught, after news of the one that is fought. Its
  // health is told as -1 if it is the last.
  std::string Eliminated(int32_t current, int64_t total_hp, int64_t damage) {
    Receive<GC_Show_Tumbling_Boss_ILR_Msg>([&](auto& msg) {
      msg.damage = damage;
      // Only team 1 is named, so team 2 must stay without a boss that it fights.
      TumblingTeamData& team = Add(msg.tumblingTeamDataList);
      team.teamId = 1;
      TumblingBossData& boss = Add(team.tumblingBossDataList);
      boss.bossId = current;
      boss.totalBossHP = total_hp;
    });
    std::string marks;
    for (int32_t id = 1; id <= 4; ++id) marks += Hunt::IsThiefCaught(id) ? '+' : '.';
    return marks;
  }
};

TEST_F(ThiefHuntTest, ABossFallsWhenTheNextIsFoughtAndTheLastByDamage) {
  EXPECT_FALSE(Hunt::IsThiefCaught(1));
  // Damage counts for the last boss alone: 5000 against boss 1 catches nothing.
  EXPECT_EQ(Eliminated(1, 500, 5000), "....");
  EXPECT_FALSE(Hunt::JudgeEliminateFirstBoss());
  // Fighting boss 3 implies that 1 and 2 have fallen, while 999 is one short of lastBossHp.
  EXPECT_EQ(Eliminated(3, -1, 999), "++..");
  EXPECT_EQ(Eliminated(3, -1, 1000), "+++.");
  EXPECT_TRUE(Hunt::JudgeEliminateFirstBoss());
  // The index counts from zero, so boss 3 is at 2.
  EXPECT_EQ(Hunt::GetTeamDataByTeamID(1)->GetCurrentBossIndex(), 2);
  EXPECT_FALSE(Hunt::GetTeamDataByTeamID(2)->GetCurrentFightBoss()) << "the server did not name this team";
}

TEST_F(ThiefHuntTest, TheHuntsTimesRunOnWhileItsScreensAreClosed) {
  Receive<GC_Tumbling_Draw_ILR_Msg>([](auto& msg) { msg.freeLuckyDrawTime = Deadline::In(5000); });
  Receive<GC_Tumbling_SettlementStatus_Msg>([](auto& msg) { msg.settlementCountDown = Deadline::In(7000); });
  // Passing 5000 uses up the first deadline exactly and leaves 7000 - 5000 = 2000 of the second.
  Pass(5000);
  EXPECT_TRUE(Hunt::State().FreeDrawCountOfDown.Passed());
  EXPECT_EQ(Hunt::State().SettlementEndTime.Left(), 2000);
}

TEST_F(ThiefHuntTest, DaysThatHaveBegunCount) {
  EXPECT_EQ(Hunt::GetActivityTotalDay(), 3);
  EXPECT_EQ(Hunt::GetActivityCurrentDay(), 0);
  SetServerNow(kMonday + 24 * kHour);
  EXPECT_EQ(Hunt::GetActivityCurrentDay(), 1);
}

TEST_F(ThiefHuntTest, WithoutATeamOnlyTheTeamIsStored) {
  // The message carries zeros only. Its team 0 is taken over, but the boss count of 3 from the
  // fixture's message has to survive.
  Receive<GC_Show_Tumbling_Activity_ILR_Msg>();
  EXPECT_EQ(Hunt::State().MyTeamID, 0);
  EXPECT_EQ(Hunt::State().CurrentActivityBossNum, 3);
}

TEST_F(ThiefHuntTest, APoolsChoiceCountsFromOne) {
  EXPECT_FALSE(Hunt::CanLottery());
  const auto pool = Hunt::State().AwardDataList.at(0);
  // The choice is text. "2" picks the second reward, 12; empty text, zero, a word and 3, which is
  // past the two rewards, pick none. The working choice comes last because the final check needs
  // it in place.
  for (const auto& [choice, reward] : {std::pair("", 0), {"0", 0}, {"x", 0}, {"3", 0}, {"2", 12}}) {
    pool->itemBean->param = choice;
    EXPECT_EQ(pool->GetSelectAward() ? pool->GetSelectAward()->rewardData->rewardId : 0, reward) << choice;
  }
  EXPECT_TRUE(Hunt::CanLottery());
}

TEST_F(ThiefHuntTest, TheShopsAnswerReachesTheOffersShown) {
  Hunt::BuildShop();
  // The offer is held from before the answer arrives, so the last check shows that the answer
  // changes this very object.
  const auto offer = Hunt::GetShopDataByBossID(2).at(0);
  EXPECT_EQ(offer->GetLimitCount(), 5);
  Receive<GC_Tumbling_Shop_Show_ILR_Msg>([](auto& msg) {
    TumblingShopData& bought = Add(msg.tumblingShopList);
    bought.shopId = 2;
    bought.buyCount = 5;
  });
  EXPECT_TRUE(offer->IsSellOut());
}

TEST_F(ThiefHuntTest, OnlyActionsThatSucceedAskForTheBossAgain) {
  // The list fills while the test runs, so it is asked for before the refusals are sent.
  const auto& errors = Published(EmDataType::WipeOutThierErrorCode);
  for (const int32_t refusal : {kItemRefused, kRefused}) {
    Receive<GC_Tumbling_Item_ILR_Msg>([&](auto& msg) {
      msg.feedback = refusal;
      msg.itemId = 3;
    });
  }
  Receive<GC_Tumbling_Draw_ILR_Msg>([](auto& msg) { msg.feedback = kRefused; });
  // Three refusals went in, yet one tip and one error come out, and no request.
  Frames(3);
  EXPECT_THAT(messages.Take(), ElementsAre("tip TumblingTips82"));
  EXPECT_THAT(errors, ElementsAre(Args{kRefused}));
  EXPECT_THAT(requests.Take(), IsEmpty());

  // An untouched feedback is zero and counts as success, so these three answers cause one request
  // each.
  Receive<GC_Tumbling_Item_ILR_Msg>();
  Receive<GC_Tumbling_Draw_ILR_Msg>();
  Receive<GC_Tumbling_Fight_ILR_Msg>();
  EXPECT_EQ(requests.Take(), Names(3, "CG_Show_Tumbling_Boss_ILR"));
}

}  // namespace
}  // namespace game
