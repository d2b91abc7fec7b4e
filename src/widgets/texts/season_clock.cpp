/*
 * Points a countdown at a season's end, or at its beginning while that is still ahead, and hides
 * the clock once that time is past.
 */
#include "widgets/texts/season_clock.h"

#include "engine/scene/component_class.h"
#include "framework/panels/panel.h"
#include "widgets/texts/count_down_timer.h"

namespace game {

static const ComponentClass<SeasonClock> kSeasonClockClass;

void SeasonClock::Show(Deadline begin, Deadline end) {
  constexpr double kPause = 10;  // seconds
  // A refresh still waiting from an earlier call is dropped.
  CancelCalls();
  const bool runs = begin.Passed();
  const Deadline next = runs ? end : begin;
  node().SetActive(!next.Passed());
  if (!next.Passed()) {
    shown_ = next;
  } else if (next == shown_) {  // has just ended
    // shown_ keeps its deadline, so this repeats at each redraw until another one comes.
    CallLater(&SeasonClock::RefreshScreen, kPause);
  }
  UICountDownTimer& timer = *node().GetComponent<UICountDownTimer>();
  timer.ShowAs(runs ? endsKey : beginsKey);
  timer.AskAtEnd(next, {});
}

// Its redraw shows the clock again.
void SeasonClock::RefreshScreen() {
  if (const auto screen = node().GetComponentInParent<UIPanelCtrlBase>()) screen->Refresh();
}

}  // namespace game
