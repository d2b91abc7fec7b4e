#pragma once

#include <cstdint>

#include "engine/base/shared.h"

// Gifts that the operators set up while the game runs, each under a key of its own.
namespace game {

void RequestOperatorGifts(const List<int64_t>& keys);  // those that there are now
// Whether one is on sale that the player has not been shown.
bool IsPopGmGift();
void MarkGmGiftsShown();

}  // namespace game
