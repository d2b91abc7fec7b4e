#include "widgets/texts/season_clock.h"

#include "engine/scene/component_class.h"
#include "widgets/texts/count_down_timer.h"

namespace game {

static const ComponentClass<SeasonClock> kSeasonClockClass;

void SeasonClock::Show(Deadline begin, Deadline end, Callback<> ask) {
  CancelCalls();
  ask_ = std::move(ask);
  const bool runs = begin.Passed();
  const Deadline next = runs ? end : begin;
  node().SetActive(!next.Passed());
  UICountDownTimer& timer = *node().GetComponent<UICountDownTimer>();
  timer.ShowAs(TimeLeftForm::BegunDays, runs ? endsKey : beginsKey);
  timer.AskAtEnd(next, {this, &SeasonClock::Ask});
}

void SeasonClock::Ask() {
  constexpr double kPause = 10;  // seconds
  CallLater(&SeasonClock::Ask, kPause);
  const Callback<> ask = ask_;  // may be replaced by its answer
  ask();
}

}  // namespace game
