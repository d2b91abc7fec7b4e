#pragma once

#include <cstdint>

namespace game::MUtils {

// Stores the current day on this device. True if it is a later one than the stored day: once for each
// universal day in which the role plays. False until the role has loaded.
bool EnterNewDay(int64_t servTimeSpan);
// The same for days that begin at that hour of the server's zone.
bool EnterNewDay(int64_t servTimeSpan, int32_t hourBased);

// Puts the zone of the server's last time answer in use.
void UseServerZone();

}  // namespace game::MUtils
