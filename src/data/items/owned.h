#pragma once

#include <cstdint>

#include "enums/items.h"

namespace game {

// How many of a thing the player has, whatever its kind. A currency ignores the id; an unknown kind gives 0.
int64_t OwnedCount(EItemType kind, int32_t id = 0);
inline int64_t OwnedCount(int32_t kind, int32_t id) { return OwnedCount(EItemType{kind}, id); }

}  // namespace game
