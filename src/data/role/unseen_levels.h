#pragma once

namespace game {

// Lets the city congratulate on the player's level, as if it had just been reached.
void BringLevelUpBack();

}  // namespace game
