#pragma once

#include <vector>

#include "widgets/items/reward_list.h"

namespace game::all_star {

enum RewardStep : int32_t { kTopTen = 1, kTop32, kTop16, kKnockout };

// What the places of a step of the championship give.
std::vector<RewardLine> RewardsOf(int32_t step);
std::string PlaceName(int32_t place);  // of the knockout

}  // namespace game::all_star
