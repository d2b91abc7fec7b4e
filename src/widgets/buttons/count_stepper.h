#pragma once

#include <cstdint>

#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/ui/input_field.h"
#include "widgets/buttons/button3.h"

namespace game {

// Chooses a count between two bounds, by buttons or by typing. A button that is held for a second goes on by
// itself, faster with each further one. The piece is `CountStepper`.
//
//   stepper->onChange = {this, &UsePanel::ShowTotal};
//   stepper->Reset(1, owned, 1);
class CountStepper : public Component {
 public:
  // Why an input changed nothing, or less than was asked.
  enum class Limit { LessAtMin, MinAtMin, MoreAtMax, MaxAtMax, TypedBelowMin, TypedAboveMax };

  Callback<> onChange;  // also from Reset()
  Callback<Limit> onLimit;

  // A max below the min counts as the min.
  void Reset(int64_t min, int64_t max, int64_t count);
  int64_t Count() const { return count_; }

  void Add(int64_t change);  // up to a bound

  void OnClickAddBtn() { Add(1); }
  void OnClickAddMaxBtn() { Step(max_, Limit::MaxAtMax); }
  void OnClickMinusBtn() { Add(-1); }
  void OnClickMinusMinBtn() { Step(min_, Limit::MinAtMin); }
  void OnClickAddTenBtn() { Add(10); }
  void OnClickMinusTenBtn() { Add(-10); }

  void OnWake() override;

 private:
  void OnInputChange();
  void Step(int64_t count, Limit limit);
  void Write();
  void ShowLimits();
  void GoOn(const UIButton3& held);

  Field<UIInput> inputs{"inputs"};
  Field<UIButton3> least{"min"};
  Field<UIButton3> less{"minus"};
  Field<UIButton3> more{"plus"};
  Field<UIButton3> most{"max"};
  int64_t min_ = 0, max_ = 0, count_ = 0;
  bool writing_ = false;
  bool going_on_ = false;
  int64_t held_frame_ = -2;  // the last in which a button went on by itself
  double held_since_ = 0;
};

}  // namespace game
