#pragma once

#include "data/labyrinth/grid_data.h"
#include "engine/base/signal.h"

namespace game::labyrinth {

// The map for the panels above it, through its ScreenSlot.
class Walk {
 public:
  virtual ~Walk() = default;
  // `there` runs once the marker stands on the cell; what keeps it from going is told the player.
  virtual void StepOnto(const Shared<GridData>& cell, Callback<> there) = 0;
  // The marker walks in sight, and what waits there begins by itself.
  virtual void WalkInto(const Shared<GridData>& cell) = 0;
};

}  // namespace game::labyrinth
