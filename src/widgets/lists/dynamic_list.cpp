/*
 * Fills a fixed grid with a cell per entry. SetList() copies the sample until there are enough
 * cells, hides the surplus, and hands each shown cell its index and the shared data. Reposition()
 * lays out the node's children instead, in their own order.
 */
#include "widgets/lists/dynamic_list.h"

namespace game {

static const ComponentClass<UIDynamicListItemCtrlBase> kDynamicItemClass;
static const ComponentClass<UIDynamicListCtrl> kDynamicListClass;

void UIDynamicListItemCtrlBase::SetData(int index, const CellData& /*dataList*/) {
  LogInfo("UIDynamicListItemCtrlBase.SetData: ", index);
}

// With 3 cells per line, index 7 falls in column 1 of row 2; rows go downwards.
Vec3 UIDynamicListCtrl::PlaceOf(int index) const {
  const int column = itemCountPerLine > 0 ? index % itemCountPerLine : index;
  const int row = itemCountPerLine > 0 ? index / itemCountPerLine : 0;
  return {static_cast<float>(column) * itemWidth, static_cast<float>(-row) * itemHeight};
}

void UIDynamicListCtrl::SetList(int dataCount, CellData dataList) {
  if (!itemPrefab && itemList.empty()) return LogError("there is no item prefab");
  if (!itemPrefab) itemPrefab = itemList.front();
  // The sample may be the first cell itself; the loop below switches it on again if it is in use.
  itemPrefab->node().SetActive(false);
  dataCount_ = dataCount;
  dataList_ = std::move(dataList);
  while (std::ssize(itemList) < dataCount) {
    itemList.push_back(&CopyCell<Cell>(itemPrefab->node(), node(), itemNamePrefix + Join(itemList.size())));
  }
  for (int i = 0; i < std::ssize(itemList); ++i) {
    itemList[i]->node().SetActive(i < dataCount);
    if (i >= dataCount) continue;
    itemList[i]->SetData(i, dataList_);
    itemList[i]->node().SetPosition(PlaceOf(i));
  }
}

void UIDynamicListCtrl::Reposition() {
  // A sample that lies among the cells is none of them.
  const bool has_sample = itemPrefab && std::ranges::find(itemList, itemPrefab) == itemList.end();
  int index = 0;
  for (Node* child : node().Children()) {
    if (!has_sample || child != &itemPrefab->node()) child->SetPosition(PlaceOf(index++));
  }
}

}  // namespace game
