#pragma once

#include <cstdint>
#include <span>

#include "engine/base/shared.h"

namespace game {

struct ChargeStateInfo;

// Asks the server about paid orders until it has delivered them. An order that is under way when the login
// ends is asked about once its role is back, also after a restart.
class RechargeManager {
 public:
  static constexpr float CHECK_ORDER_STATUS_INTERVAL = 0.5f;  // seconds
  static constexpr int32_t RESEND_ORDER_TIMES_INTERVAL = 50;  // requests, after which an order is given up

  static void Remember(int64_t order);  // one that the player may pay from now on
  static void AddOrder(int64_t order);  // asks at once, unless the order is being polled already
  static void CheckChargesStatus();     // one request for all orders
  static void UpdateOrderStatus(std::span<const Shared<ChargeStateInfo>> ods);
};

}  // namespace game
