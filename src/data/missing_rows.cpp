/*
 * Remembers for each login which pairs of table and ID were reported, telling tables apart by
 * address.
 */
#include "data/missing_rows.h"

#include <set>

#include "core/lifetime.h"

namespace game {

bool IsFirstMiss(const Table& table, int32_t id) {
  static PerLogin<std::set<std::pair<const Table*, int32_t>>> reported;
  return reported->insert({&table, id}).second;
}

}  // namespace game
