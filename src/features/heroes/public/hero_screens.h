#pragma once

#include <cstdint>

#include "data/heroes/hero_data.h"

namespace game::heroes {

// An owned hero, with the tabs on which it grows.
void OpenInfo(int64_t heroKey);

// The read-only card of any hero: from the tables alone, or from a record.
void ShowCard(int32_t heroId, int32_t level = 1, int32_t step = 0);
void ShowCard(const Shared<HeroAttributeBean>& record);

// The image of a rarity's line; 0 for an unknown rarity.
constexpr int32_t GetLineImageId(int32_t rarity) { return rarity >= 0 && rarity <= 4 ? 9001191 + rarity : 0; }

}  // namespace game::heroes
