#pragma once

#include <algorithm>
#include <vector>

#include "widgets/grid/super_grid.h"

namespace game {

// For a list of tabs, of which some may have opened: the selected one stays. Without it the list stays, too,
// and the answer is false.
template <class Row, class Sample>
bool RefillTabs(UISuperGrid& tabs, const std::vector<Ptr<const Row>>& rows, const Sample& sample) {
  const Row* selected = &*tabs.GetBaseData<Row>(tabs.selectedIndex());
  const auto place = std::ranges::find(rows, selected, [](const auto& row) { return &*row; });
  if (place == rows.end()) return false;
  tabs.SetInfoList(rows, sample);
  tabs.NotifySelect(static_cast<int>(place - rows.begin()));
  return true;
}

}  // namespace game
