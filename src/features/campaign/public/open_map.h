#pragma once

#include "engine/base/math.h"

namespace game::campaign {

// The map is open, but its details, which come to lie above what has opened since, are not.
bool IsMapArriving();
// Where on the screen the open map has the furthest stage with stars left to win; zero without one.
Vec3 PlaceOfStageToWin();

}  // namespace game::campaign
