/*
 * Plays queued groups of bars in turn. StartSliderEffect() stores the queue and raises a flag;
 * Update() consumes the flag and starts the front group, and PlayGroup() raises it again once the
 * group's longest time is over.
 */
#include "widgets/motion/slider_effects.h"

#include "core/lifetime.h"
#include "engine/scene/world.h"

namespace game {

// Taken by value, so the coroutine keeps its own bar, time and action after the group's vector is
// gone.
static Routine FillSlider(SliderControl control) {
  for (float elapsed = 0; elapsed < control.time; elapsed += World::Current().Clock().delta) {
    if (!control.slider) co_return;
    control.slider->SetValue(elapsed / control.time);
    co_await NextFrame();
  }
  control.action();
}

Routine SliderControl::PlayEffect() const { return FillSlider(*this); }

SliderManager& SliderManager::Instance() {
  static PerLogin<SliderManager> manager;
  return *manager;
}

void SliderManager::StartSliderEffect(Groups targetQueue) {
  if (playCoroutine_) playCoroutine_->Stop();
  sliderGroup_ = std::move(targetQueue);
  sliderStatus_ = SliderEffectStatus::PLAYING;
}

void SliderManager::Update() {
  // Reading the flag also clears it, so each raising starts at most one group.
  if (std::exchange(sliderStatus_, SliderEffectStatus::NONE) != SliderEffectStatus::PLAYING) return;
  if (sliderGroup_.empty()) return;
  Routine group = PlayGroup(std::move(sliderGroup_.front()));
  sliderGroup_.pop_front();
  playCoroutine_ = World::Current().Routines().Start(std::move(group));
}

Routine SliderManager::PlayGroup(std::vector<SliderControl> group) {
  float longest = 0;
  for (const SliderControl& control : group) {
    World::Current().Routines().Start(control.PlayEffect());
    longest = std::max(longest, control.time);
  }
  co_await RealSeconds(longest);
  Instance().sliderStatus_ = SliderEffectStatus::PLAYING;  // this one may have ended with its login
}

}  // namespace game
