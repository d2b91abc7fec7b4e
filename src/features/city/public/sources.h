#pragma once

#include <cstdint>

namespace game {
enum class EItemType : int32_t;
}

namespace game::city {

// Whether the player can get this thing anywhere now, of what `MUtils::ShowItemSources` would list.
bool HasOpenSource(EItemType kind, int32_t item);

}  // namespace game::city
