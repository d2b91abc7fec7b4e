#pragma once

#include "battle/view/figures.h"

namespace game::battle {

struct BarLook {
  std::string_view fill;
  float width;
};
// `trailing` is the pale part that follows a loss. Both parts run from 0 to 1.
void DrawBar(StagePen& pen, const BarLook& look, Vec2 centre, float value, float trailing);

// The bars over a figure: health once it is hurt (always for bosses and the end point), and a monster's
// charge.
void DrawHpBars(StagePen& pen, const Figure& figure);

}  // namespace game::battle
