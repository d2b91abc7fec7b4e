#pragma once

#include "enums/modes.h"

namespace game::results {

// From the result of a replayed fight to the screen of its mode, or at least to the city.
void LeaveReplay(EmBattleResultStatus status);

}  // namespace game::results
