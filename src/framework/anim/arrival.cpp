/*
 * Runs a clock, `seconds_`, forwards while the node comes and backwards while it leaves, and shows
 * the tweens beside it at that time. OnEnable and Leave hang Move on the Animate phase, and Move
 * takes itself off at either end. Go completes a departure: it switches off, gives back the
 * touches and calls the callback.
 */
#include "framework/anim/arrival.h"

#include <algorithm>

#include "engine/scene/box_collider.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_ports.h"

namespace game {

static const ComponentClass<UIArrival, &UIArrival::Come> kArrivalClass;

void UIArrival::OnEnable() {
  seconds_ = 0;
  // The start pose is applied in either case; this also yields the length to jump to when nothing
  // is played.
  const float length = Apply();
  if (PanelPorts::Get().AreAnimationsOn() && !onlyLeaves) {
    world().At(Phase::Animate).AddOnce(this, &UIArrival::Move);
  } else {
    seconds_ = length;
    Apply();
  }
}

void UIArrival::OnDisable() {
  world().At(Phase::Animate).Remove(this, &UIArrival::Move);
  if (leaving_) Go();  // a screen that closes meanwhile finds it gone when it opens again
}

void UIArrival::Come() {
  // Move is still on its phase and `seconds_` is kept, so a departure turns round where it is: at
  // 0.1 of 0.3 seconds it plays on from 0.1.
  if (std::exchange(leaving_, false)) {
    then_ = {};
    TakeTouches(true);
  }
  Whole().SetActive(true);
  node().SetActive(true);
}

void UIArrival::Leave(Callback<> then) {
  // A second call while leaving replaces the callback of the first, which is then never called.
  then_ = std::move(then);
  if (leaving_) return;
  leaving_ = true;
  if (!Running() || !PanelPorts::Get().AreAnimationsOn()) return Go();
  TakeTouches(false);
  world().At(Phase::Animate).AddOnce(this, &UIArrival::Move);
}

float UIArrival::Apply() const {
  float length = 0;
  for (Component* part : node().Components()) {
    const auto tween = dynamic_cast<UITweener*>(part);
    if (!tween || tween->style != TweenStyle::Once) continue;
    tween->ShowAt(seconds_);
    length = std::max(length, tween->Length());
  }
  return length;
}

void UIArrival::Move() {
  seconds_ += leaving_ ? -CappedRealDelta() : CappedRealDelta();
  const float length = Apply();
  if (leaving_ ? seconds_ > 0 : seconds_ < length) return;
  seconds_ = std::clamp(seconds_, 0.0f, length);
  world().At(Phase::Animate).Remove(this, &UIArrival::Move);
  if (leaving_) Go();
}

void UIArrival::TakeTouches(bool takes) {
  if (takes) {
    for (const Ref<Component>& part : std::exchange(deaf_, {})) {
      if (part) part->SetEnabled(true);
    }
    return;
  }
  for (Component* part : Whole().GetComponentsInChildren<Component>()) {
    const bool hears = dynamic_cast<BoxCollider*>(part) || dynamic_cast<InnerDialog*>(part);
    // What was disabled before is not noted, so it is not enabled by mistake afterwards.
    if (!hears || !part->Enabled()) continue;
    part->SetEnabled(false);
    deaf_.emplace_back(part);
  }
}

void UIArrival::Go() {
  // Cleared before switching off, or OnDisable would call Go again.
  leaving_ = false;
  Whole().SetActive(false);
  TakeTouches(true);
  const Callback<> then = std::exchange(then_, {});
  if (!node().DyingInTree()) then();
}

}  // namespace game
