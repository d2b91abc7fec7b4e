/*
 * Moves a factor between 0 and 1 with the clock and passes it, eased, to Sample, where each kind
 * sets its value. Advance does so in the Animate phase of each frame while the component is
 * enabled, so starting and stopping a tween means switching it on and off. All calls share the
 * factor, the time waited and the direction.
 */
#include "engine/ui/tween.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "engine/ui/widget.h"

namespace game {
namespace {

const ComponentClass<TweenPosition> kPosition;
const ComponentClass<TweenRotation> kRotation;
const ComponentClass<TweenScale> kScale;
const ComponentClass<TweenAlpha> kAlpha;
const ComponentClass<TweenValue> kValue;
const ComponentClass<UITweener, &UITweener::PlayForward, &UITweener::PlayReverse, &UITweener::Play,
                     &UITweener::ResetToBeginning>
    kTweener;

}  // namespace

void UITweener::OnEnable() { world().At(Phase::Animate).AddOnce(this, &UITweener::Advance); }
void UITweener::OnDisable() { world().At(Phase::Animate).Remove(this, &UITweener::Advance); }

// A tween that Begin reuses loses its style, delay and direction here, but keeps its easing and
// its listeners.
void UITweener::Restart(float seconds) {
  style = Style::Once;
  duration = seconds;
  delay = 0;
  factor_ = waited_ = 0;
  forward_ = true;
  SetEnabled(true);
}

void UITweener::Play(bool forward) {
  forward_ = forward;
  waited_ = 0;
  SetEnabled(true);
}

void UITweener::ResetToBeginning() {
  factor_ = forward_ ? 0 : 1;
  waited_ = 0;
  Sample(Ease(easing, factor_), false);
}

void UITweener::Finish() {
  factor_ = forward_ ? 1 : 0;
  // Switched off before the listeners run, so that one of them can start the tween anew and it
  // stays on.
  SetEnabled(false);
  Sample(factor_, true);
  onFinished.Run();
}

void UITweener::ShowAt(float seconds) {
  SetEnabled(false);
  const float run = seconds - delay;
  // With a delay of 1 and a duration of 2, 2 seconds give a run of 1 and a factor of 0.5. Before
  // the delay is over it stays at 0.
  factor_ = run >= duration ? 1 : std::max(run / duration, 0.0f);
  Sample(Ease(easing, factor_), run >= duration);
}

void UITweener::Advance() {
  const float step = ignoreTimeScale ? world().Clock().real_delta : world().Clock().delta;
  waited_ += step;
  if (waited_ < delay) return;
  // With a delay of 0.5 and steps of 0.2, the third step reaches 0.6, and only 0.1 of it counts.
  const float left = std::min(step, waited_ - delay);  // of the frame in which the delay ended
  factor_ += (forward_ ? 1 : -1) * (duration > 0 ? left / duration : 1);
  const bool there = forward_ ? factor_ >= 1 : factor_ <= 0;
  if (there && style == Style::Once) {
    Finish();
    return;
  }
  // Keeps what goes beyond the end: 1.25 becomes 0.25, and backwards -0.25 becomes 0.75.
  if (there && style == Style::Loop) factor_ -= std::floor(factor_);
  if (there && style == Style::PingPong) {
    // Reflects the excess: 1.25 turns back to 0.75, and -0.25 to 0.25. The clamp holds a step
    // longer than a whole run.
    factor_ = std::clamp(forward_ ? 2 - factor_ : -factor_, 0.0f, 1.0f);
    forward_ = !forward_;
  }
  if (world().Clock().frame % (rest + 1) == 0) Sample(Ease(easing, factor_), false);
}

float TweenAlpha::Value() const {
  if (const auto panel = node().GetComponent<UIPanel>()) return panel->Alpha();
  const auto widget = node().GetComponent<UIWidget>();
  return widget ? widget->Alpha() : 1;
}

void TweenAlpha::SetValue(float alpha) {
  if (const auto panel = node().GetComponent<UIPanel>()) {
    panel->SetAlpha(alpha);
  } else if (const auto widget = node().GetComponent<UIWidget>()) {
    widget->SetAlpha(alpha);
  }
}

}  // namespace game
