#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/ui/event_list.h"

namespace game {

// Writes the text of the label beside it letter by letter, in real time.
class TypewriterEffect : public Component {
 public:
  Field<int> charsPerSecond{"charsPerSecond", 20};
  Field<float> fadeInTime{"fadeInTime", 0};  // of each letter
  Field<float> delayOnPeriod{"delayOnPeriod", 0};
  Field<float> delayOnNewLine{"delayOnNewLine", 0};
  Field<bool> restartOnEnable{"restartOnEnable", false};  // otherwise it writes once in its life
  Field<EventList> onFinished{"onFinished"};

  bool IsActive() const { return active_; }
  void ResetToBeginning();
  // Shows the rest at once.
  void Finish();

  void OnEnable() override;
  void OnUpdate() override;

 private:
  std::u16string text_;  // without markup
  double written_ = 0;   // characters
  double wait_ = 0;      // seconds until the next one
  bool begun_ = false;
  bool active_ = false;
};

}  // namespace game
