/*
 * Turns the part of the time that has gone by into the part of the way, with formulas that run
 * from 0 to 1 in cubic or simpler pieces, as AddEased() in curve.cpp requires.
 */
#include "engine/animation/easing.h"

#include <array>

namespace game {
namespace {

// Three hops, each lower than the last.
float Bounce(float t) {
  // This is 2.75 squared, so the first hop reaches 1 just at 1 / 2.75.
  constexpr float kHop = 7.5625f;
  for (const auto& [end, middle, floor] :
       {std::array{1 / 2.75f, 0.0f, 0.0f}, std::array{2 / 2.75f, 1.5f / 2.75f, 0.75f},
        std::array{2.5f / 2.75f, 2.25f / 2.75f, 0.9375f}}) {
    if (t < end) return kHop * (t - middle) * (t - middle) + floor;
  }
  return kHop * (t - 2.625f / 2.75f) * (t - 2.625f / 2.75f) + 0.984375f;
}

}  // namespace

float Ease(Easing easing, float t) {
  constexpr float kBack = 1.7f;  // overshoots by a tenth
  switch (easing) {
    case Easing::Linear: return t;
    case Easing::EaseIn: return t * t;
    case Easing::EaseOut: return 1 - (1 - t) * (1 - t);
    case Easing::EaseInOut: return t * t * (3 - 2 * t);
    case Easing::BounceIn: return 1 - Bounce(1 - t);
    case Easing::BounceOut: return Bounce(t);
    case Easing::Overshoot: return 1 + (t - 1) * (t - 1) * ((kBack + 1) * (t - 1) + kBack);
  }
  return t;
}

}  // namespace game
