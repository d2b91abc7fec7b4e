#pragma once

#include <algorithm>

#include "engine/pointer.h"

namespace game {

// What of a drag's first step moves the content. The way that the finger wandered before it counted as a drag
// is left out, so that nothing jumps.
inline Vec2 BeyondSlack(Vec2 way, int32_t touch) {
  return way * (1 - std::min(1.0f, DragSlack(touch) / std::max(way.Length(), 1.0f)));
}

}  // namespace game
