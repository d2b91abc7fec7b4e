#pragma once

#include "engine/base/math.h"

namespace game::campaign {

// Where the open map has the furthest stage with stars left to win; zero without one.
Vec3 GetIdleMark();

}  // namespace game::campaign
