/*
 * Tweens that start things instead of moving them: one calls a function at its end, the other
 * begins a list of tweens one after the other. Both reuse the component that the node already has,
 * so a new Begin replaces what was still waiting there.
 */
#include "ui/framework/anim/tween_steps.h"

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<TweenFunction> kFunction("TweenFunction");
static const ComponentClass<TweenArray> kArray("TweenArray");

namespace {

template <class T>
T& TweenOn(Node& node) {
  const auto old = node.GetComponent<T>();
  return old ? *old : node.AddComponent<T>();
}

}  // namespace

TweenFunction& TweenFunction::Begin(Node& go, float duration, Callback<> func) {
  auto& tween = TweenOn<TweenFunction>(go);
  tween.func_ = std::move(func);
  tween.UITweener::Begin(duration);
  return tween;
}

void TweenFunction::Apply(float ratio) {
  // Empties `func_` before the call, so that a callback may begin this tween again without losing
  // its new function.
  if (ratio >= 1) std::exchange(func_, {})();
}

void TweenRotationData::Begin() { TweenRotation::Start(*go, duration, rot.Angles()); }
void TweenPositionData::Begin() { TweenPosition::Start(*go, duration, desPos); }

TweenArray& TweenArray::Begin(Node& go, float duration, Steps tweens) {
  auto& tween = TweenOn<TweenArray>(go);
  tween.steps_ = std::move(tweens);
  tween.started_ = 0;
  tween.UITweener::Begin(duration);
  return tween;
}

void TweenArray::Apply(float ratio) {
  if (steps_.empty()) return;
  if (started_ == 0) Start(0);
  // The next step is due when the steps begun so far have had their time: after durations of 1 and
  // 2 the third starts at 3. The first starts at once, and each call begins at most one more.
  float before = 0;
  for (size_t i = 0; i < started_; ++i) before += steps_[i]->duration;
  if (started_ < steps_.size() && duration * ratio >= before) Start(started_);
}

void TweenArray::Start(size_t index) {
  // Counted before it begins, so a step that throws is not begun again.
  started_ = index + 1;
  Guarded("tween step", [&] { steps_[index]->Begin(); });
}

}  // namespace game
