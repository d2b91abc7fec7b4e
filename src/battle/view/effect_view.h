#pragma once

#include "battle/view/figures.h"

namespace game::battle {

class EffectData;

// Effects are drawn in passes: rings below the figures, and glows apart because they blend differently.
enum class EffectPass { Ground, Glow, Air };

// Draws the effect if it belongs to the pass. Its motion follows from its sprite, its role and its age.
void DrawEffect(StagePen& pen, const Figures& figures, const EffectData& effect, EffectPass pass);

}  // namespace game::battle
