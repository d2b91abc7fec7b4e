/*
 * Takes a search through its stages: Count() shows the time and asks for an opponent, Celebrate()
 * shows the find for a moment and then calls onFight. Enter() stops the routine of the old stage
 * before the next begins.
 */
#include "widgets/players/opponent_search.h"

#include <cmath>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "shell/format_time.h"

namespace game {

static const ComponentClass<OpponentSearch, &OpponentSearch::GiveUp> kSearchClass;

void OpponentSearch::Enter(Stage stage) {
  // Set before the node is switched off, so that OnDisable() finds None after Stop() and doesn't
  // call onCancel.
  stage_ = stage;
  StopRoutines();
  searching_->SetActive(stage == Stage::Searching);
  found_->SetActive(stage == Stage::Found);
  Running() ? Run() : node().SetActive(stage != Stage::None);
}

void OpponentSearch::Run() {
  if (stage_ == Stage::None) return node().SetActive(false);
  StartRoutine(stage_ == Stage::Searching ? Count() : Celebrate());
}

void OpponentSearch::Start(int32_t least, int32_t most) {
  // With the 1 added, most itself can come up: 5 and 8 give 5, 6, 7 or 8.
  seconds_ = world().Chance().Int(least, most + 1);
  Enter(Stage::Searching);
}

void OpponentSearch::ShowFound() { Enter(Stage::Found); }
void OpponentSearch::Stop() { Enter(Stage::None); }

void OpponentSearch::OnDisable() {
  if (stage_ != Stage::Searching) return;
  stage_ = Stage::None;
  onCancel();
}

Routine OpponentSearch::Count() {
  const double begun = world().Clock().real_time;
  for (bool asked = false;; co_await RealSeconds(1)) {
    const int64_t waited = std::llround(world().Clock().real_time - begun);
    time_->SetText(MUtils::ClockText(waited));
    // The clock runs on after the request, but asked keeps it from being sent twice.
    if (waited >= seconds_ && !std::exchange(asked, true)) onAsk();
  }
}

Routine OpponentSearch::Celebrate() {
  co_await RealSeconds(1.5);
  stage_ = Stage::None;
  onFight();
}

}  // namespace game
