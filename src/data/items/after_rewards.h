#pragma once

#include "engine/scene/routine.h"

namespace game {

// For a pop-up that would cover what the player has just received: calls `next` once he has seen it, or in
// the next frame if there is nothing.
void AfterRewards(void (*next)());

// Whether a window with rewards is open, or about to be.
bool AreRewardsShown();

// For what celebrates a change: waits for the notice of the rewards that come with it, and until the player
// has seen them.
Routine RewardsSeen();

// While it lives, rewards wait, as they would give away what is still being played.
class RewardsHeld {
 public:
  RewardsHeld();
  ~RewardsHeld();
  RewardsHeld(const RewardsHeld&) = delete;
  RewardsHeld& operator=(const RewardsHeld&) = delete;
};

}  // namespace game
