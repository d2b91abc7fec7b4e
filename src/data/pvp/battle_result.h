#pragma once

#include <cstdint>

namespace game {

enum class EmBattleResultStatus : int32_t;

// Whether the result of a recorded fight is celebrated. The report of a cross-server match goes by who is
// in it, so a lost one may count as won.
bool IsCelebrated(EmBattleResultStatus status);

}  // namespace game
