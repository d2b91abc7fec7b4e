/*
 * Calculates where the guide's pointer, its dragging finger and its bubble of words belong, from
 * times and rectangles alone and without touching a node. Only GuidePointerMoveAnimation keeps
 * something between frames: Play decides whether it flies or jumps, and Step then moves it on. The
 * rest depends on nothing but its arguments.
 */
#include "features/guide/pointer_motion.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace game::guide {
namespace {

constexpr float kMoveToSpeed = 520, kMoveBackSpeed = 1600, kMinMoveTime = 0.5f;
constexpr float kMoveToDelayTime = 0.35f, kMoveBackDelayTime = 0.35f;
constexpr float kWaitingLift = 25, kWaitingCycle = 1;
constexpr float kTipScreenMargin = 16;

// By EmGuideTipTextPos.
constexpr Vec2 kTipSides[] = {{1, 1}, {1, 0}, {1, -1}, {0, -1}, {-1, -1}, {-1, 0}, {-1, 1}, {0, 1}};

float Eased(float t) { return t * t * (3 - 2 * t); }

float WithinScreen(float centre, float length, float screen) {
  const float margin = length / 2 + kTipScreenMargin;
  // If it does not fit, the lower margin wins: a length of 400 on a screen of 300 is centred at
  // 216.
  return std::max(margin, std::min(centre, screen - margin));
}

}  // namespace

void GuidePointerMoveAnimation::Play(Vec2 target, int32_t flySign) {
  // After Stop the former sign is empty and equals no number, so the next target is jumped to.
  flying_ = std::exchange(sign_, flySign) == flySign;
  speed_ = kSpeed;
  if (!flying_) position_ = target;
}

void GuidePointerMoveAnimation::SpeedTest(Vec2 start) {
  position_ = start;
  speed_ = kSpeed;
  flying_ = true;
}

bool GuidePointerMoveAnimation::Step(Vec2 target, float seconds) {
  speed_ += seconds * kAcceleration;
  const Vec2 way = target - position_;
  // In a first frame of 0.1 seconds the speed grows to 1400 and the step is 140, so a target 100
  // away is reached at once. A distance of 0 also ends the flight, which keeps the division below
  // from dividing by it.
  flying_ = flying_ && way.Length() > seconds * speed_;
  position_ = flying_ ? position_ + way * (seconds * speed_ / way.Length()) : target;
  return !flying_;
}

GuidePointerDragAnimation::Pose GuidePointerDragAnimation::At(float seconds, Vec2 origin, Vec2 target) {
  const Vec2 way = target - origin;
  // A way of 1040 takes 2 seconds there and 0.65 back; one of 104 would take 0.2 and is stretched
  // to 0.5.
  const float there = std::max(way.Length() / kMoveToSpeed, kMinMoveTime),
              back = way.Length() / kMoveBackSpeed;
  const float turn = kMoveToDelayTime + there + kMoveBackDelayTime;
  const float time = std::fmod(seconds, turn + back);
  if (time <= turn) return {origin + way * Eased(std::clamp((time - kMoveToDelayTime) / there, 0.f, 1.f))};
  const float part = (time - turn) / back;  // of the way back, on which the finger fades
  // Fully visible for the first tenth of the way back, and gone after six tenths.
  return {target - way * part, std::clamp(1 - (part - 0.1f) * 2, 0.f, 1.f)};
}

float GuidePointerDragAnimation::ArrowAngle(Vec2 origin, Vec2 target) {
  return std::atan2(target.y - origin.y, target.x - origin.x) * 180 / std::numbers::pi_v<float> - 90;
}

float WaitingFingerLift(float seconds) {
  return kWaitingLift * (1 - std::cos(seconds / kWaitingCycle * 2 * std::numbers::pi_v<float>)) / 2;
}

TipPlace PlaceTip(EmGuideTipTextPos side, const Rect& target, Vec2 bubble, float arrowHeight, Vec2 offset,
                  Vec2 screen) {
  Vec2 out = kTipSides[std::clamp<int>(static_cast<int>(side), 1, std::size(kTipSides)) - 1];
  const auto fits = [&](float direction) {
    const float end = target.Centre().x + direction * (target.width / 2 + bubble.x);
    return end >= 0 && end <= screen.x;
  };
  // Only the width is tested. Directly above or below, out.x is 0 and both tests agree, so nothing
  // is turned.
  if (!fits(out.x) && fits(-out.x)) {
    out.x = -out.x;
    offset.x = -offset.x;
  }
  const auto along = [out](Vec2 size) { return Vec2{out.x * size.x, out.y * size.y}; };
  const Vec2 anchor = target.Centre() + along(target.Size() / 2) + offset;
  const bool at_corner = out.x != 0 && out.y != 0;
  const Vec2 centre = anchor + along(bubble / 2) + out * (at_corner ? 0 : arrowHeight);
  TipPlace place;
  place.bubble = {WithinScreen(centre.x, bubble.x, screen.x), WithinScreen(centre.y, bubble.y, screen.y)};
  if (at_corner) return place;
  // The square is 1 on the arrow's own axis and 0 on the other. The arrow thus follows a shifted
  // bubble towards or away from the target, but not sideways, where it would miss the target.
  place.arrow =
      anchor + Vec2{out.x * out.x * (place.bubble.x - centre.x), out.y * out.y * (place.bubble.y - centre.y)};
  place.arrowAngle = GuidePointerDragAnimation::ArrowAngle({}, out);
  return place;
}

}  // namespace game::guide
