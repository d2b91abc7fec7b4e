#pragma once

#include "data/heroes/hero_data.h"

namespace game {
class UIModel;
}

namespace game::campaign {

// Stands the model there at that height, at rest. Model 0 leaves the place empty.
void StandFigure(UIModel& figure, int32_t modelID, float height);
// The heroes of the idle formation; while it has none, those of the campaign's.
HeroList IdleTeam();

}  // namespace game::campaign
