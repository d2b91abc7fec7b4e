#pragma once

#include <string>
#include <vector>

#include "engine/ui/event_list.h"
#include "engine/ui/label.h"

namespace game {

// Writes the text of its label letter by letter.
class TypewriterEffect : public Component {
 public:
  Field<int> charsPerSecond{"charsPerSecond", 20};
  Field<float> fadeInTime{"fadeInTime", 0};
  Field<float> delayOnPeriod{"delayOnPeriod", 0};
  Field<float> delayOnNewLine{"delayOnNewLine", 0};
  Field<bool> restartOnEnable{"restartOnEnable", false};
  Field<EventList> onFinished{"onFinished"};

  bool IsActive() const { return active_; }
  void ResetToBeginning();
  void Finish();

  void OnEnable() override;
  void OnUpdate() override;

 private:
  double shown_ = 0;
  double wait_ = 0;
  bool started_ = false;
  bool active_ = false;
};

}  // namespace game
