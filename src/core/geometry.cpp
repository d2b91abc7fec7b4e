/*
 * Interpolates along curves, measures and makes turns about the vertical axis, and reads vectors
 * and colours from text. Angles come and go in degrees and are converted only around the
 * trigonometric calls. The vector readers share Coordinate, which parses the whole text anew for
 * each number.
 */
#include "core/geometry.h"

#include "core/split.h"
#include "core/strings/editing.h"
#include "engine/base/error.h"
#include "engine/text.h"

namespace game::MUtils {
namespace {

float Coordinate(std::string_view combStr, size_t index) {
  std::string text = StringUtility::replaceAll(combStr, "，", ",");
  for (const char* sign : {" ", "(", ")", "（", "）"}) text = StringUtility::removeAll(text, sign);
  // Empty pieces are kept so that each number stays in its place: in "1,,3" the 3 remains the
  // third piece.
  const auto parts = Split(text, ',', EmptyPieces::Kept);
  const auto number = index < parts.size() ? ParseNumber<float>(parts[index]) : std::nullopt;
  if (!number) throw GameError(Join("\"", combStr, "\" is no vector"));
  return *number;
}

}  // namespace

float Lerp(float x, std::span<const float> xArray, std::span<const float> yArray) {
  if (xArray.empty() || yArray.size() < xArray.size()) throw GameError("a curve lacks points");
  if (x <= xArray.front()) return yArray.front();
  if (x >= xArray.back()) return yArray.back();
  for (size_t i = 0; i + 1 < xArray.size(); ++i) {
    // Both ends belong to a segment, so at an inner x that two points share, the first point's
    // height wins. For x = 2.5 between (0, 0) and (10, 100) the weight is 0.25 and the height 25.
    if (!(xArray[i] <= x && x <= xArray[i + 1])) continue;
    const float width = xArray[i + 1] - xArray[i];
    return game::Lerp(yArray[i], yArray[i + 1], width > 0 ? (x - xArray[i]) / width : 0);
  }
  return yArray.front();
}

float RotationAngleByAxisY(Vec3 from, Vec3 to) {
  const float lengths = from.Length() * to.Length();
  // A vector without length has no direction, and dividing by it would give no usable angle.
  if (lengths < 1e-15f) return 0;
  // Rounding can push the quotient slightly past 1, for which acos returns NaN.
  const float angle = std::acos(std::clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) / kDegrees;
  // acos knows only 0 to 180, so the sign of the turn from x to z picks the side: from (1, 0, 0)
  // to (0, 0, -1) is 270, not 90. fmod turns a resulting 360 into 0.
  return from.x * to.z - from.z * to.x < 0 ? std::fmod(360 - angle, 360.0f) : angle;
}

Vec3 RotateCounterClockwise(Vec3 origin, float rotationAngle) {
  const float cos = std::cos(rotationAngle * kDegrees), sin = std::sin(rotationAngle * kDegrees);
  return {origin.x * cos - origin.z * sin, origin.y, origin.z * cos + origin.x * sin};
}

Vec2 PointOnCircle(int32_t radius, float angle, Vec2 center) {
  return center + Vec2{std::sin(angle * kDegrees), std::cos(angle * kDegrees)} * static_cast<float>(radius);
}

Vec3 ReadVector3(std::string_view combStr) {
  return {Coordinate(combStr, 0), Coordinate(combStr, 1), Coordinate(combStr, 2)};
}

Vec2 ReadVector2(std::string_view combStr) {
  return combStr.empty() ? Vec2() : Vec2{Coordinate(combStr, 0), Coordinate(combStr, 1)};
}

Color HexToColor(std::string_view hexColor) {
  constexpr size_t kDigits = 6;
  if (hexColor.size() < kDigits) return {};
  uint32_t rgb = 0;
  const char* end = hexColor.data() + kDigits;
  // All six characters must be digits: "12xy56" stops the parser early and gives the default
  // colour. Anything after the sixth is ignored.
  return std::from_chars(hexColor.data(), end, rgb, 16).ptr == end ? Color::Hex(rgb) : Color();
}

}  // namespace game::MUtils
