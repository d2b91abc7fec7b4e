#pragma once

#include <cstdint>

namespace game {

enum class EItemType : int32_t;

// Whether the event is over, or still to come, that this thing is for. It is on sale only while that runs.
bool RestsWithItsEvent(EItemType kind, int32_t id);

}  // namespace game
