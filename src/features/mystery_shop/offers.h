#pragma once

#include <cstdint>

#include "data/items/cost.h"
#include "engine/base/shared.h"

// What the mystery shop and the black market sell.
namespace game::mystery_shop {

// The page's tabs. The black market is only sometimes in town.
enum class Market : int32_t { Mystery, Black };

struct Offer : Record {
  int32_t id = 0;  // a row of its market's goods
  bool isBought = false, isRecommended = false;
  Amount goods;
  Cost price;
  int64_t formerPrice = 0;  // 0: not told
  int32_t discount = 0;     // percent
  int32_t neededHero = 0;   // whom the player must own; 0: nobody
};

// Null for goods that the table lacks.
Shared<Offer> OfferOf(Market market, int32_t id, bool is_bought);

// What other goods cost: nothing while free refreshes are left, then the item, and without one money.
Cost RefreshCost(Market market, int32_t free);
int32_t FreeRefreshes(Market market);  // at most, by the player's VIP level

}  // namespace game::mystery_shop
