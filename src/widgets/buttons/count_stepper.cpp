/*
 * Keeps a count within bounds, whichever way it is changed. Buttons arrive through Add or Step and
 * typing through OnInputChange; both usually end in Write, which updates the field, the signs and
 * the listener. GoOn repeats a held button's click and marks it with `going_on_`, so that Step can
 * tell repeats from the click at release.
 */
#include "widgets/buttons/count_stepper.h"

#include <algorithm>
#include <cstdlib>

#include "engine/scene/world.h"
#include "framework/pointer_callbacks.h"

namespace game {

static const ComponentClass<CountStepper, &CountStepper::OnClickAddBtn, &CountStepper::OnClickAddMaxBtn,
                            &CountStepper::OnClickMinusBtn, &CountStepper::OnClickMinusMinBtn,
                            &CountStepper::OnClickAddTenBtn, &CountStepper::OnClickMinusTenBtn>
    kCountStepperClass;

void CountStepper::OnWake() {
  for (const Ref<UIButton3>& button : {Ref(least), Ref(less), Ref(more), Ref(most)}) {
    if (!button) continue;
    // The lambda holds its own copy of the reference, since the loop's variable is gone when it
    // runs.
    button->AddLongPressCallBack([this, button] { GoOn(*button); });
    UIMouseEvent::On<UIMouseClick>(button->node()).longPressDownDelayTime = 1;
  }
}

void CountStepper::GoOn(const UIButton3& held) {
  const FrameClock& clock = world().Clock();
  // A gap of more than one frame since the last call means a new hold, whose time starts afresh.
  if (clock.frame > held_frame_ + 1) held_since_ = clock.time;
  held_frame_ = clock.frame;
  going_on_ = true;
  // One click a call in the first second, two in the next, three after that. The listeners are run
  // directly, past the button's own checks for hasty taps.
  for (auto steps = static_cast<int>(clock.time - held_since_); steps >= 0; --steps) held.onClick.Run();
  going_on_ = false;
}

void CountStepper::Reset(int64_t min, int64_t max, int64_t count) {
  inputs->onChange.Add(this, &CountStepper::OnInputChange);
  min_ = min;
  max_ = std::max(min, max);
  count_ = std::clamp(count, min_, max_);
  Write();
}

void CountStepper::Add(int64_t change) {
  // The change is cut to the room left before it is added: at 95 of 100, +10 adds 5. A huge change
  // thus cannot overflow the sum.
  if (change > 0) return Step(count_ + std::min(change, max_ - count_), Limit::MoreAtMax);
  Step(count_ + std::max(change, min_ - count_), Limit::LessAtMin);
}

void CountStepper::OnInputChange() {
  // Write sets the field itself, which must not be taken for typing.
  if (writing_) return;
  const int64_t typed = std::strtoll(inputs->Value().c_str(), nullptr, 10);  // saturates
  count_ = std::clamp(typed, min_, max_);
  // While the player types, the field may be empty, and a 1 may become 12.
  const bool is_empty = inputs->Value().empty();
  // With a min of 5, a typed 1 counts as 5 but stays in the field, so that it can become 12. Once
  // the field is no longer selected, Write puts the count there.
  if (inputs->IsSelected() && (is_empty || (typed > 0 && typed < min_))) {
    ShowLimits();
    return onChange();
  }
  Write();
  if (typed != count_ && !is_empty) onLimit(typed < min_ ? Limit::TypedBelowMin : Limit::TypedAboveMax);
}

void CountStepper::Step(int64_t count, Limit limit) {
  // The end of a long press is a click as well, which must not count once more.
  const bool released = !going_on_ && world().Clock().frame <= held_frame_ + 1;
  const bool stays = count == count_;
  // A held button that reaches the bound falls silent here, instead of telling the limit with each
  // repeat.
  if (released || (going_on_ && stays)) return;
  count_ = count;
  Write();
  // Told only if nothing moved: +10 from 95 to 100 passes quietly, and the next tap tells.
  if (stays) onLimit(limit);
}

void CountStepper::Write() {
  writing_ = true;
  const std::string count = std::to_string(count_);
  inputs->IsSelected() ? inputs->SetValue(count) : inputs->Propose(count);  // the first key replaces it
  writing_ = false;
  ShowLimits();
  onChange();
}

// The sign on a button that changes nothing any more is faint; a tap still says why.
void CountStepper::ShowLimits() {
  const auto show = [](const Ref<UIButton3>& button, bool spent) {
    if (!button) return;
    for (UIWidget* sign : button->node().GetComponentsInChildren<UIWidget>(Inactive::Include)) {
      // The button's own widget is left out, so only what lies on it fades.
      if (&sign->node() != &button->node()) sign->SetAlpha(spent ? 0.35f : 1);
    }
  };
  for (const Ref<UIButton3>& button : {Ref(least), Ref(less)}) show(button, count_ <= min_);
  for (const Ref<UIButton3>& button : {Ref(more), Ref(most)}) show(button, count_ >= max_);
}

}  // namespace game
