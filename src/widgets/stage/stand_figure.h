#pragma once

#include "widgets/stage/model.h"

namespace game {

// Stands the model there at that height, at rest. Model 0 leaves the place empty.
void StandFigure(UIModel& figure, int32_t modelID, float height);

}  // namespace game
