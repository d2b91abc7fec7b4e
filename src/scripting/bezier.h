#pragma once

#include <vector>

#include "engine/base/error.h"
#include "engine/base/math.h"

namespace game::scripting {

inline Vec3 QuadraticBezierPoint(float t, Vec3 p0, Vec3 p1, Vec3 p2) {
  const float u = 1 - t;
  return p0 * (u * u) + p1 * (2 * u * t) + p2 * (t * t);
}

// Points along a curve, for things that fly over the screen.
inline std::vector<Vec3> GetBeizerList(Vec3 start, Vec3 control, Vec3 end, int segments) {
  if (segments > 100'000)
    throw GameError("too many segments");  // the scripts' memory limit ends at native code
  std::vector<Vec3> points = {start};
  for (int i = 1; i <= segments; ++i)
    points.push_back(
        QuadraticBezierPoint(static_cast<float>(i) / static_cast<float>(segments), start, control, end));
  return points;
}

}  // namespace game::scripting
