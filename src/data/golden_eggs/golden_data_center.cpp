/*
 * Keeps one login's view of the egg batch and works out from it what a hit or a refresh costs and
 * which prizes are gone. Server answers overwrite the state first and publish a data type last, so
 * that whoever reacts finds the new values. The list of broken eggs drives the rest: its length
 * gives the next hit's price, its seats the picture of the batch, its ids the prizes already won.
 * Reward notices go their own way, into a queue from which they are taken one at a time.
 */
#include "data/golden_eggs/golden_data_center.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/items/item_info.h"
#include "data/items/reward_notice.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data_types/GoldEgg_SHOW.h"
#include "data_types/GoldEgg_Score.h"
#include "data_types/GoldenEgg_Broken.h"
#include "engine/format.h"
#include "enums/items.h"
#include "protocol/answers.h"
#include "tables/rows/golden_eggs.h"

namespace game {
namespace {

PerLogin<GoldenState> golden_eggs;

const ruriConsTemplateVO& EggSettings() { return ConstantsOrZero<ruriConsTemplateVO>(); }

// A template, because the first answer and the refresh answer are different types that share these
// field names.
template <class Answer>
void StartEggBatch(const Answer& msg) {
  GoldenState& eggs = *golden_eggs;
  eggs.scoreRewardItem->rewardKind = msg.itemType;
  eggs.scoreRewardItem->rewardId = msg.itemId;
  eggs.scoreRewardItem->rewardCount = msg.itemNum;
  // The answer counts the refreshes already used: with a freeNum of 3 and a refresh of 1, two are
  // left.
  eggs.freeRefreshesLeft = EggSettings().freeNum - msg.refresh;
  eggs.freeRefresh = msg.freeRefreshTime;
  eggs.maxScore = msg.integralMax;
  eggs.curScore = msg.integral;
  eggs.end = msg.lastTime;
  eggs.received = true;
  eggs.brokengoldenInfoDataList = ItemsOf(msg.eggList);
  eggs.canGetGoldenItemList = ItemsOf(msg.awardList);
  Publish(EmDataType::GoldEgg_SHOW);
}

// Builds a fresh record per call. A seat that the broken list doesn't mention keeps the defaults,
// so it is whole and has no prize.
Shared<GoldenInfo> EggSeat(int32_t seat) {
  const auto info = MakeShared<GoldenInfo>();
  info->index = seat;
  const auto egg =
      FirstWhere(golden_eggs->brokengoldenInfoDataList, [=](auto& one) { return one->seat == seat; });
  if (!egg) return info;
  info->state = GoldenInfo::kBroken;
  info->alreadyGet = egg->awardItem;
  info->isImportant = egg->isImportant == 1;
  info->isEffectsShow = egg->isEffectsShow == 1;
  return info;
}

const AnswerHandlers kGoldenEggHandlers{
    GoldenDataCenter::ReciveGoldEggData, GoldenDataCenter::ReciveRefreshGoldEggData,
    GoldenDataCenter::ReciveDataAfterHit, GoldenDataCenter::ReceiveIntegral};

const Registered<RewardNotice> kEggRewards{{EmSytemAwardType::EGG, GoldenDataCenter::CacheRewardNotice}};

}  // namespace

GoldenState& GoldenDataCenter::State() { return *golden_eggs; }

void GoldenDataCenter::ReciveGoldEggData(const Shared<GC_Show_Egg_Data_Msg>& msg) {
  // Only this answer carries the super items; a refresh leaves the earlier list in place.
  State().canGetSuperItemList = ItemsOf(msg->list);
  StartEggBatch(*msg);
}

void GoldenDataCenter::ReciveRefreshGoldEggData(const Shared<GC_Refresh_Egg_Data_Msg>& msg) {
  StartEggBatch(*msg);
}

void GoldenDataCenter::ReciveDataAfterHit(const Shared<GC_Egg_Frenzy_Msg>& msg) {
  State().curScore = msg->integral;
  // The list is replaced, not added to, so hitTimes() and the costs follow the server's count at
  // once.
  State().brokengoldenInfoDataList = ItemsOf(msg->eggList);
  Publish(EmDataType::GoldenEgg_Broken);
}

void GoldenDataCenter::ReceiveIntegral(const Shared<GC_Egg_Score_Award_Msg>& msg) {
  State().curScore = msg->integral;
  Publish(EmDataType::GoldEgg_Score);
}

void GoldenDataCenter::CacheRewardNotice(const Shared<GC_Sys_Reward_Msg>& notice) {
  State().rewardCacheList.push_back(notice);
}

Shared<GC_Sys_Reward_Msg> GoldenDataCenter::PopRewardNotice() {
  auto& notices = State().rewardCacheList;
  if (notices.empty()) return nullptr;
  const auto oldest = notices.front();
  notices.pop_front();
  return oldest;
}

// Rows are keyed by the hit's ordinal, from 1: with three eggs broken, row 4 is read. After the
// eighth egg, or where the row is missing, the result is -1.
int32_t GoldenDataCenter::GetCurHammerCost() {
  const auto hit = hitTimes() < kEggCount
                       ? ruriConsumeTemplateVODataCenter::GetTemplateVO(hitTimes() + 1, false)
                       : nullptr;
  return hit ? hit->consumeNum : -1;
}

int32_t GoldenDataCenter::GetAllBrokenHammerCost() {
  int32_t hammers = 0;
  // With six eggs broken this adds rows 7 and 8; a missing row adds nothing.
  for (int32_t ordinal = hitTimes() + 1; ordinal <= kEggCount; ++ordinal) {
    if (const auto hit = ruriConsumeTemplateVODataCenter::GetTemplateVO(ordinal, false))
      hammers += hit->consumeNum;
  }
  return hammers;
}

int32_t GoldenDataCenter::GetRefreshCost() {
  return GetAllBrokenHammerCost() > 0 ? EggSettings().refresh : 0;
}

bool GoldenDataCenter::HasGot(const EggBean& egg) {
  // Compares ids, not seats, because a prize in the pool is matched with the egg that gave it.
  return std::ranges::any_of(State().brokengoldenInfoDataList,
                             [&](auto& broken) { return broken->id == egg.id; });
}

bool GoldenDataCenter::HasSplendid() {
  return std::ranges::any_of(State().canGetGoldenItemList,
                             [](const auto& prize) { return prize->isImportant == 1 && !HasGot(*prize); });
}

std::array<Shared<GoldenInfo>, GoldenDataCenter::kEggCount> GoldenDataCenter::GetGoldenEggList() {
  std::array<Shared<GoldenInfo>, kEggCount> seats;
  int32_t number = 0;
  // Seats count from 1 while the array counts from 0, so element 0 holds seat 1.
  for (auto& seat : seats) seat = EggSeat(++number);
  return seats;
}

std::vector<Shared<EggStringInfo>> GoldenDataCenter::GetCanGetThisTime() {
  std::vector<Shared<EggStringInfo>> lines;
  for (const auto& prize : State().canGetGoldenItemList) {
    const RewardData& reward = *prize->awardItem;
    const CommonItemInfoBundle item = GetCommonItemInfo(reward.rewardKind, reward.rewardId);
    // A prize without an item name gets no line, so the list can be shorter than the pool.
    if (item.myName.empty()) continue;
    EggStringInfo& line = *lines.emplace_back(MakeShared<EggStringInfo>());
    line.content = Format("{0} ×{1:N0}", item.ColoredName(), reward.rewardCount);
    line.gotFlag = HasGot(*prize);
  }
  return lines;
}

}  // namespace game
