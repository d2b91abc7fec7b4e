#pragma once

#include "widgets/grid/super_grid.h"

namespace game {

// An item of a list that has no data of its own: whoever shows it finds that by its index.
struct UISuperListItemInfo : Record {
  bool isSelected = false;
};

class UISuperListItemCtrl : public UISuperGridItemCtrl {
 public:
  virtual void InitCtrl(int /*index*/) {}
  void SetInfo() override {
    InitCtrl(nDataIndex);
    SetSelectedState(Data<UISuperListItemInfo>()->isSelected);
  }
};

// A grid of so many items, which come and go one by one.
class UISuperList : public UISuperGrid {
 public:
  static constexpr float MOVESPEED_MIN = 20;

  Field<bool> varySize{"varySize", false};  // one item a line, each with a cell of its own

  void InitList(const CellTemplate& cell, Ref<Node> handle = {}, std::string_view clickFunc = "");
  void CreateList(int count);
  void ClearList();
  void AddItem();
  void RemoveItem(int infoIndex);
  int infoCount() const { return static_cast<int>(infoList_.size()); }

  // The nearest one that there is; returns which, or -1 for none.
  int SelectItem(int infoIndex);

  // While its owner sets `isMoving`, the content moves by `moveOffset` in steps of the speed, one a frame.
  // Both count to the right, or upwards.
  void SetMoveSpeed(float speed);
  float moveOffset = 0;
  bool isMoving = false;
  void OnUpdate() override;

  bool CheckMoveLeft() const { return Should(&UIScrollView::HasMoreRight); }
  bool CheckMoveRight() const { return Should(&UIScrollView::HasMoreLeft); }
  bool CheckMoveUp() const { return Should(&UIScrollView::HasMoreAbove); }
  bool CheckMoveDown() const { return Should(&UIScrollView::HasMoreBelow); }

 private:
  void Update(bool bResetPos);
  bool Should(bool (UIScrollView::*moves)() const) const {
    const auto view = scrollview();
    return view && (*view.*moves)();
  }

  std::vector<Shared<UISuperListItemInfo>> infoList_;
  Ref<Node> item_;
  int selectedInfoIndex_ = -1;
  float moveSpeed_ = 0;
};

}  // namespace game
