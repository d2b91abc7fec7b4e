/*
 * Switches toggles on and off and keeps the enabled ones of a group in step. A click passes the
 * checks in OnClick and ends in SetValue, which stores the value, starts both marks on their
 * tweens and turns off the others of the same group and screen before its own listeners run. The
 * toggles find each other through one shared list, which OnEnable and OnDisable keep.
 */
#include "engine/ui/toggle.h"

#include "engine/scene/node.h"
#include "engine/ui/panel.h"
#include "engine/ui/tween.h"

namespace game {
namespace {

const ComponentClass<UIToggle> kToggleClass;

constexpr float kFade = 0.12f;  // seconds

std::vector<UIToggle*> running;

const UIPanel* ScreenOf(const UIToggle& toggle) {
  const auto panel = toggle.node().GetComponentInParent<UIPanel>();
  return panel ? &panel->Screen() : nullptr;
}

}  // namespace

void UIToggle::OnWake() {
  if (Enabled()) MakeTouchable(node());  // else it only shows a state, and taps are for what lies below
  ShowMarks(false);
}

void UIToggle::OnEnable() { running.push_back(this); }
void UIToggle::OnDisable() { std::erase(running, this); }

void UIToggle::OnClick() {
  if (!Enabled() || (value_ && group != 0 && !canBeNone)) return;
  const auto asked = mayChange;  // which may replace it
  if (!asked || asked(!value_)) SetValue(!value_);
}

void UIToggle::SetValue(bool value, bool notify) {
  if (value == value_) return;
  value_ = value;
  ShowMarks(!instant && Running());
  if (value && group != 0) {
    const UIPanel* screen = ScreenOf(*this);
    // Goes through a copy, since listeners of a toggle that is turned off here may enable or
    // disable others and so change the list. The inner call passes false and therefore doesn't
    // come into this loop again.
    for (UIToggle* other : std::vector(running)) {
      if (other != this && other->group == group && other->value_ && ScreenOf(*other) == screen) {
        other->SetValue(false, notify);
      }
    }
  }
  if (notify) onChange.Run({game::Value(value)});
}

void UIToggle::ShowMarks(bool fade) {
  const auto show = [&](const Ref<UIWidget>& widget, bool shown) {
    if (widget) TweenAlpha::Start(widget->node(), fade ? kFade : 0, shown ? 1 : 0);
  };
  show(mark, value_);
  show(offMark, !value_);
}

}  // namespace game
