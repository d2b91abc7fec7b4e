#pragma once

#include <cstdint>
#include <optional>

namespace game {

enum class EItemType : int32_t;

// How many of a thing the player has, whatever its kind. A currency ignores the id; an unknown kind gives 0.
int64_t OwnedCount(EItemType kind, int32_t id = 0);
inline int64_t OwnedCount(int32_t kind, int32_t id) { return OwnedCount(EItemType{kind}, id); }

// The role's balance, a shop's costs, a shop's goods and an item cell each count only some kinds.
enum class OwnedView { Money = 1, Cost = 2, Goods = 4, Cell = 8, Any = 15 };
std::optional<int64_t> OwnedAs(OwnedView view, EItemType kind, int32_t id);

}  // namespace game
