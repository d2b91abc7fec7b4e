#pragma once

#include "widgets/lists/cell_copies.h"

namespace game {

class UIScrollPickerCtrl;

struct UIScrollPickerItemInfo {
  int mIndex = 0;
  CellData mDataBase;
};

class UIScrollPickerItemCtrlBase : public Component, public PointerTarget {
 public:
  virtual void SetInfo(const UIScrollPickerItemInfo& /*info*/) {}
  virtual void OnItemClicked();

  void OnWake() override { MakeTouchable(node()); }
  void OnClick() override { OnItemClicked(); }
  void OnDragStart() override;
  void OnDrag(Vec2 delta) override;
  void OnDragEnd() override;

  int mIndex = 0;
  Ref<UIScrollPickerCtrl> ctrl;
};

// A wheel laid flat: the cell that stands on the node is the choice.
class UIScrollPickerCtrl : public Component {
 public:
  using Cell = UIScrollPickerItemCtrlBase;
  using OnScrollPickerSelectChanged = Callback<Cell&, int>;
  enum class EmDirection { Horizontal, Vertical };
  static constexpr float SCALE_POS_FACTOR = 0.5f;  // of a cell: nearer than this, it is chosen and grows

  Field<EmDirection> direction{"direction", EmDirection::Horizontal};
  Field<float> pickedItemScale{"pickedItemScale", 1};
  Field<int> itemWidth{"itemWidth", 0};
  Field<int> itemHeight{"itemHeight", 0};
  Field<int> itemGap{"itemGap", 0};
  Field<float> springDuration{"springDuration", 1};
  Field<bool> testBtn{"testBtn", false};  // for whoever makes the layout: fills it with six texts
  Field<Node> testItemPrefab{"testItemPrefab"};

  // The callback hears only of what drags choose.
  template <class T>
  void Set(const std::vector<T>& infoList, const CellTemplate& cell, int selectedIndex,
           OnScrollPickerSelectChanged selectChangeCallback = {}) {
    on_change_ = std::move(selectChangeCallback);
    Fill(ToCellData(infoList), *cell.node, selectedIndex);
  }
  void ClearObjList();
  void Reposition() { PlaceAround(0); }
  void Select(int index, bool moveTo);
  void StartSpring(Vec3 position);
  int curSelectIndex() const { return curSelectIndex_; }
  const std::vector<Ref<Cell>>& itemList() const { return cells_; }
  const std::vector<UIScrollPickerItemInfo>& itemInfoList() const { return infos_; }

  void OnDragStart() { springing_ = false; }
  void OnDrag(Vec2 delta);
  void OnDragEnd() { Select(curSelectIndex_, true); }
  void OnUpdate() override;

 private:
  void Fill(std::vector<CellData> entries, Node& sample, int selectedIndex);
  bool IsVertical() const { return direction == EmDirection::Vertical; }
  // Lengths count towards the end of the list: to the right, or downwards.
  float Along(Vec3 way) const { return IsVertical() ? -way.y : way.x; }
  float CellSize() const { return static_cast<float>(IsVertical() ? itemHeight : itemWidth); }
  float Pitch() const { return CellSize() + static_cast<float>(itemGap); }
  void PlaceAround(float selected_at);

  std::vector<UIScrollPickerItemInfo> infos_;
  std::vector<Ref<Cell>> cells_;
  OnScrollPickerSelectChanged on_change_;
  int curSelectIndex_ = 0;
  float spring_from_ = 0, springTimer_ = 0;
  bool springing_ = false;
};
template <>
struct EnumNames<UIScrollPickerCtrl::EmDirection> {
  static constexpr std::pair<std::string_view, UIScrollPickerCtrl::EmDirection> kAll[] = {
      {"horizontal", UIScrollPickerCtrl::EmDirection::Horizontal},
      {"vertical", UIScrollPickerCtrl::EmDirection::Vertical}};
};

}  // namespace game
