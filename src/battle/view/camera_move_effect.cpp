/*
 * Swings the main camera to and fro by adding an offset to its node and taking it off again. The
 * ShakeCamera overloads for table rows build a CameraShake, from which the first overload sets up
 * the swing; OnLateUpdate then turns it round frame by frame until the time runs out. The shake's
 * share of the position is kept in applied_ and that of SetOffset in offset_, so each can be
 * undone alone.
 */
#include "battle/view/camera_move_effect.h"

#include "engine/draw/camera.h"
#include "engine/scene/world.h"
#include "tables/rows/pvp.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

const ComponentClass<CameraMoveEffect> kCameraMoveEffectClass;

// By ShakeType.
constexpr Vec2 kFirstSwings[] = {{0, 0}, {0, 1}, {0, -1}, {-1, 0}, {1, 0}, {0.70710678f, 0.70710678f}};

}  // namespace

CameraMoveEffect& CameraMoveEffect::Instance() {
  Node& camera = Camera::Main()->node();
  const auto effect = camera.GetComponent<CameraMoveEffect>();
  return effect ? *effect : camera.AddComponent<CameraMoveEffect>();
}

void CameraMoveEffect::ShakeCamera(const CameraShake& shake) {
  const auto type = static_cast<int32_t>(shake.type);  // as a table has it
  // A value outside the table of swings becomes RightLeft, so the index below stays in range.
  type_ = type >= 0 && type < std::ssize(kFirstSwings) ? shake.type : ShakeType::RightLeft;
  if (type_ == ShakeType::None) return Reset();
  const float reach = StaticDataCenter::GetPercent(shake.range) * 2 * node().GetComponent<Camera>()->size;
  swing_ = kFirstSwings[static_cast<size_t>(type_)] * reach;
  left_ = StaticDataCenter::GetTime(shake.duration);
  growth_ = shake.growth * 0.01f;
  first_ = true;
}

void CameraMoveEffect::ShakeCamera(const SkillControlTemplateVO& control) {
  const int64_t frame = world().Clock().frame;
  // An empty row returns before the exchange and so does not use up the frame's one shake.
  if (control.type == 0 || std::exchange(last_skill_frame_, frame) == frame) return;
  ShakeCamera(
      {ShakeType{control.type}, control.range, control.duration, static_cast<float>(control.damping)});
}

void CameraMoveEffect::ShakeCamera(const PvpShowTemplateVO& show) {
  if (show.shockType == 0) return;
  ShakeCamera({ShakeType{show.shockType}, show.shockRange, show.shockDuration,
               static_cast<float>(show.shockDamping)});
}

void CameraMoveEffect::SetOffset(Vec3 offset) {
  offset_ += offset;
  node().SetPosition(node().Position() + offset);
}

void CameraMoveEffect::ResetOffset() {
  Reset();
  SetOffset(-offset_);
}

void CameraMoveEffect::Reset() {
  left_ = 0;
  MoveBy({});
}

void CameraMoveEffect::OnLateUpdate() {
  const float seconds = world().Clock().delta;
  // While the clock stands still the swing is taken off, but left_ is kept and the shake goes on
  // afterwards.
  if (left_ <= 0 || seconds == 0) return MoveBy({});
  if (!std::exchange(first_, false)) Advance(seconds);
  MoveBy(swing_);
}

void CameraMoveEffect::Advance(float seconds) {
  left_ -= seconds;
  const float back = -std::max(1 + growth_ * seconds, 0.0f);
  if (type_ != ShakeType::Round) {
    swing_ *= back;
  } else {  // from one corner to the next
    // One coordinate flips at a time: from (+, +) to (-, +), (-, -), (+, -) and back.
    float& turned = swing_.x * swing_.y > 0 ? swing_.x : swing_.y;
    turned *= back;
  }
}

// Only the difference is applied, so that a drag during the shake is kept.
void CameraMoveEffect::MoveBy(Vec2 offset) {
  if (offset == applied_) return;
  node().SetPosition(node().Position() + Vec3(offset - applied_));
  applied_ = offset;
}

}  // namespace game
