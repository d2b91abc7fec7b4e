#pragma once

#include "battle/view/level_info.h"
#include "battle/view/stage_pen.h"

namespace game::battle {

void PreloadScenery(StageArt& art, const LevelInfo& level);
// The sky, the table and the board.
void DrawGround(StagePen& pen, const LevelInfo& level);
// The lamp's glow and the vignette, over everything that stands.
void DrawLight(StagePen& pen);

}  // namespace game::battle
