#pragma once

#include <string>

#include "data/shop/shop_data_center.h"

namespace game {

// What offers may ask of the player.
struct Buyer {
  int32_t vip = 0, level = 0, club_level = 0;
  int32_t arena_level = 0;  // the type of the highest arena's shop that is open to him
  int32_t arena_rank = 0;
  int32_t pvp_rank = 0;
  bool (*owns_hero)(int32_t) = nullptr;

  static Buyer Player();
};

// Whether an offer can be bought, and if not, why. Who shows it, who asks about it and who buys it follow
// this.
struct GoodsState {
  enum class Sale { Open, TooDear, SoldOut, Locked };
  Sale sale = Sale::Open;
  std::string note;              // for its cell: how many are left, or what the player lacks
  std::string_view notice = {};  // the key of what a purchase is refused with; empty for the note

  bool IsForSale() const { return sale == Sale::Open || sale == Sale::TooDear; }
};
GoodsState StateOf(const Shared<ShopData>& offer, const Buyer& buyer, int32_t count = 1);

}  // namespace game
