#pragma once

#include <vector>

#include "data/beasts/god_beast_data_center.h"

namespace game::beasts {

using SoulList = std::vector<Shared<BeastSoulData>>;

// The best soul of each kind, strongest first; the one that is worn leads.
SoulList SoulsToChoose(const SoulList& owned, int32_t worn);
// What can still rise, in the order in which the player will care for it.
SoulList SoulsToCompound(const SoulList& owned);
// The soul to show once copies of this one have been compounded: itself while an odd one is left.
int32_t NextShown(const BeastSoulData& soul);
// Diamonds for the copies that are missing.
int64_t PriceOfMissing(const BeastSoulData& soul);

}  // namespace game::beasts
