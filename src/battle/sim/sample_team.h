#pragma once

#include <cstdint>

#include "battle/sim/setup.h"

namespace game::battle {

inline constexpr int64_t kSampleRoleKey = 1;

// A hero without equipment who has all skills of its row. Throws GameError for an id without rows.
HeroEntry SampleHero(int32_t heroId, int32_t level, int64_t key);

// A fight that needs no login: the wave, with a team that has grown enough for it.
BattleSetup SampleSetup(int32_t waveId, Level level, uint64_t seed);

}  // namespace game::battle
