#pragma once

#include <span>
#include <string_view>

#include "engine/base/math.h"

namespace game::MUtils {

// The line through the points, which are in ascending order; level beyond both ends. Without enough points it
// throws GameError.
float Lerp(float x, std::span<const float> xArray, std::span<const float> yArray);

// About the vertical axis, in degrees. A positive turn leads from x to z.
float RotationAngleByAxisY(Vec3 from, Vec3 to);  // from 0 to below 360
Vec3 RotateCounterClockwise(Vec3 origin, float rotationAngle);
Vec2 SplitCircle(int32_t radius, float angle, Vec2 center);  // clockwise from the top, in degrees

// From "(1, 2, 3)", also with full-width signs. Too few numbers throw GameError.
Vec3 GetVector3FromCombStr(std::string_view combStr);
Vec2 GetVector2FromCombStr(std::string_view combStr);  // zero for an empty text

Color HexToColor(std::string_view hexColor);  // white for what does not begin with "rrggbb"

}  // namespace game::MUtils
