/*
 * Compares prices with what the player owns. Lacking does the arithmetic, on which Enough and
 * Check rest; lists of costs are merged first and then judged one by one.
 */
#include "data/items/cost.h"

#include <algorithm>
#include <limits>

#include "data/items/item_tips.h"
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "shell/script_entries.h"

namespace game {
namespace {

// A script may count what no view does.
const ScriptEntry kOwnedEntry("ILRShopUtil", "GetCostOwnNum", [](const Args& args) -> Value {
  return OwnedCount(args.at(0).As<int32_t>(), args.at(1).As<int32_t>());
});

}  // namespace

Cost Cost::Times(int64_t quantity) const {
  Cost total = *this;
  // A wrapped product could turn negative, which Lacking would take for free.
  if (__builtin_mul_overflow(count, quantity, &total.count))
    total.count = std::numeric_limits<int64_t>::max();
  return total;
}

int64_t Cost::Owned() const {
  // Kinds that no view counts are left to the script entry, answered above by OwnedCount.
  if (const auto owned = OwnedAs(OwnedView::Any, kind, id)) return *owned;
  return ILRContext::CallStaticFunc<int64_t>("ILRShopUtil", "GetCostOwnNum",
                                             {static_cast<int32_t>(kind), id});
}

int64_t Cost::Lacking() const {
  // A debt counts as owning 0: at -20, a price of 500 lacks 500, not 520.
  return count > 0 ? std::max<int64_t>(count - std::max<int64_t>(Owned(), 0), 0) : 0;
}

void Cost::ShowOrigin() const { MUtils::ShowItemSources(kind, id); }

bool Cost::Check() const {
  if (Enough()) return true;
  ShowOrigin();
  return false;
}

bool Enough(const std::vector<Amount>& costs) {
  return std::ranges::all_of(Rewards(costs).Merged(), [](const Cost& cost) { return cost.Enough(); });
}

bool CheckCosts(const std::vector<Amount>& costs) {
  // Stops at the first thing lacking, so only one source screen opens.
  return std::ranges::all_of(Rewards(costs).Merged(), [](const Cost& cost) { return cost.Check(); });
}

}  // namespace game
