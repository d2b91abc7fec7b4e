#pragma once

#include <cstdint>

namespace game::recruit {

// Draws may bring a gift of the house, which is shown once the player has seen their result.
void ShowNewHouseGifts();

// Draws one hero from a pool for its item, and shows him, even if the screen that asks closes meanwhile.
void DrawOnce(int32_t pool);

}  // namespace game::recruit
