/*
 * Makes a call after a delay, starts the steps of a sequence by their durations, and plays a clip
 * once its delay is over. Both tweens store their work before Finish(), so that a duration of 0
 * finds it in place.
 */
#include "framework/anim/waiting.h"

#include "engine/animation/clip_player.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<TweenFunction> kFunction;
const ComponentClass<TweenArray> kArray;
const ComponentClass<AnimationDelayPlay> kDelayPlayClass;

}  // namespace

TweenFunction& TweenFunction::Begin(Node& go, float duration, Callback<> func) {
  auto& tween = UITweener::Begin<TweenFunction>(go, duration);
  tween.func_ = std::move(func);
  if (duration <= 0) tween.Finish();
  return tween;
}

void TweenFunction::Sample(float /*factor*/, bool finished) {
  if (finished) std::exchange(func_, {})();
}

void TweenRotationData::Begin() { TweenRotation::Start(*go, duration, rot.Angles()); }
void TweenPositionData::Begin() { TweenPosition::Start(*go, duration, desPos); }

TweenArray& TweenArray::Begin(Node& go, float duration, Steps tweens) {
  auto& tween = UITweener::Begin<TweenArray>(go, duration);
  tween.steps_ = std::move(tweens);
  tween.started_ = 0;
  if (duration <= 0 || tween.steps_.empty()) tween.Finish();
  return tween;
}

void TweenArray::Sample(float factor, bool /*finished*/) {
  if (steps_.empty()) return;
  if (started_ == 0) Start(0);
  float before = 0;
  for (size_t i = 0; i < started_; ++i) before += steps_[i]->duration;
  // With steps of 0.2, 0.3 and 0.5 in a duration of 1, the second starts at factor 0.2 and the
  // third at 0.5.
  if (started_ < steps_.size() && duration * factor >= before) Start(started_);
}

void TweenArray::Start(size_t index) {
  // Counted before Begin(), so that a sequence begun by the step on this same tween keeps its own
  // count. The copied pointer keeps the step alive if `steps_` is replaced.
  started_ = index + 1;
  const auto step = steps_[index];  // may begin another sequence here
  Guarded("tween step", [&] { step->Begin(); });
}

void AnimationDelayPlay::OnUpdate() {
  // Tested before the subtraction: a delay of 0.05 with frames of 0.02 plays on the fourth update.
  if (delayTime <= 0) {
    SetEnabled(false);
    node().GetComponent<ClipPlayer>()->PlayDefault();
  }
  delayTime -= world().Clock().delta;
}

}  // namespace game
