#pragma once

#include "widgets/lists/cell_copies.h"

namespace game {

class UICircleScrollLoopCtrl;

using UICircleGridItemInfo = UISuperGridItemInfo;

class UICircleScrollLoopItemBase : public Component, public PointerTarget {
 public:
  Field<UIWidget> widget{"widget"};  // its alpha shows or hides the item; null: the one beside it

  virtual void SetInfo(const UICircleGridItemInfo& /*info*/) {}
  virtual void SetSelectedState(bool /*selected*/) {}
  void SetActive(bool shown);
  bool IsActive() const { return widget && widget->Alpha() == 1; }

  void OnWake() override;

  Ref<UICircleScrollLoopCtrl> scrollCtrl;
  int CurDataIndex = 0;
  int CurrentPositionIndex = 0;  // its slot

 private:
  friend class UICircleScrollLoopCtrl;
  Vec3 from_position_, from_scale_;  // when the step began
};

// A long list seen through a few items on hand-placed slots, such as the floors of a tower. Slot 1 is in
// focus, and slot 0 lies before it.
class UICircleScrollLoopCtrl : public Component {
 public:
  using Item = UICircleScrollLoopItemBase;
  static constexpr int kFocusSlot = 1;

  Field<int> ItemCount{"ItemCount", 6};
  Field<std::vector<Ref<Node>>> circlePositionList{"circlePositionList"};  // each gives position and scale
  Field<Node> circleCenter{"circleCenter"};

  // An empty list or a missing sample changes nothing.
  template <class T>
  void SetInfoList(const std::vector<T>& infoList, const CellTemplate& cell, int startPosindex = kFocusSlot) {
    if (!infoList.empty() && cell.node) Fill(ToCellData(infoList), *cell.node, startPosindex);
  }
  void ClearObjList();
  void SetData(int objIndex, int dataIndex);  // an index beside the data hides the item
  void SetRadius(const Ref<Node>& center, float /*radius*/) { circleCenter = center; }

  // One step: up brings the next entry into focus. Ignored during a step and at the ends.
  void MoveUp();
  void MoveDown();
  bool CanMoveUp() const { return !FocusShows(DataCount() - 1); }
  bool CanMoveDown() const { return !FocusShows(0); }
  // Steps until the item is in focus, and then calls back.
  void ScrollTo(Item& item, Callback<> callback = {});
  bool isMove() const { return step_ != 0; }

  int DataCount() const { return static_cast<int>(itemDataList_.size()); }
  const std::vector<Ref<Item>>& itemGoList() const { return items_; }
  int GetItemIndex(const Item& item) const;  // its slot, or -1
  Ref<Item> GetItem(int slot) const;
  int GetLastDataIndex() const;

  void OnUpdate() override;

 private:
  void Fill(std::vector<CellData> entries, Node& sample, int startPosindex);
  bool FocusShows(int dataIndex) const;
  Ref<Node> SlotOf(const Item& item) const;
  void PutOnSlot(Item& item, int slot);
  void BeginStep(int step);
  void MoveFirstToEnd();
  void MoveLastToFirst();
  void FollowRequest();

  std::vector<UICircleGridItemInfo> itemDataList_;
  std::vector<Ref<Item>> items_;  // in the order of their slots
  Ref<Item> scrollItem_;
  Callback<> scrollCallback_;
  int step_ = 0;  // what the running step adds to each item's slot
  float step_time_ = 0;
};

}  // namespace game
