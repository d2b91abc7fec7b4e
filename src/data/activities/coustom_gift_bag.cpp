/*
 * Builds custom gift bags from the server's beans and fills in the picks saved by the player. A
 * bag first builds its slots, each with the choices of its box, and notes whether the server sent
 * a reward for every one. Saved picks are applied only if some slot was still empty, so a bag that
 * came complete keeps the server's rewards.
 */
#include "data/activities/coustom_gift_bag.h"

#include <algorithm>

#include "data/charge/charge_data_center.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "framework/prefs/player_prefer_entries.h"
#include "tables/by_column.h"
#include "tables/rows/activities.h"
#include "tables/rows/charge.h"

namespace game {

CoustomGiftBagOneAwardData::CoustomGiftBagOneAwardData(const Shared<CustomizedGiftPosBean>& bean)
    : coustomGiftBagOneBean(bean) {
  if (!bean) return;
  PosIndex = bean->pos;
  BoxID = bean->boxId;
  IsFixedBonus = BoxID == 0;
  if (bean->itemReward) rewardData = bean->itemReward;
  HaveAwardData = IsHaveReward();
  for (const GiftBagBoxTemplateVO* choice : AllBy<&GiftBagBoxTemplateVO::boxID>(BoxID)) {
    const bool is_held = choice->itemType == rewardData->rewardKind &&
                         choice->itemId == rewardData->rewardId && choice->item == rewardData->rewardCount;
    // The pick is recognised by kind, id and count, and the first match stays. This comes before
    // the test of VIP level and function, so a pick is known even if it is not among the choices
    // offered.
    if (is_held && HaveAwardData && !IsFixedBonus && !giftBagBoxTemplate) giftBagBoxTemplate = choice;
    if (choice->vipOpen <= RoleDataCenter::Info().vipLv &&
        RoleDataCenter::IsFunctionOpened(choice->openCondition)) {
      allGiftBagBoxList.push_back(choice);
    }
  }
  std::ranges::stable_sort(allGiftBagBoxList, {}, [](const auto& choice) { return choice->order; });
}

int32_t CoustomGiftBagOneAwardData::SlotKey(int32_t activityItemId) const {
  // Position 3 of item 12 gives 3 + 12 * 100 = 1203. Keys stay distinct as long as positions lie
  // within 0 to 99.
  return PosIndex + activityItemId * 100;
}

void CoustomGiftBagOneAwardData::SetRewardData(int32_t activityItemId) {
  const int32_t saved = PlayerPreferEntries::CoustomGiftBagAward.Get(SlotKey(activityItemId));
  if (saved > 0) Pick(saved);
}

void CoustomGiftBagOneAwardData::Pick(int32_t choice_id) {
  if (IsFixedBonus) return;
  // An id without a row leaves the earlier pick in place; with no earlier pick the slot stays as
  // it was.
  if (const auto pick = GiftBagBoxTemplateVODataCenter::GetTemplateVO(choice_id, false))
    giftBagBoxTemplate = pick;
  if (!giftBagBoxTemplate) return;
  rewardData =
      MakeRewardData({giftBagBoxTemplate->itemType, giftBagBoxTemplate->itemId, giftBagBoxTemplate->item});
  HaveAwardData = IsHaveReward();
}

int32_t CoustomGiftBagOneAwardData::GetGiftBagBoxTemplateID() const {
  return giftBagBoxTemplate ? giftBagBoxTemplate->ID : 0;
}

bool CoustomGiftBagOneAwardData::IsHaveReward() const {
  // A fixed slot counts as filled whatever it holds. In others an id of 0 is valid, but kind and
  // count must be at least 1.
  return IsFixedBonus ||
         (rewardData->rewardKind >= 1 && rewardData->rewardId >= 0 && rewardData->rewardCount >= 1);
}

CoustomGiftBagData::CoustomGiftBagData(const Shared<CustomizedGiftItemBean>& bean)
    : coustomGiftBagItemBean(bean) {
  if (!bean) return;
  ActivityItemID = bean->activityItemId;
  TitleKey = bean->titleKey;
  ChargeStatusID = bean->statusId;
  RemainBuyCount = bean->progress;
  RewardStatus = CoustomGiftBagAwardState{bean->rewardState};
  IsFreeGift = ChargeStatusID == 0;
  if (!IsFreeGift) chargeTemplate = ChargeDataCenter::GetChargeTemplateVOByStatus(ChargeStatusID);
  coustomGiftBagTemplate = FirstBy<&ChangeGiftBagTemplateVO::statusID>(ChargeStatusID);
  for (const auto& slot : ItemsOf(bean->giftPosList))
    GiftBagAwardList.push_back(MakeShared<CoustomGiftBagOneAwardData>(slot));
  // Taken before the saved picks go in and not renewed after them; HasAllRewards() tells the
  // present state. A bag without slots counts as complete.
  AlreadyCoustomComplete = HasAllRewards();
  if (AlreadyCoustomComplete) return;
  for (const auto& slot : GiftBagAwardList) slot->SetRewardData(ActivityItemID);
}

bool CoustomGiftBagData::HasAllRewards() const {
  return std::ranges::all_of(GiftBagAwardList, [](const auto& slot) { return slot->HaveAwardData; });
}

std::pair<int32_t, int32_t> CoustomGiftBagData::Order() const {
  using enum CoustomGiftBagAwardState;
  // The group decides first, the id only within it: customised bag 40 gives {0, 40} and precedes
  // open bag 7 with {1, 7}.
  return {RewardStatus == AlreadyCoustom ? 0 : RewardStatus == Completed ? 2 : 1, ActivityItemID};
}

}  // namespace game
