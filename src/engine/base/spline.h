#pragma once

#include "engine/base/math.h"

namespace game {

// The point at `u`, from 0 to 1, of the smooth curve from `b` to `c`.
inline Vec3 CatmullRom(Vec3 a, Vec3 b, Vec3 c, Vec3 d, float u) {
  const Vec3 square = a * 2 - b * 5 + c * 4 - d, cube = b * 3 - a - c * 3 + d;
  return (b * 2 + (c - a) * u + square * (u * u) + cube * (u * u * u)) * 0.5f;
}

}  // namespace game
