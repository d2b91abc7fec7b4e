/*
 * Follows recharge orders from the moment they are added until the server reports their delivery,
 * across logouts, role changes and the lists of earlier versions. Report plays the server's answer
 * for one order, and LastAskedOrders decodes the last request, so the tests can compare both the
 * number of requests and the orders named in them. Time moves only through Pass.
 */
#include "protocol/charge.h"
#include "data/charge/charge_data_center.h"
#include "data/charge/recharge_manager.h"
#include "framework/prefs/player_prefer_entries.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

struct RechargeOrdersTest : ModeTest {
  void Report(int64_t order, bool delivered) {
    Receive<GC_Check_Charge_Status_Msg>([=](auto& answer) {
      ChargeStateInfo& entry = Add(answer.chargeNoStateInfoList);
      entry.chargeNo = order;
      entry.status = delivered;
    });
  }
  std::vector<int64_t> LastAskedOrders() {
    WireReader reader(requests.last_body);
    // The parentheses make a list of as many zeros as the request announces. Braces would make a
    // list with that number as its single element.
    std::vector<int64_t> orders(reader.Read<int32_t>());
    for (int64_t& order : orders) {
      order = reader.Read<int64_t>();
      // Has to be read although it is not used, or the next order would start two bytes too early.
      reader.Read<int16_t>();  // the record's optional block
    }
    return orders;
  }
};

TEST_F(RechargeOrdersTest, AreAskedAboutTogetherUntilEachIsDelivered) {
  // The repeated 8 sends nothing, hence two requests for three calls.
  for (const int64_t order : {7, 8, 8}) RechargeManager::AddOrder(order);
  EXPECT_THAT(requests.Take(), SizeIs(2));
  EXPECT_THAT(LastAskedOrders(), ElementsAre(7, 8));

  Report(7, true);
  Report(8, false);
  // Nobody added this order, and the answer must not bring it into the list.
  Report(9, true);
  Pass(700);
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Check_Charge_Status"));
  EXPECT_THAT(LastAskedOrders(), ElementsAre(8));

  Report(8, true);
  Pass(2000);
  EXPECT_THAT(requests.Take(), IsEmpty());
}

TEST_F(RechargeOrdersTest, RestAfterFiftyRequestsAndWithTheLogin) {
  RechargeManager::AddOrder(7);
  // A minute leaves time for far more than 50 requests, so the count is a limit and not the end of
  // the wait.
  Pass(60'000);
  EXPECT_THAT(requests.Take(), SizeIs(50));

  RechargeManager::AddOrder(8);
  requests.Take();
  LogOut();
  Pass(2000);
  EXPECT_THAT(requests.Take(), IsEmpty());
}

TEST_F(RechargeOrdersTest, AreAskedAboutAgainOnceTheirRoleIsBack) {
  for (const int64_t order : {7, 8}) RechargeManager::AddOrder(order);
  Report(7, true);
  LogOut();
  // While another role is logged in, the orders of the first one stay untouched.
  LoadRole(2);
  Pass(2000);
  EXPECT_THAT(requests.Take(), IsEmpty());

  LogOut();
  LoadRole();
  Pass(600);
  EXPECT_THAT(requests.Take(), SizeIs(1));
  EXPECT_THAT(LastAskedOrders(), ElementsAre(8));
  // Uses up the requests for order 8, which is then given up and does not return with the next
  // login.
  Pass(60'000);
  requests.Take();
  LogOut();
  LoadRole();
  Pass(2000);
  EXPECT_THAT(requests.Take(), IsEmpty()) << "it was never paid";
}

TEST_F(RechargeOrdersTest, APaidOneOutlastsManyThatWereCancelled) {
  RechargeManager::AddOrder(1);
  for (int64_t order = 2; order <= 60; ++order) RechargeManager::HandOver(order);
  RechargeManager::AskAboutAll();
  const std::vector<int64_t> asked = LastAskedOrders();
  EXPECT_THAT(asked, SizeIs(50));
  // Of the 60 orders 50 are asked about: the one that was added, and the latest 49 of those merely
  // handed over, 12 to 60.
  EXPECT_EQ(std::pair(asked[0], asked[1]), std::pair(int64_t{1}, int64_t{12}));
}

TEST_F(RechargeOrdersTest, ComeOverFromTheListsOfEarlierVersions) {
  // Each list is part of the one before it. Order 6 is only in the first, so it is left out after
  // the login and appears once all orders are asked about.
  for (const auto& [list, orders] :
       {std::pair("OrdersHandedOver", "6,7,8"), {"OrdersTaken", "7,8"}, {"OrdersAwaited", "8"}})
    PreferEntry<std::string>(list).Set(orders);
  LogOut();
  LoadRole();
  Pass(600);
  EXPECT_THAT(LastAskedOrders(), ElementsAre(7, 8));
  EXPECT_TRUE(RechargeManager::IsAwaited(8));
  EXPECT_FALSE(RechargeManager::IsAwaited(7));
  EXPECT_EQ(RechargeManager::AskAboutAll(), 8);
  EXPECT_THAT(LastAskedOrders(), ElementsAre(6, 7, 8));
}

TEST_F(RechargeOrdersTest, WhatIsNotOfferedIsOverByAnyClock) {
  // With a clock below zero, an unset deadline that was read as time zero would still lie ahead.
  for (const int64_t now : {kMonday, int64_t{-5000}}) {
    SetServerNow(now);
    EXPECT_TRUE(Deadline().Passed()) << now;
    EXPECT_TRUE(ChargeDataCenter::IsFirstRechargeOver()) << now;
    EXPECT_FALSE(ChargeDataCenter::IsFitToShowBestSellOpen()) << now;
  }
}

}  // namespace
}  // namespace game
