#pragma once

#include <algorithm>

#include "engine/pointer.h"

namespace game {

// The first step of a drag without what the finger wandered before, so that content does not jump.
inline Vec2 BeyondSlack(Vec2 way, int32_t touch) {
  return way * (1 - std::min(1.0f, DragSlack(touch) / std::max(way.Length(), 1.0f)));
}

}  // namespace game
