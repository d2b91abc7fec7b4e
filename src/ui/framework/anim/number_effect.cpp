/*
 * Rolls a number in a label towards its target, one step for each update. SetNumValue starts a
 * roll, OnUpdate moves the shown value by RollStep and writes it, and the roll stops once both
 * values are equal.
 */
#include "ui/framework/anim/number_effect.h"

#include <charconv>
#include <cmath>

#include "engine/scene/component_class.h"

namespace game {
namespace {

constexpr std::pair<double, double> kSteps[] = {
    {10000000, 6996939}, {1000000, 696928}, {100000, 67987}, {10000, 6696}, {1000, 695}, {100, 64}, {10, 8}};

}  // namespace

static const ComponentClass<NumberEffect> kClass("NumberEffect");

double RollStep(double shown, double target) {
  const double distance = std::abs(target - shown);
  double step = 1;
  // Beyond the table it goes on in the same way.
  double scale = 1;
  while (distance > 100000000 * scale) scale *= 10;
  // The first row below the distance sets the step: 250 away moves by 64, 58 away by 8, and up to
  // 10 away by 1. At 500000000 the scale is 10 and the step 69969390.
  for (const auto& [above, size] : kSteps) {
    if (distance > above) {
      step = size * scale;
      break;
    }
  }
  shown += shown < target ? step : -step;
  // Lands exactly on the target once the whole parts agree; OnUpdate compares for equality and
  // would not stop at a fraction beside it.
  return std::floor(shown) == std::floor(target) ? target : shown;
}

void NumberEffect::SetNumValue(double value) {
  if (value == targetValue_) return;
  // Starts from the previous target, even if the label had not reached it yet.
  curNumValue_ = targetValue_;
  targetValue_ = value;
  rolling_ = true;
}

void NumberEffect::SetNumEnd() {
  // `rolling_` stays set until the next OnUpdate finds the values equal.
  curNumValue_ = targetValue_;
  Write();
}

void NumberEffect::OnUpdate() {
  if (!rolling_) return;
  if (curNumValue_ == targetValue_) {
    rolling_ = false;
    return;
  }
  curNumValue_ = RollStep(curNumValue_, targetValue_);
  Write();
}

void NumberEffect::Write() {
  const auto label = node().GetComponent<UILabel>();
  if (!label) return;
  // The largest double has 309 digits in fixed notation, which fits.
  char digits[400];
  const auto end = std::to_chars(digits, digits + sizeof(digits), curNumValue_, std::chars_format::fixed).ptr;
  label->SetText(padLeftStr + std::string(digits, end) + lastStr);
}

}  // namespace game
