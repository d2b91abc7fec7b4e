#pragma once

#include <optional>

#include "data/shop/shop_data_center.h"
#include "widgets/players/vip_privilege_tip.h"

namespace game::shop {

// The percentage that the server has taken off the price; 0 for none.
int32_t DiscountOf(const ShopData& offer);

// The first VIP level above the player's at which more of these may be bought.
std::optional<VipGain> NextLimitGain(const PvPshopTemplateVO& goods, int32_t vip);

}  // namespace game::shop
