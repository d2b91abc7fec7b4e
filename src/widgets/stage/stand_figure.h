#pragma once

#include "widgets/stage/model.h"

namespace game {

// Stands the model there at that height, at rest. Model 0 leaves the place empty.
void StandFigure(UIModel& figure, int32_t modelID, float height);
// A hero without a costume, as large as the layout says. Hero 0 leaves the place empty.
void StandHero(UIModel& figure, int32_t heroID);

}  // namespace game
