#pragma once

#include "engine/base/math.h"

namespace game {
class Random;
}

// The ground is the plane of x and z, y is the height. Everything here gives the same bits on every
// processor, which the C library's sin and cos do not.
namespace game::battle {

float SinDegrees(float degrees);
inline float CosDegrees(float degrees) { return SinDegrees(degrees + 90); }

inline Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
inline float SquaredDistance(Vec3 a, Vec3 b) { return (a - b).SquaredLength(); }
inline float SquaredGroundDistance(Vec3 a, Vec3 b) { return Flat(a - b).SquaredLength(); }

// Yaw turns z towards x.
Vec3 TurnByYaw(Vec3 v, float degrees);
inline Vec3 DirectionOfYaw(float degrees) { return TurnByYaw({0, 0, 1}, degrees); }

Vec3 RandomInSphere(Random& random);

}  // namespace game::battle
