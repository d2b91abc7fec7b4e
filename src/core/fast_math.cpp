/*
 * Looks up sine, cosine and their inverses in tables of 361 entries, mixing two neighbours
 * linearly. Each table is built once, on the first call of its function, and facos follows from
 * fasin.
 */
#include "core/fast_math.h"

#include "engine/base/math.h"

namespace game::FastMath {
namespace {

constexpr int kTableSteps = 360;

class StepTable {
 public:
  explicit StepTable(float (*at_step)(float)) {
    for (int i = 0; i <= kTableSteps; ++i) values_[i] = at_step(static_cast<float>(i));
  }
  float At(float step) const {
    // Held to 359 so that a following entry exists: step 360 reads entries 359 and 360 with the
    // full weight on the latter.
    const int before = std::clamp(TruncTo<int>(step), 0, kTableSteps - 1);
    return Lerp(values_[before], values_[before + 1], step - static_cast<float>(before));
  }

 private:
  std::array<float, kTableSteps + 1> values_;
};

float WithinCircle(float angle) {
  const float size = std::abs(angle);
  return size < CIRCLE ? size : std::fmod(size, CIRCLE);
}

}  // namespace

float fsin(float angle) {
  static const StepTable table([](float degrees) { return std::sin(degrees * kDegrees); });
  const float sine = table.At(WithinCircle(angle));
  // The table covers positive angles only; -90 reads the entry of 90 and changes its sign. Cosine
  // needs no such step.
  return angle >= 0 ? sine : -sine;
}

float fcos(float angle) {
  static const StepTable table([](float degrees) { return std::cos(degrees * kDegrees); });
  return table.At(WithinCircle(angle));
}

float fasin(float value) {
  static const StepTable table([](float step) { return std::asin(step / kTableSteps) / kDegrees; });
  return std::copysign(table.At(std::abs(value) * kTableSteps), value);
}

float facos(float value) { return HALF_CIRCLE / 2 - fasin(value); }

}  // namespace game::FastMath
