#pragma once

#include "engine/base/signal.h"
#include "engine/base/singular.h"

namespace game {

// What the system does to the whole program.
struct AppEvents : Singular<AppEvents> {
  Signal<bool> paused;   // sent to the background, and back
  Signal<bool> focused;  // the window got the keys, or lost them
  Signal<> quitting;
  Signal<> speakersChanged;  // some were plugged in or out
};

}  // namespace game
