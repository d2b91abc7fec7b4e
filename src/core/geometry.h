#pragma once

#include <span>
#include <string_view>

#include "engine/base/math.h"

namespace game::MUtils {

// The height at `x` of the line through the given points, which stand in ascending order of x. It is level
// beyond both ends. Too few points throw GameError.
float Lerp(float x, std::span<const float> xArray, std::span<const float> yArray);

// About the vertical axis, in degrees. A positive turn leads from x to z.
float RotationAngleByAxisY(Vec3 from, Vec3 to);  // from 0 to below 360
Vec3 RotateCounterClockwise(Vec3 origin, float rotationAngle);
Vec2 PointOnCircle(int32_t radius, float angle, Vec2 center);  // the angle clockwise from the top

// From "(1, 2, 3)", also with full-width signs. Too few numbers throw GameError.
Vec3 ReadVector3(std::string_view combStr);
Vec2 ReadVector2(std::string_view combStr);  // zero for an empty text

Color HexToColor(std::string_view hexColor);  // white for what does not begin with "rrggbb"

}  // namespace game::MUtils
