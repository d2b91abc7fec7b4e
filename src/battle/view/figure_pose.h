#pragma once

#include "battle/sim/effects/animation.h"
#include "widgets/pictures/puppet.h"

namespace game::battle {

// How a paper figure stands, facing right.
struct FigurePose {
  PuppetPose limbs;
  float hop = 0;      // scene units
  float lunge = 0;    // forwards
  float upright = 1;  // 0: folded flat
};

// The pose `seconds` into a clip. `idleTime` runs on across clips, so that breathing does not jump.
FigurePose PoseOf(const AnimationController::State& clip, float seconds, float idleTime);

}  // namespace game::battle
