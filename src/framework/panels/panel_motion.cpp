/*
 * Plays a panel's entrance or exit by posing its body anew on late updates, from the seconds
 * counted since Begin. Come and Go call Stop first; Begin then stores the body's transform at
 * rest, and Apply offsets that stored rest, not the last pose, so nothing adds up from frame to
 * frame. Stop puts the rest back, after an interruption as well as at the natural end, which
 * reaches it through OnDisable.
 */
#include "framework/panels/panel_motion.h"

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "engine/ui/widget.h"
#include "framework/anim/capped_time.h"

namespace game {
namespace {

// Seconds.
constexpr float kFold = 0.22f;
constexpr float kSway = 0.7f;
constexpr float kLeave = 0.14f;

}  // namespace

float MotionLength(PanelMotion motion, bool leaving) {
  return leaving ? kLeave : motion == PanelMotion::Hangs ? kSway : kFold;
}

MotionPose MotionAt(PanelMotion motion, bool leaving, float seconds) {
  // Clamped, so a late frame gives the final pose. When leaving, t = 0.5 comes at 0.07 s: alpha
  // 0.75, a standing height of 0.85 or a hanging lift of 6.
  const float t = std::clamp(seconds / MotionLength(motion, leaving), 0.0f, 1.0f);
  const float rest = 1 - t;
  MotionPose pose;
  if (leaving) {
    pose.alpha = 1 - t * t;
    if (motion == PanelMotion::Stands) pose.height = 1 - 0.6f * t * t;
    if (motion == PanelMotion::Hangs) pose.up = 24 * t * t;
    return pose;
  }
  pose.alpha = std::min(seconds / 0.08f, 1.0f);
  // Overshoots by a twentieth.
  if (motion == PanelMotion::Stands) pose.height = 1 - rest * rest * (1 - 2.4f * t);
  if (motion == PanelMotion::Hangs) {
    // The drop takes the first kFold seconds, while the two full swings die out over the whole of
    // kSway.
    const float fall = std::clamp(1 - seconds / kFold, 0.0f, 1.0f);
    pose.up = 24 * fall * fall;
    pose.angle = 2 * rest * std::sin(t * 4 * kPi);
  }
  return pose;
}

static const ComponentClass<PanelMover> kPanelMotionClass;

void PanelMover::Come(PanelMotion motion, Ref<Node> body, bool fade) {
  Stop();
  // Set after Stop, which reads the old value to decide whether to hide the panel.
  leaving_ = false;
  fades_ = fade;
  if (motion != PanelMotion::None) Begin(motion, body);
}

void PanelMover::Go(PanelMotion motion, Ref<Node> body) {
  Stop();
  if (motion == PanelMotion::None || !node().IsActive()) {
    node().SetUiHidden(true);
    node().SetActive(false);
    return;
  }
  leaving_ = fades_ = true;
  node().GetComponent<UIPanel>()->takesTouches = false;
  Begin(motion, body);
}

void PanelMover::Begin(PanelMotion motion, Ref<Node> body) {
  motion_ = motion;
  body_ = body;
  if (body) {
    position_ = body->Position();
    scale_ = body->Scale();
    rotation_ = body->Rotation();
    // Not what lies in it: a long list reaches far below its window.
    const auto sheet = body->GetComponent<UIWidget>();
    box_ = sheet ? sheet->Box() : BoundsOf(*body, *body).value_or(Rect());
    // Emptied first, so that the swap parks the widget's edges here and leaves it with blank ones;
    // the swap in Stop reverses this.
    edges_ = {};
    SwapEdges();
  }
  seconds_ = 0;
  moving_ = true;
  SetEnabled(true);
  Apply();
}

void PanelMover::Stop() {
  // Clearing the flag here makes a second Stop harmless, which also keeps a stale rest from
  // overwriting a body that has since moved.
  if (!std::exchange(moving_, false)) return;
  if (body_) {
    body_->SetPosition(position_);
    body_->SetScale(scale_);
    body_->SetRotation(rotation_);
    SwapEdges();
  }
  if (const auto panel = node().GetComponent<UIPanel>()) {
    panel->SetAlpha(1);
    panel->takesTouches = true;
  }
  if (leaving_) node().SetUiHidden(true);
}

void PanelMover::SwapEdges() {
  const auto widget = body_->GetComponent<UIWidget>();
  if (!widget) return;
  std::swap<Edge>(widget->left, edges_[0]);
  std::swap<Edge>(widget->right, edges_[1]);
  std::swap<Edge>(widget->bottom, edges_[2]);
  std::swap<Edge>(widget->top, edges_[3]);
}

void PanelMover::OnLateUpdate() {
  seconds_ += CappedRealDelta();
  if (moving_ && seconds_ < MotionLength(motion_, leaving_)) {
    Apply();
  } else {
    // Read before SetEnabled, because OnDisable calls Stop, which clears moving_.
    const bool has_left = moving_ && leaving_;
    SetEnabled(false);
    if (has_left) node().SetActive(false);
  }
}

void PanelMover::Apply() {
  const MotionPose pose = MotionAt(motion_, leaving_, seconds_);
  if (body_) {
    const Vec3 foot(0, box_.y * scale_.y), head(0, box_.Top() * scale_.y);
    const Quat turn = Quat::Euler({0, 0, pose.angle});
    body_->SetScale({scale_.x, scale_.y * pose.height, scale_.z});
    body_->SetRotation(turn * rotation_);
    // Scaling and turning work about the body's origin, so the shifts hold the foot and the head
    // in place. With a foot at -100 and height 0.5 the foot would rise to -50; adding -100 * 0.5
    // brings it back.
    body_->SetPosition(position_ + foot * (1 - pose.height) + (head - turn * head) + Vec3(0, pose.up));
  }
  if (fades_) node().GetComponent<UIPanel>()->SetAlpha(pose.alpha);
}

}  // namespace game
