#pragma once

#include "battle/view/figures.h"

namespace game::battle {

// The bars over a figure: health once it is hurt (always for bosses and the end point), and a monster's
// charge.
void DrawHpBars(StagePen& pen, const Figure& figure);

}  // namespace game::battle
