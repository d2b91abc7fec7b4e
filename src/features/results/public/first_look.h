#pragma once

#include "engine/scene/world.h"

namespace game::results {

// The first second of a result that opens over a fight: whoever meant to skip the fight taps too late, and
// shall not close it unseen.
class FirstLook {
 public:
  void Begin() { end_ = Now() + 1; }
  bool IsOver() const { return Now() >= end_; }

 private:
  static double Now() { return World::Current().Clock().real_time; }

  double end_ = 0;
};

}  // namespace game::results
