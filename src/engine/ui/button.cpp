/*
 * Derives the look of a button from whether it is enabled, pressed or waiting, and decides what a
 * click does. Each event that changes one of these ends in `Dress`, which works out sprite,
 * greyness and sinking afresh, so no earlier look has to be undone elsewhere. The second component
 * here only passes a matching pointer event on as a named message.
 */
#include "engine/ui/button.h"

#include <cmath>
#include <numbers>

#include "engine/scene/node.h"
#include "engine/scene/routine.h"
#include "engine/scene/world.h"
#include "engine/ui/sprite.h"

namespace game {
namespace {

const ComponentClass<UIButton> kButton;
const ComponentClass<UIButtonCustomMessage> kMessage;

// "ui/button_red" -> "ui/button_off"
std::string OffName(const std::string& name) { return name.substr(0, name.rfind('_')) + "_off"; }

// "No", where nothing else says so.
Routine ShakeHead(Ref<UIWidget> widget) {
  constexpr float kWay = 5, kSeconds = 0.3f, kTurns = 3;
  // Three full swings that fade out: a quarter of the way through, the offset is 5 * 0.75 *
  // sin(1.5 pi) = -3.75. The widget is checked again after each wait, since it may be gone by
  // then.
  for (float time = 0; widget && time < kSeconds; time += widget->world().Clock().real_delta) {
    const float part = time / kSeconds;
    const Vec2 way = {kWay * (1 - part) * std::sin(part * kTurns * 2 * std::numbers::pi_v<float>), 0};
    widget->SetSunk(way, way);
    co_await NextFrame();
  }
  // The last frame ends short of the full time, so the remaining offset has to be cleared.
  if (widget) widget->SetSunk({}, {});
}

}  // namespace

void UIButton::OnWake() {
  MakeTouchable(node());
  Dress();
}

void UIButton::OnDisable() {
  pressed_ = false;
  Dress();
}

void UIButton::SetWaiting(bool waiting) {
  waiting_ = waiting;
  Dress();
}

void UIButton::OnPress(bool pressed) {
  pressed_ = pressed && Enabled();
  Dress();
}

// It rises at once, since no click follows a drag.
void UIButton::OnDragStart() {
  pressed_ = false;
  Dress();
}

void UIButton::OnClick() {
  // While waiting, a click is swallowed whole: no sound, no refusal, no shaking.
  if (waiting_) return;
  if (Enabled()) SoundClick(node(), ClickSound());
  const Ref<UIWidget> widget = node().GetComponent<UIWidget>();
  if (!Enabled() && onRefuse.Empty() && widget) {
    // Ends a shake still under way, or two routines would set the offset of the same widget.
    StopRoutine("refuse");
    StartRoutine(ShakeHead(widget), "refuse");
    return;
  }
  (Enabled() ? onClick : onRefuse).Run({Value(&node())});
}

void UIButton::Dress() {
  const Ref<UIWidget> widget = node().GetComponent<UIWidget>();
  if (!widget) return;
  const bool down = Enabled() && (pressed_ || waiting_);
  bool has_picture = false;
  if (const Ref<UISprite> sprite = widget.As<UISprite>()) {
    const std::string& name = sprite->SpriteName();
    if (!Enabled()) {
      // A name without an underscore is kept whole, so "button" becomes "button_off".
      has_picture = sprite->ShowInstead(disabledSprite.empty() ? OffName(name) : disabledSprite);
    } else if (down) {
      has_picture = sprite->ShowInstead(pressedSprite.empty() ? name + "_down" : pressedSprite);
    } else {
      sprite->ShowInstead("");
    }
  }
  if (const Ref<UIBasicSprite> picture = widget.As<UIBasicSprite>()) {
    picture->ShowGray(!Enabled() && !has_picture);
  }
  const Vec2 way = {0, down ? -sinks : 0};
  // Pressed with `sinks` at 5, `way` is {0, -5}. If a sprite for the state is shown, the first
  // offset stays zero and only the second is applied.
  widget->SetSunk(has_picture ? Vec2() : way, way);
}

void UIButtonCustomMessage::Send(Trigger event) {
  if (event != trigger || isInterceptEvent || functionName.empty() || !Running()) return;
  // The own node is stored in the field, so later events find it there.
  if (!target) target = &node();
  target->Send(functionName, {Value(parameter)});
}

}  // namespace game
