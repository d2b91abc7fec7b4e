/*
 * Formats talent bonuses and runs the clock of a study. Show picks the talent to follow, or none,
 * and starts the countdown, while OnUpdate moves the bar from the time left and End clears the
 * text and plays the effect.
 */
#include "features/talents/common.h"

#include <algorithm>
#include <cmath>

#include "engine/format.h"
#include "engine/scene/component_class.h"

// What the screens of the equipment's talents share.
namespace game::talents {

static const ComponentClass<StudyClock> kStudyClock;

bool IsStudied(const Talent& talent) {
  return talent && talent->GetLearnState() == EquipGiftsLearnState::Learning;
}

std::string BonusText(int32_t displayKind, float value) {
  if (displayKind != kAsPercent) return Join("+", value);
  // Rounded to one decimal first: 12.34 becomes 123.4, then 123, and reads "+12.3%".
  return Format("+{0:0.#}%", std::nearbyint(value * 10) / 10);
}

void StudyClock::Show(const Talent& talent) {
  talent_ = IsStudied(talent) && !ShowsOthers() ? talent : nullptr;
  node().SetActive(!!talent_);
  // Stops a countdown from an earlier talent, also when no new one follows.
  countdown->SetCounting(false);
  if (talent_) countdown->StartCountDown(talent_->GetLearnEnd(), {this, &StudyClock::End});
}

void StudyClock::OnUpdate() {
  if (!talent_ || !slider) return;
  const int64_t total = TalentData::State().CurrentLearnTotalTime;
  const auto left = static_cast<float>(talent_->GetLearnEnd().Left());
  // With 50 of 200 left the bar stands at 0.75. Without a total it stays at 0, which avoids
  // dividing by zero.
  slider->SetValue(total > 0 ? std::clamp(1 - left / static_cast<float>(total), 0.0f, 1.0f) : 0);
}

void StudyClock::End() {
  countdown->SetText("");
  PlayEnd();
}

}  // namespace game::talents
