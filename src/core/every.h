#pragma once

#include <functional>

#include "engine/scene/routine.h"

namespace game {

// Acts at once, and again after each pause, for as long as the routine runs:
//
//   StartRoutine(Every(40, [this] { AskForPage(); }), "follow");
inline Routine Every(double seconds, std::function<void()> act) {
  for (;;) {
    act();
    co_await Seconds(seconds);
  }
}

}  // namespace game
