/*
 * Keeps the server zone's offset in minutes, 0 until set.
 */
#include "shell/server_clock.h"

namespace game {

static int32_t server_zone_minutes = 0;

int32_t ServerZoneMinutes() { return server_zone_minutes; }
void SetServerZoneMinutes(int32_t minutes) { server_zone_minutes = minutes; }

}  // namespace game
