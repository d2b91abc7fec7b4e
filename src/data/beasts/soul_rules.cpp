/*
 * Picks and orders souls for choosing and compounding without changing them. Ranks are built as
 * pairs or tuples and sorted stably, so equal souls keep the order of the list passed in.
 */
#include "data/beasts/soul_rules.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "tables/rows/beasts.h"

namespace game::beasts {
namespace {

constexpr int32_t kKinds = 10;
constexpr int32_t kNeeded = GodBeastDataCenter::kSoulsToCompound;

// False sorts before true, so worn souls lead, then those with enough copies. After that come
// lower priority numbers, larger counts and lower levels.
auto CompoundOrder(const BeastSoulData& soul) {
  return std::tuple(!GodBeastDataCenter::IsBeastSoulEquiped(soul.Id()), soul.svrData->count < kNeeded,
                    soul.tmpl->priority, -soul.svrData->count, soul.tmpl->flagLv);
}

}  // namespace

SoulList SoulsToChoose(const SoulList& owned, int32_t worn) {
  // Indexed by kind from 1 to 10; place 0 stays null.
  std::array<Shared<BeastSoulData>, kKinds + 1> best;
  Shared<BeastSoulData> own;
  for (const auto& soul : owned) {
    if (soul->Id() == worn) own = soul;
    const int32_t kind = soul->tmpl->flagMold;
    if (kind < 1 || kind > kKinds) continue;
    // At equal levels the first one found stays.
    if (!best[kind] || soul->tmpl->flagLv > best[kind]->tmpl->flagLv) best[kind] = soul;
  }
  SoulList souls;
  for (const auto& soul : best) {
    // Skips the worn soul, which is put in front below. If a stronger one of its kind exists, both
    // are listed.
    if (soul && soul != own) souls.push_back(soul);
  }
  std::ranges::stable_sort(
      souls, {}, [](const auto& soul) { return std::pair(-soul->tmpl->flagLv, soul->tmpl->priority); });
  if (own) souls.insert(souls.begin(), own);
  return souls;
}

SoulList SoulsToCompound(const SoulList& owned) {
  SoulList souls;
  std::ranges::copy_if(owned, std::back_inserter(souls),
                       [](const auto& soul) { return soul->tmpl->flagLv < GodBeastDataCenter::MAX_SOUL_LV; });
  std::ranges::stable_sort(souls, {}, [](const auto& soul) { return CompoundOrder(*soul); });
  return souls;
}

int32_t NextShown(const BeastSoulData& soul) {
  const int32_t count = soul.svrData->count;
  // 7 copies leave 7 % 3 = 1, so the soul stays; 6 leave none and 2 are too few, so both go on to
  // the next id.
  return count > kNeeded && count % kNeeded != 0 ? soul.Id() : soul.Id() + 1;
}

int64_t PriceOfMissing(const BeastSoulData& soul) {
  // One copy at a buyItemCount of 50 costs 2 * 50 = 100; three or more cost 0. Widened before
  // multiplying so that the product can't overflow 32 bits.
  return int64_t{std::max(0, kNeeded - soul.svrData->count)} * soul.tmpl->buyItemCount;
}

}  // namespace game::beasts
