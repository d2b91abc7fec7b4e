#pragma once

#include <string>

#include "protocol/climb.h"
#include "shell/amount.h"
#include "tables/rows/infinite_tower.h"

namespace game {
enum class EmHeroAttributes : int32_t;
}

// The infinite tower is climbed floor by floor. Each has three guards, who are fought at a difficulty of the
// player's choice; it is the number of stars that a victory brings.
namespace game::infinite_tower {

constexpr int32_t kRuns = 1;  // the lastresult of a climb that goes on
constexpr int32_t kGuards = 3, kHardest = 3, kStarsForTier = 3;
constexpr size_t kPaidRewardsOfTier = 2;

// The difficulties of a guard are numbered from 1.
Ptr<const EndlessDekaronTemplateVO> StageOf(int32_t floor, int32_t guard, int32_t difficulty);
bool IsHighest(int32_t floor);
bool IsNewClimb();  // in which nobody has been fought yet
int32_t SumOf(const Shared<List<Shared<PassStar>>>& stars);

// The tower numbers attributes in an order of its own.
EmHeroAttributes AttributeOf(int32_t towerType);
std::string PercentOf(int32_t hundredths);     // "+1.5%"
std::string TextOfBonus(const AddAtt& bonus);  // "Attack +1.5%"

// What a sweep from this guard on brings for the floor's tiers, when `before` stars were won there before.
struct SweptTiers {
  Amount first, second;
};
SweptTiers TiersOfSweep(int32_t floor, int32_t guard, int32_t before);

}  // namespace game::infinite_tower
