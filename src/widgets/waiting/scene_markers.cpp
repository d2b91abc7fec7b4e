/*
 * Keeps interface nodes at the screen places of things in the world. Both components project a
 * world position through the main camera in OnLateUpdate, and PlaceOnScreen turns the result into
 * a position for the camera of the marker's own layer. UIFollowMainCam stays at an offset from its
 * node and can hide after a time. UIPointToMainCam holds its marker within the screen's margins
 * and can turn an arrow towards a second node.
 */
#include "widgets/waiting/scene_markers.h"

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<UIFollowMainCam> kFollowMainCamClass;
const ComponentClass<UIPointToMainCam> kPointToMainCamClass;

void PlaceOnScreen(Node& node, Vec2 screen) {
  const Ref<Camera> camera = Camera::ByLayer(node.Layer());
  if (!camera) return;
  const Vec2 at = camera->ScreenToWorld(Vec3(screen, 1)).Xy();
  // Depth comes from the parent, so the marker stays in its parent's plane.
  node.SetWorldPosition(Vec3(at, node.Parent() ? node.Parent()->WorldPosition().z : 0));
}

Vec2 ScreenPlaceOf(const Node& node) {
  const Ref<Camera> camera = Camera::ByLayer(node.Layer());
  return camera ? camera->WorldToScreen(node.WorldPosition()).Xy() : Vec2();
}

}  // namespace

void UIFollowMainCam::SetFollow(Ref<Node> trans, float offX, float offZ) {
  // Each call resets the angle, even one with null. Null ends the following but leaves the marker
  // where it stands.
  offetAngle = 0.0f;
  followed_ = trans;
  if (!trans) return;
  offset_x_ = offX;
  offset_z_ = offZ;
  FollowMainCam();
}

// Folds an angle into the range from 0 to 90: 30 stays 30, 120 gives 60, 200 gives 20 and 300
// gives 60. The caller removes the sign first.
float UIFollowMainCam::HandleOffsetAngle(float angle) {
  if (angle > 360) angle = std::fmod(angle, 360.0f);
  if (angle > 180) angle = std::fmod(angle, 180.0f);
  return angle > 90 ? 90 - std::fmod(angle, 90.0f) : angle;
}

void UIFollowMainCam::OnLateUpdate() {
  if (dontFollowHero) return;
  // A time of zero or less means no limit. The countdown rests while dontFollowHero is set,
  // because of the return above.
  if (show_time_ > 0 && (show_time_ -= world().Clock().delta) <= 0) return node().SetActive(false);
  FollowMainCam();
}

void UIFollowMainCam::FollowMainCam() {
  const Ref<Camera> camera = Camera::Main();
  if (dontFollowHero || !followed_ || !camera) return;
  const auto seen = [&](Vec3 offset) {
    return camera->WorldToScreen(followed_->WorldPosition() + offset).Xy();
  };
  if (!checkOverUI) return PlaceOnScreen(node(), seen({offset_x_, offsetY, offset_z_}));
  constexpr float kMoreSideways = 0.3f;  // a marker beside its node keeps further away than one above it
  // Here the z offset adds to the height instead of the depth: it counts 1.15 times at 45 degrees
  // and 1.3 times at 90.
  const float lift = offset_z_ * (1 + kMoreSideways * HandleOffsetAngle(std::abs(offetAngle)) / 90);
  const Vec2 anchor = seen({}), way = seen({offset_x_, offsetY + lift, 0}) - anchor;
  // The offset is turned on the screen around the node's place there, not in the world, so the
  // camera's tilt doesn't distort the angle.
  PlaceOnScreen(node(), anchor + (Quat::Euler({0, 0, offetAngle}) * Vec3(way)).Xy());
}

void UIPointToMainCam::SetPoint(Ref<Node> transP, float minDist, float margin, Ref<Node> transR,
                                Ref<Node> transRTarget) {
  marked_ = transP;
  arrow_ = transR;
  arrow_target_ = transRTarget;
  min_distance_ = minDist;
  margin_ = margin;
  // Places the marker at once rather than at the next late update.
  OnLateUpdate();
}

// The way back: from the marker's place on the screen through the main camera into the world.
Vec3 UIPointToMainCam::GetWorldPos() const {
  const Ref<Camera> camera = Camera::Main();
  return camera ? camera->ScreenToWorld(Vec3(ScreenPlaceOf(node()))) : Vec3();
}

void UIPointToMainCam::OnLateUpdate() {
  const Ref<Camera> camera = Camera::Main();
  if (!marked_ || !camera) return;
  const Vec2 size = MainScreen().Size();
  const auto inside = [&](Vec2 point) {
    // Clamping needs a lower bound no greater than the upper one, so the margin may be at most
    // half of the screen's shorter side.
    return Vec2{std::clamp(point.x, margin_, size.x - margin_),
                std::clamp(point.y, margin_, size.y - margin_)};
  };
  Vec2 at = camera->WorldToScreen(marked_->WorldPosition()).Xy();
  // Exact comparison works, as clamping returns a point within the margins unchanged.
  const bool in_view = inside(at) == at;
  // First moves towards the centre, then clamps: on a 1000 by 600 screen with margin 50 and
  // distance 100, (1200, 300) goes to (1100, 300) and ends at (950, 300).
  if (!in_view) at = inside(at + Vec3(size / 2 - at).Unit().Xy() * min_distance_);
  node().SetScale(in_view ? 1 : 0.8f);
  PlaceOnScreen(node(), at);
  if (!arrow_ || !arrow_target_) return;
  const Vec2 way = camera->WorldToScreen(arrow_target_->WorldPosition()).Xy() - at;
  // Both parts are negated, so a target straight to the left gives angle 0 and one straight below
  // gives 90. The way starts at the marker's final place, after clamping.
  arrow_->SetAngles({0, 0, std::atan2(-way.y, -way.x) / kDegrees});
}

}  // namespace game
