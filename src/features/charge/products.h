#pragma once

#include <vector>

#include "data/charge/charge_data_center.h"

namespace game::charge {

// A product of the recharge screen, with what the player has of it if it is a card.
struct RechargeItemData {
  ChargeDataCenter::Product product;
  Shared<MonthCardInfo> card;
};

// Who looks at the products.
struct Customer {
  int32_t vip = 0;
  bool in_review = false;  // then no cards are sold
  // Whether the cards for newcomers are offered, in place of the general ones.
  bool first_month = false, first_week = false;

  static Customer Player();
};
std::vector<RechargeItemData> ProductsFor(const Customer& customer);

// All that a card pays while it runs; 0 for one without an end.
int64_t GemsOf(const ChargeTemplateVO& card);

// The points at which the next VIP level begins, or the last one began.
struct VipGoal {
  int32_t level = 0, points = 0;
  bool reached = false;  // there is no higher level
};
VipGoal NextVipLevel(int32_t level);

}  // namespace game::charge
