#pragma once

#include "battle/replay/fighter.h"

namespace game::replay {

// The effect of a show (an attack's or a skill's), which a skin may replace.
int32_t EffectOfShow(const Fighter& hero, int32_t showId, int32_t effectId);

// Whether the skill is that one, or one of its later levels.
bool IsSameSkill(int32_t skillId, int32_t originId);

}  // namespace game::replay
