/*
 * Prices purchases that get dearer with their number, and limits how many are allowed. GoodsCost
 * computes from one goods row, while PriceTiers holds a table of ranges that TiersOf fills and
 * that Cost and Affordable walk in the same way. `bought` is the number already made, so the next
 * purchase is `bought` + 1.
 */
#include "tables/rules/prices.h"

#include <algorithm>
#include <limits>

#include "tables/rows/all_star.h"
#include "tables/rows/shop.h"
#include "tables/rows/world_boss.h"

namespace game {
namespace {

template <class Row>
PriceTiers TiersOf(int32_t csaConstantTemplateVO::*beyond) {
  PriceTiers prices;
  for (const Row& row : DataCenter<Row>::All()) {
    prices.tiers.push_back({row.buyNumUp, row.buyNumLower, row.price});
  }
  // The constants name the row whose price holds beyond the tiers; if either row is missing, that
  // price stays 0.
  const auto constants = csaConstantTemplateVODataCenter::GetTemplateVO(1, true);
  if (!constants) return prices;
  const auto last = DataCenter<Row>::GetTemplateVO((*constants).*beyond, true);
  if (last) prices.price_beyond = last->price;
  return prices;
}

// Both ends of a tier are included. The result points into `prices.tiers` and lasts only as long
// as that list is unchanged.
const PriceTiers::Tier* TierOf(const PriceTiers& prices, int32_t purchase) {
  const auto tier = std::ranges::find_if(
      prices.tiers, [=](auto& one) { return one.first <= purchase && purchase <= one.last; });
  return tier == prices.tiers.end() ? nullptr : &*tier;
}

}  // namespace

int64_t GoodsCost(const PvPshopTemplateVO& goods, int32_t count, int32_t bought, int32_t share) {
  constexpr int64_t kUnaffordable = std::numeric_limits<int64_t>::max();
  int64_t cost = 0;
  if (goods.isIncreasing == 1) {
    // Counts from 0: with a price of 100 that rises by 10 every 5, two goods after 4 cost 100 +
    // 110 = 210.
    for (int64_t number = bought; number < int64_t{bought} + count; ++number) {
      const int64_t steps = goods.increasingParameter == 0 ? 0 : number / goods.increasingParameter;
      const int64_t unit = goods.originalPrice + steps * goods.increasingPrice;
      if (__builtin_add_overflow(cost, unit, &cost)) return kUnaffordable;
    }
  } else {
    cost = int64_t{std::max(count, 0)} * goods.originalPrice;
  }
  // Multiplying before dividing keeps the fraction until the end: 210 at a share of 8000 gives
  // 168.
  return __builtin_mul_overflow(cost, share, &cost) ? kUnaffordable : cost / kWholeShare;
}

int32_t GoodsLimit(const PvPshopTemplateVO& goods, int32_t vip) {
  constexpr int32_t kNoLimit = 1;
  if (goods.shopModel == kNoLimit) return -1;
  if (vip == 0) return goods.purchaseQuantity;
  const auto limits = goods.vipLimits();
  // VIP 1 reads the first limit; a level past the list, or a negative one, may buy none.
  return vip > 0 && static_cast<size_t>(vip) <= limits.size() ? limits[static_cast<size_t>(vip - 1)] : 0;
}

int64_t PriceTiers::Cost(int32_t bought, int32_t count) const {
  int64_t cost = 0;
  while (count > 0) {
    const Tier* tier = TierOf(*this, bought + 1);
    if (!tier) return cost + int64_t{count} * price_beyond;
    // Take only what this tier has left. With 1 to 3 at 10, 4 to 5 at 20 and 50 beyond, 4
    // purchases after 2 cost 10 + 40 + 50 = 100.
    const int32_t here = std::min(count, tier->last - bought);
    cost += int64_t{here} * tier->price;
    bought += here;
    count -= here;
  }
  return cost;
}

int32_t PriceTiers::Affordable(int32_t bought, int64_t money) const {
  int64_t count = 0;
  while (const Tier* tier = TierOf(*this, bought + 1)) {
    const int64_t rest = tier->last - bought, cost = rest * tier->price;
    // The money ends within this tier. With the same tiers, 35 after 2 purchases pays one at 10
    // and one at 20, so 2.
    if (cost >= money) return static_cast<int32_t>(count + (tier->price > 0 ? money / tier->price : 0));
    count += rest;
    money -= cost;
    bought = tier->last;
  }
  // Without a price beyond the tiers nothing more is counted, which also avoids a division by
  // zero.
  if (price_beyond > 0) count += money / price_beyond;
  return static_cast<int32_t>(std::min<int64_t>(count, INT32_MAX));
}

PriceTiers AllStarFightPrices() {
  return TiersOf<csaBatNumTemplateVO>(&csaConstantTemplateVO::crossAllStarArenaBuyMaxId);
}
PriceTiers AllStarInspirePrices() {
  return TiersOf<csaInspireNumTemplateVO>(&csaConstantTemplateVO::inspireBuyMaxId);
}

int32_t WorldBossFightPrice(int32_t bought) {
  Ptr<const worldBossBuyFightTemplateVO> nearest;
  for (const worldBossBuyFightTemplateVO& row : worldBossBuyFightTemplateVODataCenter::All()) {
    // Row ids count fights from 1: after 3 fights row 4 applies, or the highest id below it.
    if (row.id >= 0 && row.id - 1 <= bought && (!nearest || row.id > nearest->id)) nearest = &row;
  }
  return nearest ? nearest->price : 0;
}

}  // namespace game
