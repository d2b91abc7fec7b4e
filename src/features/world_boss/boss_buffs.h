#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "data/items/cost.h"

namespace game::world_boss {

// One kind of strength against the boss, at its present level.
struct BossBuff {
  int32_t id = 0;                    // of that level, which a purchase names
  int32_t share = 0, nextShare = 0;  // hundredths of a percent
  int32_t nextLevel = 0;             // 0 at the last one
  Cost price = {};                   // of the next level
};

// In the order of their kinds, whatever the server's is. Unknown ids are left out.
std::vector<BossBuff> BossBuffsOf(std::span<const int32_t> ids);

}  // namespace game::world_boss
