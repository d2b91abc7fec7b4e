#pragma once

#include <cstdint>

#include "tables/groups.h"

namespace game {

enum class EItemType : int32_t;

// So many of one thing. Wider than a table's Reward, since prices are multiplied and rewards summed.
struct Amount {
  Amount() = default;
  Amount(EItemType kind, int32_t id, int64_t count) : kind(kind), id(id), count(count) {}
  Amount(int32_t kind, int32_t id, int64_t count) : Amount(EItemType{kind}, id, count) {}
  Amount(const Reward& columns) : Amount(columns.kind, columns.id, columns.count) {}
  bool operator==(const Amount&) const = default;

  EItemType kind = {};
  int32_t id = 0;  // within the kind; 0 for a currency
  int64_t count = 0;
};

}  // namespace game
