#pragma once

#include "protocol/common.h"
#include "widgets/items/reward_list.h"

// The roulette: a wheel on which gems are shares of a pool that all players fill.
namespace game::wheels {

using Slots = List<Shared<RewardItemData>>;

// Whether this is a part of the pool, in hundredths of a percent, rather than a fixed amount.
bool IsPoolShare(const RewardItemData& slot);

// The slot that has paid the prize. Gems are a share of the pool as it was before, which other players move,
// too: the nearest share counts. -1 if there is none.
int SlotOf(const RewardItemData& prize, const Slots& slots, int64_t pool);

// What each slot holds, and how likely it is.
std::vector<RewardLine> ChancesOf(const Slots& slots);

}  // namespace game::wheels
