/*
 * Turns ranking and award answers into per-login state and publishes what arrived. The type in a
 * ranking answer picks a table row, which names the list to rebuild, the stage to update and the
 * data type to publish. Awards become bands of ranks, and an open-data answer is only passed on.
 * The two queries at the end ignore that state and work out a tier from the amounts in the message
 * they are given.
 */
#include "data/event_rankings/gold_list_ranking.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/GoldListRanking_Award.h"
#include "data_types/GoldListRanking_Charge_Day.h"
#include "data_types/GoldListRanking_Charge_FinalImperial.h"
#include "data_types/GoldListRanking_Charge_Metropolitan.h"
#include "data_types/GoldListRanking_Charge_Provincial.h"
#include "data_types/GoldListRanking_Consume_Day.h"
#include "data_types/GoldListRanking_Consume_FinalImperial.h"
#include "data_types/GoldListRanking_Consume_Metropolitan.h"
#include "data_types/GoldListRanking_Consume_Provincial.h"
#include "data_types/GoldListRanking_Open_Data.h"
#include "protocol/answers.h"

namespace game {
namespace {

struct GoldListKind {
  GoldListState::Ranking GoldListState::*ranking;
  GoldListRankingStageType GoldListState::*stage;
  DataType published;
};

// In the order of GoldListRankingStageType.
constexpr GoldListKind kGoldListKinds[] = {
    {&GoldListState::dayChargeList, &GoldListState::chargeStage, EmDataType::GoldListRanking_Charge_Day},
    {&GoldListState::daylConsumeList, &GoldListState::consumeStage, EmDataType::GoldListRanking_Consume_Day},
    {&GoldListState::finalImperialChargeList, &GoldListState::chargeStage,
     EmDataType::GoldListRanking_Charge_FinalImperial},
    {&GoldListState::metropolitanChargeList, &GoldListState::chargeStage,
     EmDataType::GoldListRanking_Charge_Metropolitan},
    {&GoldListState::provincialChargeList, &GoldListState::chargeStage,
     EmDataType::GoldListRanking_Charge_Provincial},
    {&GoldListState::finalImperialConsumeList, &GoldListState::consumeStage,
     EmDataType::GoldListRanking_Consume_FinalImperial},
    {&GoldListState::metropolitanConsumeList, &GoldListState::consumeStage,
     EmDataType::GoldListRanking_Consume_Metropolitan},
    {&GoldListState::provincialConsumeList, &GoldListState::consumeStage,
     EmDataType::GoldListRanking_Consume_Provincial}};

PerLogin<GoldListState> gold_lists;

// One past the lowest tier's index, so it is both the number of tiers and the mark of a player
// below them all.
constexpr int32_t kNoTier = 3;

// The player's, from the highest.
int32_t TierOf(const GC_Show_Caton_Data_Msg& msg) {
  // The first test that holds wins, and reaching an amount exactly is enough: with amounts 1000,
  // 500 and 100, a value of 500 gives 1 and 99 gives kNoTier.
  return msg.value >= msg.palace         ? 0
         : msg.value >= msg.metropolitan ? 1
         : msg.value >= msg.provincial   ? 2
                                         : kNoTier;
}

const AnswerHandlers kGoldListHandlers{GoldListRankingDataCenter::ReciveDataGoldListRanking,
                                       GoldListRankingDataCenter::ReciveDataGoldListAward,
                                       GoldListRankingDataCenter::ReceiveDataGoldListActivity};

}  // namespace

GoldListState& GoldListRankingDataCenter::State() { return *gold_lists; }

void GoldListRankingDataCenter::ReciveDataGoldListRanking(const Shared<GC_Show_Caton_Data_Msg>& msg) {
  GoldListState& lists = State();
  lists.value = msg->value;
  lists.palace = msg->palace;
  lists.metropolitan = msg->metropolitan;
  lists.provincial = msg->provincial;
  // The amounts above are kept for an unknown type too, but no list changes and nothing is
  // published. Types 1 to 8 pass, which keeps type - 1 inside the table.
  if (msg->type < 1 || msg->type > std::ssize(kGoldListKinds)) return;
  const GoldListKind& kind = kGoldListKinds[msg->type - 1];
  GoldListState::Ranking& ranking = lists.*kind.ranking;
  lists.myRank = msg->myRank;
  // Reset first, because the loop sets it only if the player is in the list. The stage is not
  // reset and keeps its earlier value.
  lists.rankPos = -1;
  ranking.clear();
  for (const auto& player : ItemsOf(msg->list)) {
    GoldListRankingInfo& entry = *ranking.emplace_back(MakeShared<GoldListRankingInfo>());
    entry.type = GoldListRankingStageType{msg->type};
    // Read after the entry is added, so the first player gets 1; ranks follow the order of the
    // message.
    entry.rank = static_cast<int32_t>(ranking.size());
    if (player->uid != RoleDataCenter::Info().roleKey) continue;
    lists.rankPos = entry.rank - 1;
    lists.*kind.stage = entry.type;
  }
  Publish(kind.published, {msg});
}

void GoldListRankingDataCenter::ReciveDataGoldListAward(const Shared<GC_Show_Caton_Award_Msg>& msg) {
  // Each band is closed by its successor, so ranks must ascend. This sorts the message's own list,
  // which is then published.
  std::ranges::stable_sort(*msg->list, {}, [](const auto& award) { return award->rank; });
  auto& bands = State().awardList;
  bands.clear();
  for (const auto& award : *msg->list) {
    // Ranks 1, 4 and 11 give the bands 1 to 3, 4 to 10, and 11 with max left at -1.
    if (!bands.empty()) bands.back()->max = award->rank - 1;
    GoldListAward& band = *bands.emplace_back(MakeShared<GoldListAward>());
    band.min = award->rank;
    band.catonAwardInfo = award;
  }
  Publish(EmDataType::GoldListRanking_Award, {msg});
}

void GoldListRankingDataCenter::ReceiveDataGoldListActivity(const Shared<GC_Show_Caton_Open_Data_Msg>& msg) {
  Publish(EmDataType::GoldListRanking_Open_Data, {msg});
}

int32_t GoldListRankingDataCenter::QueryStage(const GC_Show_Caton_Data_Msg& msg) {
  const int32_t tier = TierOf(msg);
  return tier < kNoTier ? tier : 0;
}

bool GoldListRankingDataCenter::ShowsValues(const GC_Show_Caton_Data_Msg& list) {
  // Types 3 to 5 give tiers 0 to 2; day lists fall below 0 and consume tiers start at 3, so those
  // return true. A player in tier 1 gets true for types 4 and 5 and false for 3.
  const int32_t tier = list.type - static_cast<int32_t>(GoldListRankingStageType::TYPE_CHARGE_FINALIMPERIAL);
  return tier < 0 || tier >= kNoTier || tier >= TierOf(list);
}

}  // namespace game
