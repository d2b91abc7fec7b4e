#pragma once

namespace game {

// For a pop-up that would cover what the player has just received: calls `next` once he has seen it, or at
// once if there is nothing.
void AfterRewards(void (*next)());

// Whether a window with rewards is open, or about to be.
bool AreRewardsShown();

}  // namespace game
