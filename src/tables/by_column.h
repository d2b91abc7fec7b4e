#pragma once

#include <algorithm>
#include <array>
#include <span>
#include <vector>

#include "tables/table.h"

namespace game {

// Counts the times that any table took new rows, for whatever is computed from them.
uint32_t TableLoads();

namespace detail {
template <class Row, class Cell>
Row RowOfColumn(Cell Row::*);
}  // namespace detail

// The rows whose integer columns hold these values, in file order. The index is built at the first use:
//
//   AllBy<&SkillUpTemplateVO::skillId, &SkillUpTemplateVO::level>(skill, level)
template <auto kColumn, auto... kMore, class Row = decltype(detail::RowOfColumn(kColumn))>
std::span<const Row* const> AllBy(int64_t value, std::conditional_t<true, int64_t, decltype(kMore)>... more) {
  using Key = std::array<int64_t, 1 + sizeof...(kMore)>;
  static std::vector<const Row*> index;
  static uint32_t indexed_at = 0;
  const auto key_of = [](const Row* row) { return Key{row->*kColumn, row->*kMore...}; };
  if (indexed_at != TableLoads()) {
    indexed_at = TableLoads();
    index.clear();
    for (const Row& row : DataCenter<Row>::All()) index.push_back(&row);
    std::sort(index.begin(), index.end(),
              [&](const Row* a, const Row* b) { return std::pair(key_of(a), a) < std::pair(key_of(b), b); });
  }
  const Key key{value, more...};
  const auto first =
      std::partition_point(index.begin(), index.end(), [&](const Row* row) { return key_of(row) < key; });
  return {first,
          std::partition_point(first, index.end(), [&](const Row* row) { return key_of(row) == key; })};
}

// The first of those rows, or null.
template <auto kColumn, auto... kMore, class Row = decltype(detail::RowOfColumn(kColumn))>
Ptr<const Row> FirstBy(int64_t value, std::conditional_t<true, int64_t, decltype(kMore)>... more) {
  const auto rows = AllBy<kColumn, kMore...>(value, more...);
  return rows.empty() ? nullptr : rows.front();
}

}  // namespace game
