#pragma once

#include <cstdint>
#include <vector>

#include "data/items/rewards.h"
#include "data/talents/equip_gifts_data_center.h"

// The sums behind the equipment's talents, and behind taking equipment apart.
namespace game::talents {

// How many of a thing that saves `each` milliseconds end a study that has `left` to go.
int64_t SpeedUpsFor(int64_t left, int64_t each);

using Pieces = std::vector<EquipGiftsPackEquipData>;

// What decomposing these gives for certain, each thing once.
Rewards CertainReturns(const Pieces& pieces);

// Each stack once, with the number of its pieces.
Shared<List<Shared<EquipResolveData>>> DecomposeOrder(const Pieces& pieces);

}  // namespace game::talents
