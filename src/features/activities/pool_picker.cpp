/*
 * Lets the player fill reward slots from lists of choices. Show takes the slots over and selects
 * one; a click on another slot goes through Select, which brings up its choices, and a click on a
 * choice goes through Pick, which writes it into slots_, redraws and calls onPick. Nothing is sent
 * from here: the owner reads the result through Slots(). Cells and slots share their indices, so
 * both lists must keep the same order.
 */
#include "features/activities/public/pool_picker.h"

#include <algorithm>

#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/lists.h"
#include "engine/scene/component_class.h"

namespace game::activities {
namespace {

const ComponentClass<PoolCell> kPoolCell;
const ComponentClass<PoolPicker> kPoolPicker;

// Compares contents, since the reward in a slot need not be the same object as the equal one among
// the choices.
bool IsSame(const RewardData& one, const RewardData& other) {
  return one.rewardKind == other.rewardKind && one.rewardId == other.rewardId &&
         one.rewardCount == other.rewardCount;
}

}  // namespace

bool IsReward(const Shared<RewardData>& reward) {
  return reward && reward->rewardKind > 0 && reward->rewardCount > 0;
}

// Fixed slots are tested like the others. An empty list counts as complete.
bool IsComplete(const std::vector<PoolSlot>& slots) {
  return std::ranges::all_of(slots, [](const PoolSlot& slot) { return IsReward(slot.reward); });
}

// Fixed, chosen, empty gives 2; fixed, chosen gives 1; two fixed ones give 1. An empty list gives
// -1, which Show takes as no selection.
int32_t SlotToFill(const std::vector<PoolSlot>& slots) {
  const int32_t empty =
      IndexWhere(slots, [](const PoolSlot& slot) { return !slot.IsFixed() && !IsReward(slot.reward); });
  if (empty >= 0) return empty;
  const int32_t open = IndexWhere(slots, [](const PoolSlot& slot) { return !slot.IsFixed(); });
  return open >= 0 ? open : static_cast<int32_t>(slots.size()) - 1;
}

void PoolCell::SetInfo() {
  const auto reward = Data<RewardData>();
  const bool held = IsReward(reward);
  plus->SetActive(!held);
  iconCtrl->node().SetActive(held);
  goodsName->SetText(held ? GetCommonItemInfo(reward->rewardKind, reward->rewardId).ColoredName() : "");
  if (held) iconCtrl->SetInfo(reward->rewardId, reward->rewardKind, reward->rewardCount);
  SetSelectedState(info->bSelectedState);
}

void PoolPicker::Show(std::vector<PoolSlot> slots, int32_t selected) {
  slots_ = std::move(slots);
  slotGrid->SetItemCallbackAction({this, &PoolPicker::OnSlot});
  choiceGrid->SetItemCallbackAction({this, &PoolPicker::Pick});
  // An index past the end becomes the last slot. Set before ShowSlots, which marks this slot in
  // the grid.
  selected_ = std::min(selected, static_cast<int32_t>(slots_.size()) - 1);
  slotList->SetActive(slots_.size() > 1);  // a single one would only repeat what is chosen below
  ShowSlots();
  if (selected_ >= 0) Select(selected_);
}

bool PoolPicker::HasPicks() const {
  return std::ranges::any_of(slots_, [](const PoolSlot& slot) { return slot.picked >= 0; });
}

void PoolPicker::ShowSlots() {
  std::vector<Shared<RewardData>> rewards;
  // An empty reward stands in for null, so that each slot keeps its cell and the cell shows the
  // plus.
  for (const PoolSlot& slot : slots_) rewards.push_back(slot.reward ? slot.reward : MakeShared<RewardData>());
  slotGrid->SetInfoList(rewards, slotCell);
  if (selected_ >= 0) slotGrid->SelectItem(selected_);
}

void PoolPicker::OnSlot(UISuperGridItemCtrl& cell) {
  const PoolSlot& slot = slots_[static_cast<size_t>(cell.nDataIndex)];
  if (IsReward(slot.reward)) MUtils::ShowItemPoptips(slot.reward, &cell.node());
  Select(cell.nDataIndex);
}

void PoolPicker::Select(int32_t slot) {
  selected_ = slot;
  slotGrid->SelectItem(slot);
  const PoolSlot& chosen = slots_[static_cast<size_t>(slot)];
  choiceGrid->SetInfoList(chosen.choices, choiceCell);
  if (!IsReward(chosen.reward)) return;
  // Searched by content, because a reward that came with the slot has no `picked`. Of equal
  // choices the first is marked.
  const int32_t held =
      IndexWhere(chosen.choices, [&](const auto& choice) { return IsSame(*choice, *chosen.reward); });
  if (held >= 0) choiceGrid->SelectItem(held);
}

// Changes `picked` and `reward` together, as HasPicks and Send go by the first and IsComplete by
// the second. onPick comes last, so its receiver already sees the new slots.
void PoolPicker::Pick(UISuperGridItemCtrl& cell) {
  PoolSlot& slot = slots_[static_cast<size_t>(selected_)];
  slot.picked = cell.nDataIndex;
  slot.reward = cell.Data<RewardData>();
  choiceGrid->SelectItem(cell.nDataIndex);
  ShowSlots();
  onPick();
}

}  // namespace game::activities
