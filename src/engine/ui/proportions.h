#pragma once

#include <algorithm>

#include "engine/base/math.h"

namespace game {

// How large a picture is of which one length is given: the other one, 0, follows from its proportions.
inline Vec2 InProportion(Vec2 picture, Vec2 given) {
  if ((given.x > 0) == (given.y > 0) || picture.x <= 0 || picture.y <= 0) return picture;
  return picture * (given.x > 0 ? given.x / picture.x : given.y / picture.y);
}

// A picture as large as it fits into a box.
inline Vec2 FittedInto(Vec2 box, Vec2 picture) {
  return picture * std::min(box.x / picture.x, box.y / picture.y);
}

}  // namespace game
