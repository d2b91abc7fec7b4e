/*
 * Works only on the values passed in and keeps no state, so each function can be called on its own
 * and in any order.
 */
#include "features/talents/rules.h"

#include <algorithm>

#include "data/lists.h"
#include "tables/rules/shares.h"

namespace game::talents {

int64_t SpeedUpsFor(int64_t left, int64_t each) {
  if (left <= 0 || each <= 0) return 0;
  // Rounds up: 100 left at 60 each is 1, plus 1 for the remaining 40, so 2.
  return left / each + (left % each > 0);
}

Rewards CertainReturns(const Pieces& pieces) {
  Rewards returns;
  for (const auto& piece : pieces) {
    for (const auto& slot : piece.equipData->equipTemplateVO->returns()) {
      if (slot.Npro == kWholeShare) returns.emplace_back(slot.nType, slot.itemId, slot.num);
    }
  }
  return returns.Merged();
}

Shared<List<Shared<EquipResolveData>>> DecomposeOrder(const Pieces& pieces) {
  auto order = MakeShared<List<Shared<EquipResolveData>>>();
  for (const auto& piece : pieces) {
    const int64_t key = piece.equipData->Key();
    // Searching the list itself, without a map, keeps the entries in the order in which their keys
    // first appear.
    auto entry = FirstWhere(*order, [key](const auto& each) { return each->equipKey == key; });
    if (!entry) {
      entry = order->emplace_back(MakeShared<EquipResolveData>());
      entry->equipKey = key;
    }
    ++entry->num;
  }
  return order;
}

}  // namespace game::talents
