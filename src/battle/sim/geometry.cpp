#include "battle/sim/geometry.h"

#include "engine/base/random.h"

namespace game::battle {

// Sums the series of the sine, which is exact enough once the angle is folded into -90 to 90 degrees.
float SinDegrees(float degrees) {
  float angle = degrees - 360 * std::floor(degrees / 360 + 0.5f);
  if (angle > 90) angle = 180 - angle;
  if (angle < -90) angle = -180 - angle;
  const double x = angle * (3.141592653589793 / 180), x2 = x * x;
  double series = 1;
  for (int power = 13; power > 1; power -= 2) series = 1 - series * x2 / (power * (power - 1));
  return static_cast<float>(x * series);
}

Vec3 TurnByYaw(Vec3 v, float degrees) {
  const float sin = SinDegrees(degrees), cos = CosDegrees(degrees);
  return {v.x * cos + v.z * sin, v.y, v.z * cos - v.x * sin};
}

Vec3 RandomInSphere(Random& random) {
  while (true) {
    const Vec3 point{random.Float(-1, 1), random.Float(-1, 1), random.Float(-1, 1)};
    if (point.SquaredLength() <= 1) return point;
  }
}

}  // namespace game::battle
