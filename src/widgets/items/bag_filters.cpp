/*
 * Runs a row of filters of which at most one is on, and reports each choice to a node by a
 * method's name.
 */
#include "widgets/items/bag_filters.h"

#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {
namespace {

const ComponentClass<UIBagBottomTabCtr, &UIBagBottomTabCtr::OnCellClicked> kFiltersClass;

}  // namespace

void UIBagBottomTabCtr::ShowBottom(bool show) {
  node().SetActive(show);
  if (show) Select(0);
}

void UIBagBottomTabCtr::OnCellClicked(int32_t index) { Select(index == current_ && AllCheckOff ? 0 : index); }

// Place 0 matches no mark, as they count from 1. current_ changes first, so the called method can
// already read it.
void UIBagBottomTabCtr::Select(int32_t index) {
  current_ = index;
  for (int32_t place = 1; const Ref<Node>& mark : bottomTabs) mark->SetActive(place++ == index);
  if (handleObject) handleObject->Send(handleFunction, {index});
}

}  // namespace game
