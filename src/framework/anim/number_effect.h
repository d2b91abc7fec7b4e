#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"

namespace game {

// One step of a number that rolls towards a target: large differences vanish in a few frames, small ones tick
// by one.
double RollStep(double shown, double target);

// Lets the number of the label beside it roll to a new value instead of jumping there.
class NumberEffect : public Component {
 public:
  Field<std::string> padLeftStr{"padLeftStr"};  // written before the number
  Field<std::string> lastStr{"lastStr"};        // and after it
  Field<bool> grouped{"grouped"};               // without fractions

  double numValue() const { return targetValue_; }
  // Rolls from the last target, also when that was not reached yet.
  void SetNumValue(double value);
  // Shows the target at once.
  void SetNumEnd();
  double curNum() const { return curNumValue_; }
  bool isPlaying() const { return rolling_; }

  void OnUpdate() override;

 private:
  void Write();

  double targetValue_ = -1;
  double curNumValue_ = -1;
  bool rolling_ = true;
};

}  // namespace game
