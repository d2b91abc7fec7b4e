#pragma once

#include <optional>
#include <string>

#include "data/shop/shop_data_center.h"
#include "widgets/players/vip_privilege_tip.h"

namespace game::shop {

// What offers may ask of the player.
struct Buyer {
  int32_t vip = 0, level = 0, club_level = 0;
  int32_t arena_level = 0;  // the type of the highest arena's shop that is open to him
  int32_t arena_rank = 0;
  int32_t pvp_rank = 0;
  bool (*owns_hero)(int32_t) = nullptr;

  static Buyer Player();
};

struct GoodsState {
  enum class Sale { Open, SoldOut, Locked };
  Sale sale = Sale::Open;
  std::string note;  // how many are left, or what the player lacks
};
GoodsState StateOf(const Shared<ShopData>& offer, const Buyer& buyer);

// The percentage that the server has taken off the price; 0 for none.
int32_t DiscountOf(const ShopData& offer);

// The first VIP level above the player's at which more of these may be bought.
std::optional<VipGain> NextLimitGain(const PvPshopTemplateVO& goods, int32_t vip);

}  // namespace game::shop
