#pragma once

#include <string>
#include <vector>

#include "data/items/cost.h"
#include "data/ladder/ladder_data_center.h"
#include "widgets/items/reward_list.h"

// The ladder: a week of matches, whose points lead from one rank to the next. A rank is called a dan.
namespace game::ladder {

// How many more times other rivals are free today, after `used` times. Below 0, it counts the paid ones.
int32_t FreeRefreshes(int32_t used);
Cost RefreshCost(int32_t used);  // of the next time

std::string DanName(int32_t points);
std::string OwnStanding();  // the player's dan, with his place if he has one

// The rewards of a kind. Their entries are the store's.
std::vector<RewardLine> RewardsOf(LadderMatchRewardData::Type type);
Rewards RewardsOfDan(int32_t dan);

}  // namespace game::ladder
