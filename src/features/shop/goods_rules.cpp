/*
 * Works out an offer's discount in percent and the next VIP level that raises a purchase limit.
 */
#include "features/shop/public/goods_rules.h"
#include "engine/ui/label.h"

#include "tables/rows/shop.h"
#include "tables/rules/prices.h"

namespace game::shop {

int32_t DiscountOf(const ShopData& offer) {
  // The table's discount is the part still to be paid, in ten-thousandths: 8500 gives (10000 -
  // 8500) / 100 = 15 percent off.
  return offer.mallInfo && offer.mallInfo->isDiscount == 1 ? (10000 - offer.mallInfo->discount) / 100 : 0;
}

std::optional<VipGain> NextLimitGain(const PvPshopTemplateVO& goods, int32_t vip) {
  const int32_t now = GoodsLimit(goods, vip);
  const auto highest = static_cast<int32_t>(goods.vipLimits().size());
  // A negative current limit skips the search. With limits of 2 now, 2 at the next level and 5
  // after that, the result is the second level up and a gain of 3.
  for (int32_t level = vip + 1; now >= 0 && level <= highest; ++level) {
    if (const int32_t more = GoodsLimit(goods, level) - now; more > 0) return VipGain{level, more};
  }
  return std::nullopt;
}

}  // namespace game::shop
