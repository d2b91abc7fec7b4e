#pragma once

#include <cstdint>

#include "core/deadline.h"
#include "framework/dots/red_points.h"

namespace game {

// Publishes the dots that the server's entries stand for, told apart by their `param1`.
void FanOutDots(const RedPointList& entries);
// Something will be ready then, for which the server lights this dot: asks for it at that moment.
void AskForDotAt(EmRedPointType dot, Deadline due);
// Lit the first time that it is given this activity. 0 is no running activity.
void SetFirstOpenDot(EmRedPointType dot, int32_t activityId);

}  // namespace game
