#pragma once

#include "widgets/lists/cell_copies.h"

namespace game {

class UIDynamicListItemCtrlBase : public Component {
 public:
  virtual void SetData(int index, const CellData& dataList);
};

// A short list with a cell for each entry, on a fixed grid that begins on its node.
class UIDynamicListCtrl : public Component {
 public:
  using Cell = UIDynamicListItemCtrlBase;

  Field<std::vector<Ref<Cell>>> itemList{"itemList"};
  Field<Cell> itemPrefab{"itemPrefab"};  // null: the first of the list
  Field<float> itemWidth{"itemWidth", 0};
  Field<float> itemHeight{"itemHeight", 0};
  Field<int> itemCountPerLine{"itemCountPerLine", 0};  // 0: a single row
  Field<std::string> itemNamePrefix{"itemNamePrefix"};

  void SetList(int dataCount, CellData dataList);
  void Reposition();  // all children, shown or not
  int dataCount() const { return dataCount_; }
  Ref<UIScrollView> scrollView() const { return node().GetComponentInParent<UIScrollView>(); }

 private:
  Vec3 PlaceOf(int index) const;

  CellData dataList_;
  int dataCount_ = 0;
};

}  // namespace game
