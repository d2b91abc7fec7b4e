#pragma once

namespace game::recruit {

// Draws may bring a gift of the house, which is shown once the player has seen their result.
void ShowNewHouseGifts();

}  // namespace game::recruit
