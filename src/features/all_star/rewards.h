#pragma once

#include <vector>

#include "widgets/items/reward_list.h"

namespace game::all_star {

// The steps of the server's championship that have rewards of their own, as their table numbers them.
enum RewardStep : int32_t { kTopTen = 1, kTop32, kTop16, kKnockout };

// What the places of a step give.
std::vector<RewardLine> RewardsOf(int32_t step);
std::string PlaceName(int32_t place);  // what a place of the knockout is called: "Semi-finalist"

}  // namespace game::all_star
