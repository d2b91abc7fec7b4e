/*
 * Pure calculations that keep no state: they work on numbers and on copies of the stick lists.
 */
#include "features/offerings/offering_rules.h"

#include <algorithm>

// What an offering brings, and how many fortune sticks the player draws at once.
namespace game::offerings {

int64_t OfferingGold(int32_t level_share, int32_t base, int32_t made, int32_t growth) {
  constexpr float kWhole = 10000;
  // Share 15000, base 1000, 2 made and growth 1250 give 1.5 * 1000 * 1.25 = 1875; fractions are
  // cut off.
  return static_cast<int64_t>(static_cast<float>(level_share) / kWhole * static_cast<float>(base) *
                              (static_cast<float>(made * growth) / kWhole + 1));
}

int32_t SticksAtOnce(int32_t left, int32_t vip, int32_t vip_for_several) {
  constexpr int32_t kSeveral = 5;
  return std::clamp(left, 0, vip < vip_for_several ? 1 : kSeveral);
}

Sticks LatestFirst(Sticks sticks) {
  std::ranges::stable_sort(sticks, std::greater(), [](const auto& stick) { return stick->time; });
  return sticks;
}

Sticks DrawnLast(const Sticks& sticks, int32_t count) {
  Sticks drawn = LatestFirst(sticks);
  // A negative count becomes 0. Times 1, 2, 3 with count 2 give 3, 2, then reversed 2, 3.
  drawn.resize(std::min<size_t>(drawn.size(), static_cast<size_t>(std::max(count, 0))));
  std::ranges::reverse(drawn);
  return drawn;
}

}  // namespace game::offerings
