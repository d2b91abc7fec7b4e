/*
 * Holds the season of the new arena as the server last described it and answers questions about it
 * from the tables. Each handler stores its part of a message first and publishes afterwards, so
 * that listeners who read the state see the new values. The season message is the base of
 * everything: the task list is written into it, and free fights and award states are read from it.
 * Until it has come, queries fall back to a full price and to 0.
 */
#include "data/arena/arena_new_data_center.h"

#include "core/lifetime.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/ArenaNew_CG_Challenge_Arenanew.h"
#include "data_types/ArenaNew_CG_PointReward_Arenanew.h"
#include "data_types/ArenaNew_CG_Show_Arenanew.h"
#include "protocol/answers.h"
#include "tables/bands.h"
#include "tables/rows/arena.h"
#include "tables/rows/charge.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

PerLogin<ArenaNewState> new_arena;

template <class Row>
Ptr<const Row> RankBand(int32_t rank) {
  // Rank 0 and negative ranks skip the search and take the last row, or null from an empty table.
  // A positive rank gets whatever the search yields, even if no band holds it.
  if (rank > 0) return FindBand<&Row::seasonRankMinLevel, &Row::seasonRankMaxLevel>(rank);
  const auto rows = DataCenter<Row>::All();
  return rows.empty() ? nullptr : &rows.back();
}

void GC_Show_Arenanew(const Shared<GC_Show_Arenanew_Msg>& msg) {
  ArenaNewDataCenter::SyncData(msg);
  Publish(EmDataType::ArenaNew_CG_Show_Arenanew, {msg});
}

void GC_PointReward_Arenanew(const Shared<GC_PointReward_Arenanew_Msg>& msg) {
  ArenaNewDataCenter::SyncArenaNewDataTaskBeanList(msg->arenanewTaskBeanList);
  Publish(EmDataType::ArenaNew_CG_PointReward_Arenanew, {msg});
}

void GC_Challenge_Arenanew(const Shared<GC_Challenge_Arenanew_Msg>& msg) {
  ArenaNewDataCenter::SyncChallengMsg(msg->arenanewRankInfoLowList);
  Publish(EmDataType::ArenaNew_CG_Challenge_Arenanew, {msg});
}

const AnswerHandlers kNewArenaHandlers{GC_Show_Arenanew, GC_PointReward_Arenanew, GC_Challenge_Arenanew};

}  // namespace

ArenaNewState& ArenaNewDataCenter::State() { return *new_arena; }

void ArenaNewDataCenter::SyncArenaNewDataTaskBeanList(const Shared<List<Shared<ArenanewTaskBean>>>& beans) {
  // Replaces the list inside the season message that is held and leaves its other fields alone. A
  // null list changes nothing, and before the first season message there is nowhere to put one.
  if (beans && State().ArenaNewData) State().ArenaNewData->arenanewTaskBeanList = beans;
}

Ptr<const ArenaDailyRewardTemplateVO> ArenaNewDataCenter::GetArenaDailyRewardByRank(int32_t rank) {
  return RankBand<ArenaDailyRewardTemplateVO>(rank);
}

Ptr<const ArenaSeasonRewardTemplateVO> ArenaNewDataCenter::GetArenaSeasonRewardByRank(int32_t rank) {
  return RankBand<ArenaSeasonRewardTemplateVO>(rank);
}

std::vector<Shared<RewardData>> ArenaNewDataCenter::makeRewardsFromArenaCardReward(int32_t integral,
                                                                                   const RewardData& won,
                                                                                   Random& chance) {
  using Row = ArenaCardRewardTemplateVO;
  const auto row = FindBand<&Row::scoreLevelMin, &Row::scoreLevelMax>(integral);
  if (!row) return {};
  std::vector<Shared<RewardData>> rewards;
  for (const auto& card : row->cards()) {
    // Type 0 marks a slot without a card. Type and id alone decide what equals the prize, so a
    // card with another amount of the same thing is left out, too.
    if (card.rewardType < 1 || (card.rewardType == won.rewardKind && card.rewardId == won.rewardId)) continue;
    // The amount is drawn anew for each card. A range of 5 to 10 is passed as 5 and 11.
    const int32_t count = chance.Int(card.rewardNumMin, card.rewardNumMax + 1);
    rewards.push_back(MakeRewardData({card.rewardType, card.rewardId, count}));
  }
  return rewards;
}

int32_t ArenaNewDataCenter::GetCurrentVIPFreeTimes() {
  const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(RoleDataCenter::Info().vipLv);
  // A VIP level without a row has no free fights.
  return vip ? vip->arenaFreeCount : 0;
}

Ptr<const ArenaSeasonTimeTemplateVO> ArenaNewDataCenter::GetArenaSeasonTimeTemplateVO() {
  const auto rows = ArenaSeasonTimeTemplateVODataCenter::All();
  return rows.empty() ? nullptr : &rows.front();
}

Cost ArenaNewDataCenter::GetChallengeCost() {
  const auto season = GetArenaSeasonTimeTemplateVO();
  if (!season) return {};
  // With 3 free fights, fightTimes of 0, 1 and 2 cost nothing and 3 costs the full number. Without
  // season data no fight counts as free.
  const bool is_free = State().ArenaNewData && State().ArenaNewData->fightTimes < GetCurrentVIPFreeTimes();
  // A free fight still names its item, with the amount 0, so that callers can tell which ticket it
  // is.
  return {season->costItemType, season->costItemId, is_free ? 0 : season->costItemNum};
}

int32_t ArenaNewDataCenter::GetIntegralAwardState(int32_t taskTempID) {
  const auto season = State().ArenaNewData;
  const auto task = FirstWhere(ItemsOf(season ? season->arenanewTaskBeanList : nullptr),
                               [&](const auto& bean) { return bean->taskId == taskTempID; });
  // A task that the list lacks looks the same as one that is not earned.
  return task ? task->receieveState : 0;
}

}  // namespace game
