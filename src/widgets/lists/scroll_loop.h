#pragma once

#include "widgets/lists/cell_copies.h"

namespace game {

class UIScrollLoopCtrl;

class UIScrollLoopItemCtrlBase : public Component, public PointerTarget {
 public:
  virtual void SetSelectState(bool /*isCenter*/) {}
  virtual void SetDataInfo(const CellData& /*data*/) {}
  void UpdateItem(float posValue, float scaleValue);

  void OnWake() override { MakeTouchable(node()); }
  void OnDrag(Vec2 delta) override;
  void OnDragEnd() override;
  void OnClick() override;

  Ref<UIScrollLoopCtrl> scrollCtrl;
  float CenterOffSet = 0;  // its phase, as a share of the line
  int OffsetIndex = 0;     // its place in the list
};

// A few cells on a line that wraps around. The one in the middle is the largest, and is the choice.
class UIScrollLoopCtrl : public Component {
 public:
  using Cell = UIScrollLoopItemCtrlBase;

  Field<float> moveFactor{"moveFactor", 0.001f};  // share of the line for a unit of drag
  Field<float> cellWidth{"cellWidth", 100};
  Field<float> springDuration{"springDuration", 0.2f};
  Field<float> scaleBack{"scaleBack", 0.5f};  // where on the line a cell is largest
  Field<float> scaleFront{"scaleFront", 1};   // how large it is there

  // A `centerIndex` beside the list means its middle.
  template <class T>
  void Set(const std::vector<T>& infoList, const CellTemplate& cell, int centerIndex = -1) {
    Fill(ToCellData(infoList), *cell.node, centerIndex);
  }
  void ClearObjList();
  void SetItemListPos(int centerIndex);
  void SetTargetItemIndex(Cell& cell);  // ignored until the last choice has come to rest
  void OnLeftBtnClick() { Step(-1); }
  void OnRightBtnClick() { Step(1); }
  void OnDragScrollStart(Vec2 delta);
  void OnDragScrollEnd();

  Ref<Cell> curCenterItem() const { return center_; }
  const std::vector<Ref<Cell>>& scrollLoopItemList() const { return cells_; }
  float curMoveValue() const { return curMoveValue_; }

  void OnUpdate() override;

 private:
  void Fill(const std::vector<CellData>& entries, Node& sample, int centerIndex);
  void Step(int by);
  void UpdateLoopCtrl(float value);
  void StackCells();
  void JumpTo(float value);
  void SpringTo(float value, Cell& center);
  void MarkCenter();

  std::vector<Ref<Cell>> cells_, stacked_;
  Ref<Cell> center_, marked_;
  float disFactor_ = 0;                          // from one cell to the next, as a share of the line
  float curMoveValue_ = 0, startMoveValue_ = 0;  // how far the line has turned, and where a spring began
  float springTimer_ = 0;
  bool springing_ = false;
};

}  // namespace game
