#pragma once

#include "core/deadline.h"

namespace game {

// How far the server's clock face is ahead of universal time.
int32_t ServerZoneMinutes();
void SetServerZoneMinutes(int32_t minutes);

}  // namespace game
