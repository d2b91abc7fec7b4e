#include "data/charge/recharge_manager.h"

#include <map>

#include "core/lifetime.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "protocol/answers.h"
#include "protocol/charge.h"

namespace game {
namespace {

constexpr int32_t kOrderDelivered = 1;  // a `status`

PerLogin<std::map<int64_t, int32_t>> polled_orders;  // order number -> requests sent

void UpdateSendTimes() {
  for (auto& [order, requests] : *polled_orders) ++requests;
  std::erase_if(*polled_orders, [](const auto& order) {
    return order.second >= RechargeManager::RESEND_ORDER_TIMES_INTERVAL;
  });
}

void GC_Check_Charge_Status(const Shared<GC_Check_Charge_Status_Msg>& msg) {
  RechargeManager::UpdateOrderStatus(ItemsOf(msg->chargeNoStateInfoList));
}

const AnswerHandlers kOrderHandlers{GC_Check_Charge_Status};

}  // namespace

void RechargeManager::AddOrder(int64_t order) {
  if (polled_orders->try_emplace(order).second) CheckChargesStatus();
}

void RechargeManager::CheckChargesStatus() {
  if (polled_orders->empty()) return;
  List<Shared<ChargeNoInfo>> orders;
  for (const auto& [order, requests] : *polled_orders)
    orders.emplace_back(MakeShared<ChargeNoInfo>())->chargeNo = order;
  ChargeCGMessage::CG_Check_Charge_Status(orders);
  UpdateSendTimes();
  StartLoginTimer("CheckChargesStatus", static_cast<int64_t>(CHECK_ORDER_STATUS_INTERVAL * 1000),
                  CheckChargesStatus);
}

void RechargeManager::UpdateOrderStatus(std::span<const Shared<ChargeStateInfo>> ods) {
  for (const auto& order : ods) {
    if (order->status == kOrderDelivered) polled_orders->erase(order->chargeNo);
  }
}

}  // namespace game
