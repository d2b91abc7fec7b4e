#include "framework/anim/number_effect.h"

#include <charconv>
#include <cmath>

#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "framework/layout/completion.h"

namespace game {
namespace {

// For a distance above the first number, the step: less than the distance, and such that all digits roll.
constexpr std::pair<double, double> kSteps[] = {
    {10000000, 6996939}, {1000000, 696928}, {100000, 67987}, {10000, 6696}, {1000, 695}, {100, 64}, {10, 8}};

}  // namespace

static const ComponentClass<NumberEffect> kNumberEffectClass;
static const FieldPiece kPiece(ClassOf<NumberEffect>(), ClassOf<UILabel>());

double RollStep(double shown, double target) {
  const double distance = std::abs(target - shown);
  double step = 1;
  // Beyond the table it goes on in the same way.
  double scale = 1;
  while (distance > 100000000 * scale) scale *= 10;
  for (const auto& [above, size] : kSteps) {
    if (distance > above) {
      step = size * scale;
      break;
    }
  }
  const double next = shown + (shown < target ? step : -step);
  // Among the largest numbers a last step may be too small to count.
  return std::floor(next) == std::floor(target) || next == shown ? target : next;
}

void NumberEffect::SetNumValue(double value) {
  if (value == targetValue_) return;
  curNumValue_ = targetValue_;
  targetValue_ = value;
  rolling_ = true;
}

void NumberEffect::SetNumEnd() {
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
  if (grouped || curNumValue_ == std::floor(curNumValue_))
    return label->SetText(padLeftStr + Format("{0:N0}", curNumValue_) + lastStr);
  // Values with a fraction come as floats, and read as those: 12.3, not 12.300000190734863.
  constexpr double kExactInFloats = 1 << 24;
  char digits[400];
  const auto write = [&](auto number) {
    return std::to_chars(digits, digits + sizeof(digits), number, std::chars_format::fixed).ptr;
  };
  const bool is_small = std::abs(curNumValue_) < kExactInFloats;
  const char* end = is_small ? write(static_cast<float>(curNumValue_)) : write(curNumValue_);
  label->SetText(padLeftStr + std::string(static_cast<const char*>(digits), end) + lastStr);
}

}  // namespace game
