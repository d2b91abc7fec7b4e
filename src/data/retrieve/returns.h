#pragma once

#include <cstdint>

#include "data/heroes/hero_data.h"

namespace game {

// What the player gets back for a hero, as the screens promise it: what he wears, and what his levels have
// cost. A reset also gives back the hero at level 1, and a rebirth his first form with materials.
Shared<RewardDataList> ReturnsOfReset(int64_t heroKey);  // null for an unknown hero
Shared<RewardDataList> ReturnsOfRebirth(int64_t heroKey);

}  // namespace game
