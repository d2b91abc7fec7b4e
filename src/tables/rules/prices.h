#pragma once

#include <cstdint>
#include <vector>

#include "tables/rules/shares.h"

namespace game {

struct PvPshopTemplateVO;

// What `count` goods cost after `bought` of them; a discount leaves a share of the price. Some goods get
// dearer with every few that are bought.
int64_t GoodsCost(const PvPshopTemplateVO& goods, int32_t count, int32_t bought = 0,
                  int32_t share = kWholeShare);
// How many a player of this VIP level may buy; -1 for any number.
int32_t GoodsLimit(const PvPshopTemplateVO& goods, int32_t vip);

// Purchases whose price depends on how many there were before.
struct PriceTiers {
  struct Tier {
    int32_t first, last, price;
  };
  std::vector<Tier> tiers;
  int32_t price_beyond = 0;  // of purchases that no tier names

  int64_t Cost(int32_t bought, int32_t count) const;
  int32_t Affordable(int32_t bought, int64_t money) const;
};
PriceTiers AllStarFightPrices();
PriceTiers AllStarInspirePrices();

// The price of the next fight against the world boss; where the table ends the last price stays.
int32_t WorldBossFightPrice(int32_t bought);

}  // namespace game
