#pragma once

#include <vector>

#include "engine/base/random.h"
#include "protocol/common.h"

namespace game {

// What the other cards after a fight of the new arena might have held, at these points. Empty without a row.
std::vector<Shared<RewardData>> makeRewardsFromArenaCardReward(int32_t integral, const RewardData& won,
                                                               Random& chance);

}  // namespace game
