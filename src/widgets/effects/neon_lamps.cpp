/*
 * Animates a ring of lamps by giving each a goal and letting Fade move its light there over
 * several frames. OnUpdate adds up the time, fades, and then acts by status: one lit place steps
 * round the ring, or all lamps go from lit to dark to lit and report the end. lamps_ and lights_
 * share their indices. Begin and ChangeSpeed both restart time_, so it counts from the latest of
 * these calls.
 */
#include "widgets/effects/neon_lamps.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "framework/anim/capped_time.h"

namespace game {
namespace {

const ComponentClass<NeonLampAnimation> kLampsClass;

// Clockwise from the upper left corner, or from the top.
Vec3 PlaceAt(float part, Vec2 size, bool round) {
  const float w = size.x, h = size.y;
  if (round) {
    const float angle = 2 * std::numbers::pi_v<float> * part;
    return {w / 2 * std::sin(angle), h / 2 * std::cos(angle)};
  }
  // The distance along the edge from the upper left corner. With w = 200 and h = 100, part 0.5
  // gives 300, which falls to the third case and yields {100, -50}, the lower right corner.
  const float way = part * 2 * (w + h);
  if (way < w) return {way - w / 2, h / 2};
  if (way < w + h) return {w / 2, h / 2 - (way - w)};
  if (way < 2 * w + h) return {w / 2 - (way - w - h), -h / 2};
  return {-w / 2, way - 2 * w - h - h / 2};
}

}  // namespace

void NeonLampAnimation::Make() {
  // The ring is built once; later changes of count, shape or border size do not reach it.
  if (!lamps_.empty()) return;
  const UIWidget& border = *node().GetComponent<UIWidget>();
  // At least one lamp, because PlayLightPointMove uses lamps_[0] and MoveOn takes a remainder by
  // their number.
  lamps_.resize(static_cast<size_t>(std::max<int>(count, 1)));
  for (size_t i = 0; i < lamps_.size(); ++i) {
    Node& lamp = nodes_.At(i, sample_).node();
    lamp.SetActive(true);
    lamp.SetPosition(PlaceAt(static_cast<float>(i) / static_cast<float>(lamps_.size()),
                             {border.Width(), border.Height()}, isRound));
    lights_.push_back(lamp.FindInTree("light")->GetComponent<UIWidget>());
  }
}

void NeonLampAnimation::Begin(Status status) {
  Make();
  status_ = status;
  time_ = 0;
}

void NeonLampAnimation::SetAll(float goal, bool at_once) {
  for (size_t i = 0; i < lamps_.size(); ++i) {
    lamps_[i].goal = goal;
    if (!at_once) continue;
    lamps_[i].light = goal;
    lights_[i]->SetAlpha(goal);
  }
}

void NeonLampAnimation::PlayLightPointMove() {
  Begin(Status::MoveLightPoint);
  SetAll(0, true);
  lit_ = 0;
  lamps_[0].goal = 1;
  since_step_ = 0;
  speed_ = lightPointMoveSlowSpeed;
  ChangeSpeed(speed_, 0);
}

void NeonLampAnimation::ChangeSpeed(float speed, float time) {
  // Starts from the speed reached so far, so a change that interrupts another one makes no jump.
  old_speed_ = speed_;
  new_speed_ = speed;
  change_time_ = time;
  time_ = 0;
}

void NeonLampAnimation::PlayTwinkle(Callback<> onFinished) {
  Begin(Status::Lit);
  SetAll(1, true);
  finished_ = std::move(onFinished);
}

void NeonLampAnimation::Reset() {
  Begin(Status::Idle);
  SetAll(0, true);
}

void NeonLampAnimation::OnUpdate() {
  if (status_ == Status::Idle) return;
  const float seconds = CappedDelta();
  time_ += seconds;
  const bool changes = Fade(seconds);
  switch (status_) {
    case Status::Idle: break;
    case Status::MoveLightPoint: MoveOn(seconds); break;
    case Status::Lit:
      if (time_ < twinkleLightTime) break;
      // Only the goals change here and Fade does the rest, so the dark time that starts now
      // includes the fading.
      SetAll(0, false);
      Begin(Status::Dark);
      break;
    case Status::Dark:
      if (time_ < twinkleDarkTime) break;
      SetAll(1, false);
      Begin(Status::LightsUp);
      break;
    case Status::LightsUp:
      // Waits for a frame in which Fade had nothing left to move, so the end is reported with all
      // lamps fully lit.
      if (changes) break;
      status_ = Status::Idle;
      const Callback<> finished = std::exchange(finished_, {});
      finished();
  }
}

bool NeonLampAnimation::Fade(float seconds) {
  bool changes = false;
  for (size_t i = 0; i < lamps_.size(); ++i) {
    auto& [light, goal] = lamps_[i];
    if (light == goal) continue;
    const float step = fadeTime > 0 ? seconds / fadeTime : 1;
    // A fadeTime of 0.1 and a frame of 0.025 seconds give steps of 0.25, thus four frames. The
    // limits make the light land exactly on its goal, which the comparison above relies on.
    light = light < goal ? std::min(light + step, goal) : std::max(light - step, goal);
    lights_[i]->SetAlpha(light);
    changes = true;
  }
  return changes;
}

void NeonLampAnimation::MoveOn(float seconds) {
  // From 0.25 to 0.05 within 2 seconds, the wait per lamp is 0.15 after one second. With a change
  // time of 0 the division is never reached.
  speed_ = time_ < change_time_ ? old_speed_ + (new_speed_ - old_speed_) * time_ / change_time_ : new_speed_;
  since_step_ += seconds;
  if (since_step_ <= speed_) return;
  since_step_ = 0;
  lamps_[lit_].goal = 0;
  lit_ = (lit_ + 1) % lamps_.size();
  lamps_[lit_].goal = 1;
}

}  // namespace game
