#include "widgets/players/opponent_search.h"

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "shell/format_time.h"

namespace game {

static const ComponentClass<OpponentSearch, &OpponentSearch::OnCancelClick> kSearchClass;

void OpponentSearch::Show(bool found) {
  goes_on_ = true;
  node().SetActive(true);
  StopRoutines();
  searching_->SetActive(!found);
  found_->SetActive(found);
}

void OpponentSearch::Start(int32_t least, int32_t most) {
  Show(false);
  StartRoutine(Count(world().Chance().Int(least, most + 1)));
}

Routine OpponentSearch::Count(int32_t seconds) {
  for (int32_t waited = 0;; ++waited) {
    time_->SetText(MUtils::GetHourMinuteSecondString(int64_t{waited} * 1000));
    if (waited == seconds) onAsk();
    co_await RealSeconds(1);
  }
}

void OpponentSearch::ShowFound() {
  Show(true);
  StartRoutine(Celebrate());
}

Routine OpponentSearch::Celebrate() {
  co_await RealSeconds(1.5);
  goes_on_ = false;
  onFight();
}

void OpponentSearch::Stop() {
  goes_on_ = false;
  node().SetActive(false);
}

void OpponentSearch::OnDisable() {
  if (std::exchange(goes_on_, false)) onCancel();
}

}  // namespace game
