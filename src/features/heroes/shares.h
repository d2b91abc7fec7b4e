#pragma once

#include <cstdint>
#include <vector>

#include "data/heroes/hero_data.h"

namespace game::heroes {

// Ten-thousandths of one of a hero's own values, which are added to it.
struct Share {
  int32_t attribute = 0;
  int64_t value = 0;
};
// Those that grow with the hero's level: from what it wears, its bonds, the companions and the great beast.
std::vector<Share> SharesOf(const HeroData& hero);

}  // namespace game::heroes
