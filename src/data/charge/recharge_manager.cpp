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
constexpr int64_t kBetweenRequests = 500;
constexpr int32_t kMostRequests = 50;  // after which an order is given up

struct PolledOrder {
  int32_t requests = 0;
  bool is_of_former_login = false;
};
PerLogin<std::map<int64_t, PolledOrder>> polled_orders;  // by order number

// What may be known of an order, added up.
enum OrderFact : int32_t {
  kOrderUnderWay = 1,  // the next login asks about it at length
  kOrderTaken = 2,     // by the SDK: each login asks once
  kOrderPaid = 4,      // as far as the reports tell
  kOrderAwaited = 8,   // the player was told that it takes longer
};
struct Order {
  bool Is(int32_t any_of) const { return (known & any_of) != 0; }

  int64_t number = 0;
  int32_t known = 0;
};

// Those that were handed over and have not been delivered yet, the newest last. The role remembers them on
// this device, and any report may be about them.
constexpr PreferEntry<std::string> kOrders{"Orders"};  // such as "77:3,78:0"
// A payment was reported at the title, or to a role that had none to expect.
constexpr PreferEntry<bool, PreferKey::Global> kIsReportLeft{"OrderReportLeft"};

std::vector<Order> OrdersIn(const PreferEntry<std::string>& entry) {
  std::vector<Order> orders;
  const std::string list = entry.Get();
  for (const std::string_view order : Split(list, ',', EmptyPieces::Dropped)) {
    const auto parts = Split(order, ':', EmptyPieces::Kept);
    const auto number = ParseNumber<int64_t>(parts.front());
    const auto known = parts.size() > 1 ? ParseNumber<int32_t>(parts[1]) : std::nullopt;
    if (number) orders.push_back({*number, known.value_or(0)});
  }
  return orders;
}
std::vector<Order> Orders() { return OrdersIn(kOrders); }

void Keep(const std::vector<Order>& orders) {
  std::string list;
  for (const auto& [number, known] : orders) list += Join(list.empty() ? "" : ",", number, ":", known);
  kOrders.Set(list);
}

bool Is(OrderFact known, int64_t number) {
  return std::ranges::any_of(Orders(),
                             [=](const Order& order) { return order.number == number && order.Is(known); });
}

// Adds to what is known of an order, which may be a new one.
void Note(int64_t number, int32_t known) {
  auto orders = Orders();
  auto order = std::ranges::find(orders, number, &Order::number);
  if (order == orders.end()) order = orders.insert(order, {.number = number});
  order->known |= known;
  Keep(orders);
}

void Forget(int64_t number, OrderFact known) {
  auto orders = Orders();
  const auto order = std::ranges::find(orders, number, &Order::number);
  if (order == orders.end()) return;
  order->known &= ~known;
  Keep(orders);
}

// Who has cancelled more payments than that will not finish the first of them.
void DropLongCancelled() {
  constexpr size_t kMost = 50;
  auto orders = Orders();
  const auto cancelled =
      std::ranges::find_if_not(orders, [](const Order& each) { return each.Is(kOrderPaid | kOrderAwaited); });
  if (orders.size() < kMost || cancelled == orders.end()) return;
  orders.erase(cancelled);
  Keep(orders);
}

// Earlier versions kept a list for each thing that is known.
void TakeOverFormerLists() {
  constexpr std::pair<std::string_view, int32_t> kLists[] = {{"OrdersHandedOver", 0},
                                                             {"OrdersUnderWay", kOrderUnderWay},
                                                             {"OrdersTaken", kOrderTaken},
                                                             {"OrdersPaid", kOrderPaid},
                                                             {"OrdersAwaited", kOrderAwaited}};
  for (const auto& [name, known] : kLists) {
    const PreferEntry<std::string> list{name};
    for (const Order& order : OrdersIn(list)) Note(order.number, known);
    list.Delete();
  }
}

// One that hasn't come by now gets another chance with the next login, in case its payment takes long.
void CountRequest() {
  constexpr int32_t kPatience = 20;  // requests, which most orders need less than
  for (auto& [order, polled] : *polled_orders) {
    if (++polled.requests == kPatience && Is(kOrderPaid, order)) RechargeManager::TellToWait(order);
  }
  std::erase_if(*polled_orders, [](const auto& entry) {
    const auto& [order, polled] = entry;
    const bool is_given_up = polled.requests >= kMostRequests;
    if (is_given_up && polled.is_of_former_login) Forget(order, kOrderUnderWay);
    return is_given_up;
  });
}

// One request for all orders, until none is left to ask about.
void AskAboutOrders() {
  if (polled_orders->empty()) return;
  List<Shared<ChargeNoInfo>> orders;
  for (const auto& [order, polled] : *polled_orders)
    orders.emplace_back(MakeShared<ChargeNoInfo>())->chargeNo = order;
  ChargeCGMessage::CG_Check_Charge_Status(orders);
  CountRequest();
  StartLoginTimer("CheckChargesStatus", kBetweenRequests, AskAboutOrders);
}

void AskAbout(OrderFact which, int32_t times) {
  for (const Order& order : Orders()) {
    if (order.Is(which)) polled_orders->try_emplace(order.number, kMostRequests - times, true);
  }
}

// The player was promised that they come by themselves, which may take the store hours.
void AskAboutAwaitedOrders() {
  constexpr int64_t kEvery = 60'000;
  if (std::ranges::none_of(Orders(), [](const Order& order) { return order.Is(kOrderAwaited); })) return;
  StartLoginTimer("AwaitedOrders", kEvery, [] {
    AskAbout(kOrderAwaited, 1);
    AskAboutOrders();
    AskAboutAwaitedOrders();
  });
}

void AskAboutFormerOrders() {
  TakeOverFormerLists();
  if (kIsReportLeft.Get()) {
    kIsReportLeft.Delete();
    RechargeManager::AskAboutAll();  // which leaves it again if there is nothing to ask about
  }
  AskAbout(kOrderUnderWay, kMostRequests);
  AskAbout(kOrderTaken, 1);  // the payment may have been reported while another role played
  StartLoginTimer("CheckChargesStatus", kBetweenRequests, AskAboutOrders);
  AskAboutAwaitedOrders();
}

void GC_Check_Charge_Status(const Shared<GC_Check_Charge_Status_Msg>& msg) {
  for (const auto& state : ItemsOf(msg->chargeNoStateInfoList)) {
    if (state->status != kOrderDelivered) continue;
    const bool was_awaited = RechargeManager::IsAwaited(state->chargeNo);
    polled_orders->erase(state->chargeNo);
    auto orders = Orders();
    std::erase_if(orders, [&](const Order& order) { return order.number == state->chargeNo; });
    Keep(orders);
    if (was_awaited) Toast("Pay_Arrived");
  }
}

const AnswerHandlers kOrderHandlers{GC_Check_Charge_Status};
const Registered<RoleFollower> kOrdersFollowRole{{.loaded = AskAboutFormerOrders}};

}  // namespace

void RechargeManager::HandOver(int64_t order) {
  DropLongCancelled();
  Note(order, 0);
}

void RechargeManager::Remember(int64_t order) { Note(order, kOrderTaken | kOrderUnderWay); }

void RechargeManager::AddOrder(int64_t order) {
  Note(order, kOrderPaid | kOrderUnderWay);
  if (polled_orders->insert_or_assign(order, PolledOrder()).second) AskAboutOrders();
}

int64_t RechargeManager::AskAboutAll() {
  const auto orders = Orders();
  int64_t newest = 0;
  for (const Order& order : orders) {
    if (polled_orders->insert_or_assign(order.number, PolledOrder()).second) newest = order.number;
    Note(order.number, kOrderUnderWay);
  }
  if (newest != 0) Note(newest, kOrderPaid);
  if (polled_orders->empty()) kIsReportLeft.Set(true);
  AskAboutOrders();
  return newest;
}

void RechargeManager::TellToWait(int64_t order) {
  if (IsAwaited(order)) return;
  Note(order, kOrderAwaited);
  MUtils::ShowNoticeWithoutCancel(TextOf("Pay_Wait"));
  AskAboutAwaitedOrders();
}

bool RechargeManager::IsAwaited(int64_t order) { return Is(kOrderAwaited, order); }

bool RechargeManager::EndWait(int64_t order) {
  const bool was_awaited = IsAwaited(order);
  if (was_awaited) Forget(order, kOrderAwaited);
  return was_awaited;
}

}  // namespace game
