#pragma once

#include "engine/base/math.h"

namespace game {

// The open campaign map, through its ScreenSlot.
class OpenMap {
 public:
  virtual ~OpenMap() = default;
  // Its details, which come to lie above what has opened since, are not there yet.
  virtual bool IsArriving() const = 0;
  // Where on the screen it has the furthest stage with stars left to win; zero without one.
  virtual Vec3 PlaceOfStageToWin() const = 0;
};

}  // namespace game
