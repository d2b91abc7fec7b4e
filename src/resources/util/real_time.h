#pragma once

#include "engine/scene/world.h"

namespace game {

// Seconds since the start, whatever the time scale.
inline double RealTime() { return World::Current().Clock().real_time; }

}  // namespace game
