/*
 * Projects scene points by dividing a focal length by their depth, and solves the same equation
 * backwards for points on the ground. Depth counts from `field_.y + kLookedAt`, which lands at
 * stage y 0.
 */
#include "battle/view/table_view.h"

namespace game::battle {
namespace {

// A camera that looks down by 45 degrees, so that the standard field fills the design screen.
constexpr float kFocalLength = 1067, kEyeDistance = 1295, kLookedAt = 349;
constexpr float kPitchSin = 0.710f, kPitchCos = 0.704f;
constexpr float kNearestDepth = 100;
constexpr Vec2 kStandardField = {1400, 900}, kDesignScreen = {1280, 720};

}  // namespace

float TableView::ScaleAt(float z) const {
  // The floor keeps the scale positive near and behind the eye, at most 10.67.
  return kFocalLength / std::max(kEyeDistance + (z - field_.y - kLookedAt) * kPitchCos, kNearestDepth);
}

Vec2 TableView::ToStage(Vec3 point) const {
  const float ahead = point.z - field_.y - kLookedAt;
  return Vec2{point.x - field_.Centre().x, ahead * kPitchSin + point.y} * ScaleAt(point.z);
}

std::optional<Vec3> TableView::ToGround(Vec2 stage) const {
  const float below_horizon = kFocalLength * kPitchSin - stage.y * kPitchCos;
  if (below_horizon <= 0) return std::nullopt;
  // This is `ToStage` at height 0, solved for z.
  const float z = field_.y + kLookedAt + stage.y * kEyeDistance / below_horizon;
  return Vec3(field_.Centre().x + stage.x / ScaleAt(z), 0, z);
}

Rect TableView::Background() const {
  // How much higher the far edge appears than that of a field 900 deep, for which it is 0.
  const float extra = ToStage({0, 0, field_.Top()}).y - ToStage({0, 0, field_.y + kStandardField.y}).y;
  return Rect::Around({0, extra / 2},
                      {kDesignScreen.x * field_.width / kStandardField.x, kDesignScreen.y + extra});
}

}  // namespace game::battle
