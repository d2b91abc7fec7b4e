#pragma once

#include <string>
#include <vector>

#include "data/items/cost.h"
#include "data/ladder/ladder_data_center.h"
#include "tables/rows/rankings.h"
#include "widgets/items/reward_list.h"

// The ladder: a week of matches that lead from one dan to the next.
namespace game::ladder {

// Of the next refresh of the rivals, after so many today. The first ones are free.
int32_t FreeRefreshes(int32_t used);
Cost RefreshCost(int32_t used);

std::string DanName(int32_t points);
std::string OwnStanding();  // the player's dan, with his place if he has one

// The rewards of a kind. Their entries are the store's.
std::vector<RewardLine> RewardsOf(LadderMatchRewardData::Type type);
Rewards RewardsOfDan(int32_t dan);

}  // namespace game::ladder
