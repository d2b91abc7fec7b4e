#pragma once

#include "tables/table.h"

namespace game {

// The first row in file order whose two columns enclose the value, bounds included; null if none does.
//
//   FindBand<&worldBossRewardTemplateVO::topLimit, &worldBossRewardTemplateVO::lowerLimit>(rank)
template <auto kMin, auto kMax, class Value, class Test>
auto FindBand(Value value, Test also) {
  return [&]<class Row, class Cell>(Cell Row::*) -> Ptr<const Row> {
    for (const Row& row : DataCenter<Row>::All()) {
      if (row.*kMin <= value && value <= row.*kMax && also(row)) return &row;
    }
    return nullptr;
  }(kMin);
}

template <auto kMin, auto kMax, class Value>
auto FindBand(Value value) {
  return FindBand<kMin, kMax>(value, [](const auto&) { return true; });
}

}  // namespace game
