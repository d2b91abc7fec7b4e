#pragma once

#include <vector>

#include "protocol/common.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::activities {

// A place for a reward, which is fixed if there is nothing to choose from.
struct PoolSlot {
  bool IsFixed() const { return choices.empty(); }

  Shared<RewardData> reward;  // null while nothing is chosen
  std::vector<Shared<RewardData>> choices = {};
  int32_t picked = -1;  // the place of what the player has chosen here
};
bool IsReward(const Shared<RewardData>& reward);  // not an empty one
bool IsComplete(const std::vector<PoolSlot>& slots);
// The first that waits for a choice, or else the first that has one, or the last.
int32_t SlotToFill(const std::vector<PoolSlot>& slots);

// In a list of slots or choices.
class PoolCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void SetSelectedState(bool selected) override { mark->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<Node> plus{"plus"};
  Field<UILabel> goodsName{"goodsName"};
  Field<Node> mark{"mark"};
};

// Lets the player choose a reward for each slot. The piece is `PoolPicker`.
//
//   picker->onPick = {this, &BagPanel::ShowButton};
//   picker->Show(slots);  // or with the slot that is filled first
class PoolPicker : public Component {
 public:
  void Show(std::vector<PoolSlot> slots) { Show(slots, SlotToFill(slots)); }
  void Show(std::vector<PoolSlot> slots, int32_t selected);
  const std::vector<PoolSlot>& Slots() const { return slots_; }
  bool HasPicks() const;  // whether the player has chosen anything here
  Callback<> onPick;

 private:
  void OnSlot(UISuperGridItemCtrl& cell);
  void Select(int32_t slot);
  void Pick(UISuperGridItemCtrl& cell);
  void ShowSlots();

  Field<Node> slotList{"slotList"};
  Field<UISuperGrid> slotGrid{"slotGrid"};
  Field<UISuperGrid> choiceGrid{"choiceGrid"};
  Field<PoolCell> slotCell{"slotCell"};
  Field<PoolCell> choiceCell{"choiceCell"};
  std::vector<PoolSlot> slots_;
  int32_t selected_ = -1;
};

}  // namespace game::activities
