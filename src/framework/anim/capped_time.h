#pragma once

#include <algorithm>

#include "engine/scene/world.h"

namespace game {

// A long frame, as after loading, must not swallow an animation.
constexpr float kMaxAnimationStep = 0.04f;

inline float CappedDelta() { return std::min(World::Current().Clock().delta, kMaxAnimationStep); }
// For what goes on in a pause.
inline float CappedRealDelta() { return std::min(World::Current().Clock().real_delta, kMaxAnimationStep); }

// Calls `show` with the progress from 0 to 1, once a frame, for so many seconds of capped time.
template <class Show>
Routine Over(float seconds, Show show) {
  for (float played = 0; played < seconds; played += CappedDelta()) {
    show(played / seconds);
    co_await NextFrame();
  }
  show(1.f);
}

inline Routine CappedSeconds(float seconds) {
  return Over(seconds, [](float) {});
}

}  // namespace game
