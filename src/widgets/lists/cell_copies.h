#pragma once

#include <vector>

#include "engine/scene/node.h"
#include "widgets/grid/super_grid.h"

// For lists that have a cell for each entry.
namespace game {

// An active copy of the sample, which is hidden.
template <class Cell>
Cell& CopyCell(Node& sample, Node& list, std::string_view name) {
  sample.SetActive(false);
  Node& copy = sample.Clone(&list);
  copy.SetName(name);
  copy.SetScale(1);
  copy.SetActive(true);
  const Ref<Cell> cell = copy.GetComponent<Cell>();
  return cell ? *cell : copy.AddComponent<Cell>();
}

template <class Cell>
void DestroyCells(std::vector<Ref<Cell>>& cells) {
  for (const Ref<Cell>& cell : std::exchange(cells, {})) {
    if (cell) cell->node().Destroy();
  }
}

template <class T>
std::vector<CellData> ToCellData(const std::vector<T>& entries) {
  std::vector<CellData> data;
  data.reserve(entries.size());
  for (const T& entry : entries) data.push_back(CellData(entry));
  return data;
}

}  // namespace game
