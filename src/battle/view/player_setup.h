#pragma once

#include "battle/sim/setup.h"

namespace game::battle {

// The signed-in player's fight against a wave, as the stores and the mode describe it.
BattleSetup PlayerSetup(int32_t waveId, BattleType type, Level level);

// A hero's attack in tower defence, with all additions.
int32_t TowerAttackOf(const HeroAttributeBean& hero);

// Remembers, for all waves of the level, where the hero of a post stands guard.
void SaveGuardPos(int32_t waveId, int32_t post, Vec3 position);

}  // namespace game::battle
