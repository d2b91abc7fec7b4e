#pragma once

#include <cstdint>

namespace game {

struct BattleNormalSetVO;

// The percent of their hit points that monsters of the elite transcript have against a team of this power.
int32_t EliteHpPercent(int64_t power);

// The wave of an elite transcript battle, with what the mode has of its own.
BattleNormalSetVO EliteWave(const BattleNormalSetVO& wave);

}  // namespace game
