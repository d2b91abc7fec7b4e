/*
 * Works out which slot of the wheel a paid prize belongs to, and turns the slots into lines for
 * the list of chances. Both rest on IsPoolShare, which decides whether a slot's count is a fixed
 * amount or a share of the pool.
 */
#include "features/wheels/roulette.h"

#include <algorithm>
#include <cstdlib>

#include "enums/items.h"
#include "shell/percent.h"
#include "shell/texts.h"

// The wheel whose gems are shares of a common pool: what it pays, and how likely.
namespace game::wheels {

bool IsPoolShare(const RewardItemData& slot) { return EItemType{slot.rewardKind} == EItemType::Diamond; }

int SlotOf(const RewardItemData& prize, const Slots& slots, int64_t pool) {
  constexpr int64_t kWholePool = 10'000;  // shares are hundredths of a percent
  int found = -1;
  int64_t nearest = 0;
  for (int i = 0; i < std::ssize(slots); ++i) {
    const RewardItemData& slot = *slots[static_cast<size_t>(i)];
    if (slot.rewardKind != prize.rewardKind || slot.rewardId != prize.rewardId) continue;
    // With a pool of 50,000, a share of 250 pays 50,000 * 250 / 10,000 = 1,250. The division drops
    // fractions.
    const int64_t pays = IsPoolShare(slot) ? pool * slot.rewardCount / kWholePool : slot.rewardCount;
    const int64_t distance = std::abs(pays - prize.rewardCount);
    // A fixed amount must match exactly; for a share the distance is only compared.
    if (distance != 0 && !IsPoolShare(slot)) continue;
    // On a tie the earlier slot stays.
    if (found >= 0 && distance >= nearest) continue;
    found = i;
    nearest = distance;
  }
  return found;
}

std::vector<RewardLine> ChancesOf(const Slots& slots) {
  std::vector<RewardLine> lines;
  for (const auto& slot : slots) {
    const std::string chance = PercentText(slot->pfr);
    const std::string title = IsPoolShare(*slot) ? TextOf("Roulette_ShareChance", chance,
                                                          Format("{0:0.##}", slot->rewardCount / 100.0))
                                                 : chance;
    // A share is listed with a count of 0, since its size is already in the title: 250 reads as
    // 2.5 there.
    lines.push_back(
        {.title = title,
         .rewards = {{slot->rewardKind, slot->rewardId, IsPoolShare(*slot) ? 0 : slot->rewardCount}}});
  }
  return lines;
}

}  // namespace game::wheels
