#pragma once

#include "tables/table.h"

namespace game {

// True the first time in a login that this id is reported for this table.
bool IsFirstMiss(const Table& table, int32_t id);

// For cells, which ask again with every fill: a missing row is logged once.
template <class Row>
Ptr<const Row> RowLoggedOnce(int32_t id) {
  const auto row = DataCenter<Row>::GetTemplateVO(id, false);
  return row || !IsFirstMiss(Row::table, id) ? row : DataCenter<Row>::GetTemplateVO(id, true);
}

// Row 1 of a table of constants. Without it, which is logged once, every constant is 0.
template <class Row>
const Row& ConstantsOrZero() {
  static const Row kZero{};
  const auto row = RowLoggedOnce<Row>(1);
  return row ? *row : kZero;
}

}  // namespace game
