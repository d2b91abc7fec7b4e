#pragma once

#include "widgets/grid/super_grid.h"

namespace game {

// Keeps exactly one item of a grid selected, and finds it again in each new list.
class GridAdapter : public Component {
 public:
  using IsItemDataEquel = std::function<bool(const CellData&, const CellData&)>;
  Field<bool> repositionWhenSelect{"repositionWhenSelect", true};  // a tapped cell scrolls into sight

  void Init(UISuperGrid& superGrid, IsItemDataEquel equelFunc);
  // The method `click` of `handle` receives the selected cell.
  template <class T>
  void SetInfoList(const std::vector<T>& infoList, const CellTemplate& cell, const Ref<Node>& handle,
                   std::string_view click, bool defaultSelect = true) {
    superGrid_->SetInfoList(infoList, cell, {.bResetPos = true});
    Adopt(handle, click, defaultSelect);
  }
  void SelectIndex(int index) { Select(index, true); }
  void SelectItem(int index) { Select(index, true); }
  void OnGridAdapterItemClick(UISuperGridItemCtrl& ctrl) { Select(ctrl.nDataIndex, repositionWhenSelect); }
  void RefreshShowingItem(bool reSelect);
  Ref<UISuperGridItemCtrl> GetItem(int index) const;  // by its place among the cells that exist
  void ClearObjList() { superGrid_->ClearObjList(true); }
  const CellData& selectData() const { return selectData_; }

  void OnLateUpdate() override;

 private:
  void Adopt(const Ref<Node>& handle, std::string_view click, bool defaultSelect);
  void Select(int index, bool scroll);
  void Report();

  Ref<UISuperGrid> superGrid_;
  IsItemDataEquel equelFunc_;
  CellData selectData_;
  Ref<Node> handle_;
  std::string clickStr_;
  int selected_ = -1;
  bool unreported_ = false;  // until the item has a cell
};

}  // namespace game
