/*
 * Works out which item pays for draws and how many it takes, and falls back to diamonds when the
 * player holds too few.
 */
#include "features/wish_draws/prices.h"

#include "core/numbers.h"
#include "enums/items.h"
#include "tables/rows/wish_draws.h"

// What draws from the wishing tree's board cost.
namespace game::wish_draws {
namespace {

// "kind|id|count"
Cost ItemsFor(std::string_view text) {
  // The kind in parts[0] is ignored: "1|201|10" gives 10 of normal item 201.
  const auto parts = MUtils::SplitToIntList(text, "|");
  return parts.size() < 3 ? Cost() : Cost(EItemType::NormalItem, parts[1], parts[2]);
}

}  // namespace

int32_t DrawItem(const vowConstantTemplateVO& rules) { return ItemsFor(rules.oneDraw).id; }

Cost PriceOfDraws(const vowConstantTemplateVO& rules, int32_t times, int64_t held) {
  // Any number but 1 takes the text for ten, while diamonds grow with times.
  const Cost items = ItemsFor(times == 1 ? rules.oneDraw : rules.tenDraw);
  if (items.count > 0 && held >= items.count) return items;
  return {EItemType::Diamond, 0, int64_t{rules.payDiamond} * times};
}

}  // namespace game::wish_draws
