/*
 * Finds how many of a thing the player has by asking the first registered Holding of its kind.
 */
#include "data/items/owned.h"

#include "data/items/holding.h"

namespace game {

int64_t OwnedCount(EItemType kind, int32_t id) {
  for (const Holding& holding : Registered<Holding>::All()) {
    if (holding.kind == kind) return holding.count(id);
  }
  return 0;
}

std::optional<int64_t> OwnedAs(OwnedView view, EItemType kind, int32_t id) {
  for (const Holding& holding : Registered<Holding>::All()) {
    // The views are bits, so Any accepts a holding with at least one of the four set.
    if (holding.kind == kind && (holding.views & static_cast<int>(view))) return holding.count(id);
  }
  return std::nullopt;
}

}  // namespace game
