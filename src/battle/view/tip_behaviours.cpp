/*
 * Computes a tip's pose from its type and age alone, without stored state, so moments can be asked
 * for in any order.
 */
#include "battle/view/tip_behaviours.h"

#include <span>

#include "engine/base/math.h"

namespace game::battle {
namespace {

constexpr float kBlowOutSizes[] = {1.4f, 2.0f, 1.2f, 1.0f}, kDeadWordSizes[] = {0.4f, 0.8f, 1.2f, 1.0f};
constexpr float kTipStep = 0.033f;

float StepOf(std::span<const float> sizes, float seconds) {
  // The age must not be negative. At 0.07 seconds the index is 2, and after the table's end the
  // last size stays.
  return sizes[std::min(static_cast<size_t>(seconds / kTipStep), sizes.size() - 1)];
}

float FadeBetween(float start, float end, float seconds) {
  return Lerp(1, 0, (seconds - start) / (end - start));
}

}  // namespace

std::optional<TipPose> TipPoseAt(BehaviorType type, float t) {
  switch (type) {
    case BehaviorType::None: return TipPose();
    case BehaviorType::BlowOut:
      if (t >= 1) return std::nullopt;
      return TipPose{StepOf(kBlowOutSizes, t), 30 * std::max(t - 0.66f, 0.0f), FadeBetween(0.5f, 1, t)};
    case BehaviorType::Combo:
      if (t >= 1) return std::nullopt;
      return TipPose{1, 100 * t, FadeBetween(0.5f, 1, t)};
    case BehaviorType::DeadWord: {
      // The four sizes take 0.132 seconds before the fading starts. The cosine then falls from 1
      // to about 0.54 within a second, so the word ends while still half visible.
      const float grown = std::max(t - 4 * kTipStep, 0.0f);
      if (grown >= 1) return std::nullopt;
      return TipPose{StepOf(kDeadWordSizes, t), 0, std::cos(grown)};
    }
    default:  // Breathe: swells and shrinks as it rises
      if (t >= 0.7f) return std::nullopt;
      return TipPose{t < 0.3f ? Lerp(0.8f, 1.4f, t / 0.1f) : Lerp(1.4f, 1, (t - 0.3f) / 0.1f),
                     150 * t + 90 * std::max(t - 0.5f, 0.0f), FadeBetween(0.4f, 0.7f, t)};
  }
}

}  // namespace game::battle
