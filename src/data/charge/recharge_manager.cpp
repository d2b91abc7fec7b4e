#include "data/charge/recharge_manager.h"

#include <algorithm>
#include <map>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/role/role_follower.h"
#include "engine/text.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/answers.h"
#include "protocol/charge.h"
#include "shell/notices.h"
#include "shell/toast.h"

namespace game {
namespace {

constexpr int32_t kOrderDelivered = 1;  // a `status`

struct PolledOrder {
  int32_t requests = 0;
  bool is_of_former_login = false;
};
PerLogin<std::map<int64_t, PolledOrder>> polled_orders;  // by order number

// Orders that the role remembers on this device, the newest last.
class KeptOrders {
 public:
  constexpr explicit KeptOrders(std::string_view name) : entry_(name) {}

  std::vector<int64_t> All() const {
    const std::string list = entry_.Get();
    std::vector<int64_t> orders;
    for (const std::string_view order : Split(list, ',', EmptyPieces::Dropped)) {
      if (const auto number = ParseNumber<int64_t>(order)) orders.push_back(*number);
    }
    return orders;
  }
  bool Has(int64_t order) const { return std::ranges::count(All(), order) > 0; }
  // Both tell whether that has changed anything.
  bool Add(int64_t order) const {
    constexpr size_t kMost = 50;  // who has cancelled more payments will not finish the first of them
    if (Has(order)) return false;
    auto orders = All();
    orders.push_back(order);
    if (orders.size() > kMost) orders.erase(orders.begin());
    Keep(orders);
    return true;
  }
  bool Drop(int64_t order) const {
    auto orders = All();
    if (std::erase(orders, order) == 0) return false;
    Keep(orders);
    return true;
  }

 private:
  void Keep(const std::vector<int64_t>& orders) const {
    std::string list;
    for (const int64_t order : orders) list += Join(list.empty() ? "" : ",", order);
    entry_.Set(list);
  }

  PreferEntry<std::string> entry_;  // "," between them
};

// None of these has been delivered yet.
constexpr KeptOrders kUnderWay{"OrdersUnderWay"};      // the next login asks about them
constexpr KeptOrders kHandedOver{"OrdersHandedOver"};  // any report may be about them
constexpr KeptOrders kTaken{"OrdersTaken"};            // by the SDK: each login asks once
constexpr KeptOrders kPaidOrders{"OrdersPaid"};        // as far as the reports tell
constexpr KeptOrders kAwaited{"OrdersAwaited"};        // the player knows that they take longer
// A payment was reported at the title, or to a role that had none to expect.
constexpr PreferEntry<bool, PreferKey::Global> kIsReportLeft{"OrderReportLeft"};

// One that hasn't come by now gets another chance with the next login, in case its payment takes long.
void UpdateSendTimes() {
  constexpr int32_t kPatience = 20;  // requests, which most orders need less than
  for (auto& [order, polled] : *polled_orders) {
    if (++polled.requests == kPatience && kPaidOrders.Has(order)) RechargeManager::TellToWait(order);
  }
  std::erase_if(*polled_orders, [](const auto& entry) {
    const auto& [order, polled] = entry;
    const bool is_given_up = polled.requests >= RechargeManager::RESEND_ORDER_TIMES_INTERVAL;
    if (is_given_up && polled.is_of_former_login) kUnderWay.Drop(order);
    return is_given_up;
  });
}

void AskAboutOrdersSoon() {
  StartLoginTimer("CheckChargesStatus",
                  static_cast<int64_t>(RechargeManager::CHECK_ORDER_STATUS_INTERVAL * 1000),
                  RechargeManager::CheckChargesStatus);
}

void AskOnceAbout(const KeptOrders& orders) {
  constexpr int32_t kOnlyOneLeft = RechargeManager::RESEND_ORDER_TIMES_INTERVAL - 1;
  for (const int64_t order : orders.All()) polled_orders->try_emplace(order, kOnlyOneLeft, true);
}

// The player was promised that they come by themselves, which may take the store hours.
void AskAboutAwaitedOrders() {
  constexpr int64_t kEvery = 60'000;
  if (kAwaited.All().empty()) return;
  StartLoginTimer("AwaitedOrders", kEvery, [] {
    AskOnceAbout(kAwaited);
    RechargeManager::CheckChargesStatus();
    AskAboutAwaitedOrders();
  });
}

void AskAboutFormerOrders() {
  if (kIsReportLeft.Get()) {
    kIsReportLeft.Delete();
    RechargeManager::AskAboutAll();  // which leaves it again if there is nothing to ask about
  }
  for (const int64_t order : kUnderWay.All()) polled_orders->try_emplace(order, 0, true);
  AskOnceAbout(kTaken);  // the payment may have been reported while another role played
  if (!polled_orders->empty()) AskAboutOrdersSoon();
  AskAboutAwaitedOrders();
}

void GC_Check_Charge_Status(const Shared<GC_Check_Charge_Status_Msg>& msg) {
  RechargeManager::UpdateOrderStatus(ItemsOf(msg->chargeNoStateInfoList));
}

const AnswerHandlers kOrderHandlers{GC_Check_Charge_Status};
const Registered<RoleFollower> kOrdersFollowRole{{.loaded = AskAboutFormerOrders}};

}  // namespace

void RechargeManager::HandOver(int64_t order) { kHandedOver.Add(order); }

void RechargeManager::Remember(int64_t order) {
  kUnderWay.Add(order);
  kTaken.Add(order);
}

void RechargeManager::AddOrder(int64_t order) {
  kUnderWay.Add(order);
  kPaidOrders.Add(order);
  if (polled_orders->insert_or_assign(order, PolledOrder()).second) CheckChargesStatus();
}

int64_t RechargeManager::AskAboutAll() {
  int64_t newest = 0;
  for (const int64_t order : kHandedOver.All()) {
    if (!polled_orders->contains(order)) newest = order;
    kUnderWay.Add(order);
  }
  if (newest != 0) kPaidOrders.Add(newest);
  for (const int64_t order : kUnderWay.All()) polled_orders->insert_or_assign(order, PolledOrder());
  if (polled_orders->empty()) kIsReportLeft.Set(true);
  CheckChargesStatus();
  return newest;
}

void RechargeManager::TellToWait(int64_t order) {
  if (!kAwaited.Add(order)) return;
  MUtils::ShowNoticeWithoutCancel(TextOf("Pay_Wait"));
  AskAboutAwaitedOrders();
}

bool RechargeManager::IsAwaited(int64_t order) { return kAwaited.Has(order); }

bool RechargeManager::EndWait(int64_t order) { return kAwaited.Drop(order); }

void RechargeManager::CheckChargesStatus() {
  if (polled_orders->empty()) return;
  List<Shared<ChargeNoInfo>> orders;
  for (const auto& [order, polled] : *polled_orders)
    orders.emplace_back(MakeShared<ChargeNoInfo>())->chargeNo = order;
  ChargeCGMessage::CG_Check_Charge_Status(orders);
  UpdateSendTimes();
  AskAboutOrdersSoon();
}

void RechargeManager::UpdateOrderStatus(std::span<const Shared<ChargeStateInfo>> ods) {
  for (const auto& order : ods) {
    if (order->status != kOrderDelivered) continue;
    polled_orders->erase(order->chargeNo);
    for (const KeptOrders& orders : {kUnderWay, kHandedOver, kTaken, kPaidOrders})
      orders.Drop(order->chargeNo);
    if (kAwaited.Drop(order->chargeNo)) Toast("Pay_Arrived");
  }
}

}  // namespace game
