/*
 * Holds a grid's selection and sends the selected cell to a handler. Init must run before a list
 * is set, since it stores the grid. New lists, taps and direct calls go through Select, which
 * records the item and calls Report; if the item has no cell yet, OnLateUpdate tries again.
 */
#include "widgets/waiting/grid_adapter.h"

namespace game {

static const ComponentClass<GridAdapter> kGridAdapterClass;

void GridAdapter::Init(UISuperGrid& superGrid, IsItemDataEquel equelFunc) {
  superGrid_ = &superGrid;
  equelFunc_ = std::move(equelFunc);
}

void GridAdapter::Adopt(const Ref<Node>& handle, std::string_view click, bool defaultSelect) {
  handle_ = handle;
  clickStr_ = click;
  selected_ = -1;
  unreported_ = false;
  superGrid_->SetItemCallbackAction({this, &GridAdapter::OnGridAdapterItemClick});
  if (!defaultSelect) return;
  // The former item may have a new index, so it is searched for with the caller's own comparison.
  for (int i = 0; i < superGrid_->itemInfoCount() && !selectData_.IsNone() && equelFunc_; ++i) {
    if (equelFunc_(superGrid_->itemInfoList()[i].mDataBase, selectData_)) return SelectIndex(i);
  }
  // Without a match the first item is taken; in an empty list Select refuses index 0 and selected_
  // stays -1.
  SelectIndex(0);
}

void GridAdapter::Select(int index, bool scroll) {
  if (index < 0 || index >= superGrid_->itemInfoCount()) return;
  superGrid_->SelectItem(index, {.reposition = scroll});
  selectData_ = superGrid_->itemInfoList()[index].mDataBase;
  selected_ = index;
  Report();
}

void GridAdapter::Report() {
  const auto cell = superGrid_->GetItemObjectByDataIndex(selected_);
  unreported_ = !cell;
  if (cell && handle_) handle_->Send(clickStr_, {cell}, Receiver::Required);
}

// A grid that is not yet to be seen scrolls later.
void GridAdapter::OnLateUpdate() {
  if (unreported_ && superGrid_) Report();
}

void GridAdapter::RefreshShowingItem(bool reSelect) {
  for (const Ref<UISuperGridItemCtrl>& cell : superGrid_->itemObjList()) {
    cell->SetInfo();
    cell->SetSelectedState(cell->nDataIndex == selected_);
  }
  if (reSelect && selected_ >= 0) Report();
}

Ref<UISuperGridItemCtrl> GridAdapter::GetItem(int index) const {
  const auto& cells = superGrid_->itemObjList();
  return index >= 0 && index < std::ssize(cells) ? cells[index] : nullptr;
}

}  // namespace game
