#pragma once

#include <deque>
#include <vector>

#include "engine/scene/routine.h"
#include "engine/ui/progress_bar.h"

namespace game {

// A bar that fills in `time` seconds. Its last value is left to `action`.
struct SliderControl {
  Ref<UIProgressBar> slider;
  float time = 0;
  Callback<> action;

  Routine PlayEffect() const;
};

enum class SliderEffectStatus { NONE, PLAYING };

// Fills groups of bars: those of a group together, and the groups one after the other.
class SliderManager {
 public:
  using Groups = std::deque<std::vector<SliderControl>>;
  static SliderManager& Instance();

  void StartSliderEffect(Groups targetQueue);  // bars that have begun go on
  void Update();                               // once a frame, by whoever started the effect

 private:
  Routine PlayGroup(std::vector<SliderControl> group);

  Shared<RoutineRun> playCoroutine_;
  SliderEffectStatus sliderStatus_ = SliderEffectStatus::NONE;
  Groups sliderGroup_;
};

}  // namespace game
