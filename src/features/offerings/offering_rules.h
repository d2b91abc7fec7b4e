#pragma once

#include <cstdint>
#include <vector>

#include "protocol/impress.h"

namespace game::offerings {

// The gold that an offering brings: shares are ten-thousandths, and each one made today adds `growth`.
int64_t OfferingGold(int32_t level_share, int32_t base, int32_t made, int32_t growth);

// How many sticks one draw takes.
int32_t SticksAtOnce(int32_t left, int32_t vip, int32_t vip_for_several);

using Sticks = std::vector<Shared<BallotBean>>;
Sticks LatestFirst(Sticks sticks);
Sticks DrawnLast(const Sticks& sticks, int32_t count);  // by the latest draw, in its order

}  // namespace game::offerings
