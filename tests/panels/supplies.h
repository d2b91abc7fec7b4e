#pragma once

#include <functional>

namespace game {

class RunningGame;

// The player takes what is free, collects what is ready and begins a study, each in its screen. After each
// deed `clear_sight` closes what has opened.
void UseUpWhatIsFree(RunningGame& game, const std::function<void()>& clear_sight);

}  // namespace game
