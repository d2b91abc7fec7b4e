#pragma once

#include <cstdint>

#include "engine/base/math.h"

namespace game::happy_go {

// Where a cell lies from the middle of a board whose cells stand around its edge, this far apart. They are
// counted clockwise from the upper left corner, from 0.
inline Vec3 RingPosition(int32_t place, int32_t columns, int32_t rows, float pitch) {
  const int32_t right = columns - 1, bottom = rows - 1;
  int32_t column = place, row = 0;
  if (place > 2 * right + bottom) {
    column = 0, row = 2 * (right + bottom) - place;
  } else if (place > right + bottom) {
    column = 2 * right + bottom - place, row = bottom;
  } else if (place > right) {
    column = right, row = place - right;
  }
  return {(static_cast<float>(column) - static_cast<float>(right) / 2) * pitch,
          (static_cast<float>(bottom) / 2 - static_cast<float>(row)) * pitch, 0};
}

}  // namespace game::happy_go
