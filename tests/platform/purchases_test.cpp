/*
 * Follows a purchase from the order to the goods: the client asks for an order, hands it to the
 * store, and after a report of payment asks the game server about the order until it is delivered.
 * LogInAs starts an edition with a user, GrantOrder answers the request for an order, and Deliver
 * plays the server's word that the goods came. Polled shows which orders were asked about since it
 * was last called, so a bare call of it clears the record. Most tests mix these steps with
 * log-outs, late reports and cancelled payments.
 */
#include "panels/GuestBindNoticeInGame.h"
#include "protocol/charge.h"
#include "scripted_phone.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

struct PurchasesTest : PhoneTest {
  // The user is pasted into the JSON between "|" signs, so it must hold neither quotes nor "|".
  // What the login has sent is dropped at the end, so that tests see only their own requests.
  void LogInAs(const char* user) {
    phone.results["getServiceId"] = "";
    Begin(PlatformManager::PLATFORM_TALVIK);
    Say("OnTalvikGameSdkCallback",
        Join(R"({"callbackType": "Login", "status": 1, "data": "s3cr3t|)", user, R"(|Wick"})"));
    http.Clear();
    phone.Take();
  }
  // State 1 ends the questions about an order.
  void Deliver(int64_t order) {
    Receive<GC_Check_Charge_Status_Msg>([=](auto& answer) {
      ChargeStateInfo& state = Add(answer.chargeNoStateInfoList);
      state.chargeNo = order, state.status = 1;
    });
  }
};

TEST_F(PurchasesTest, AnOrderIsSignedOverPlainValuesAndEscaped) {
  // The "&" in the name would end the field early if it weren't escaped; it goes out as "u%261".
  LogInAs("u&1");
  Purchases::SDKRecharge(gems);
  EXPECT_THAT(Asked(),
              ElementsAre("http://c/chargeOrderServlet.py?passportId=a1&humanId=1&sdkUin=u%261&productId=9"
                          "&appId=1&serverId=7&gameCode=6&safeMd5=94CEB8D47D12AB3D"));
}

TEST_F(PurchasesTest, WhatIsNoOrderIsNeverPaid) {
  LogInAs("u1");
  // An order is 6000 with its number behind it; 6001 to 6009 refuse it.
  for (const char* answer : {"6001", "", "<html>", "6000", "6000&x", "x&5"}) {
    Purchases::SDKRecharge(gems);
    // Clears what the request has said, so that the notice about the answer stands alone.
    messages.Take();
    Reply(answer);
    EXPECT_THAT(messages.Take(), ElementsAre("notice no order")) << answer;
    EXPECT_FALSE(blocked) << answer;
  }
  Purchases::SDKRecharge(gems);
  // A lost connection ends like an unreadable answer: a notice, and the screen free again.
  Reply(HttpReply{.error = HttpError::Transport, .message = "gone"});
  EXPECT_THAT(messages.Take(), ElementsAre("notice no order"));
  EXPECT_FALSE(blocked);
  Purchases::SDKRecharge(gems);
  Reply("6008");
  EXPECT_THAT(messages.Take(), ElementsAre("notice refused 6008"));
  // This covers the whole test, as the calls to the phone aren't taken before: no failed order has
  // reached the store.
  EXPECT_THAT(phone.Take(), IsEmpty());
}

TEST_F(PurchasesTest, NoOtherRoleAsksForTheGoodsOfAnOrder) {
  LogInAs("u1");
  LoadRole();
  Purchases::SDKRecharge(gems);
  GrantOrder(5);
  phone.Take();
  // The answer to this second order is still open when the player logs out. It comes as order 6
  // while the other role plays, and must neither open the store nor be asked about for that role.
  Purchases::SDKRecharge(gems);
  LogOut();
  EXPECT_FALSE(blocked);
  LoadRole(2);
  GrantOrder(6);
  EXPECT_THAT(phone.Take(), IsEmpty());
  Purchases::OnBuySuccess();
  EXPECT_THAT(Polled(), IsEmpty());
  LogOut();
  LoadRole();
  // Order 5 had already gone to the store, so its own role asks about it again after coming back.
  Pass(600);
  EXPECT_THAT(Polled(), ElementsAre(5)) << "which may have been paid";
}

TEST_F(PurchasesTest, APaymentThatIsReportedLongAfterANewLoginBringsItsGoods) {
  for (const bool at_title : {false, true}) {
    LogInAs("u1");
    LoadRole();
    Purchases::SDKRecharge(gems);
    GrantOrder(5);
    LogOut();
    LoadRole();
    // The client stops asking after a while. Only the report that comes later starts it again.
    Pass(40'000);
    Polled();
    Pass(1000);
    EXPECT_THAT(Polled(), IsEmpty()) << "nobody has paid yet";
    // In the second round the report arrives when no role is loaded, and has to be kept until one
    // is.
    if (at_title) LogOut();
    Purchases::OnBuySuccess();
    if (at_title) LoadRole();
    EXPECT_THAT(Polled(), ElementsAre(5)) << at_title;
    Deliver(5);
    Pass(1000);
    EXPECT_THAT(Polled(), IsEmpty());
    LogOut();
  }
}

TEST_F(PurchasesTest, ASecondReportOfAPaymentStandsForNoLaterOrder) {
  LogInAs("u1");
  for (const bool was_delivered : {false, true}) {
    LoadRole();
    Purchases::SDKRecharge(gems);
    GrantOrder(5);
    Purchases::OnBuySuccess();
    if (was_delivered) Deliver(5);
    // This second report belongs to order 5, whether that was delivered already or not. It must
    // not be used up on order 6, whose own late report still has to start the questions.
    Purchases::OnBuySuccess();
    Deliver(5);
    Purchases::SDKRecharge(gems);
    GrantOrder(6);
    LogOut();
    LoadRole();
    Pass(40'000);
    Polled();
    Purchases::OnBuySuccess();  // late
    EXPECT_THAT(Polled(), ElementsAre(6)) << was_delivered;
    Deliver(6);
    LogOut();
  }
}

TEST_F(PurchasesTest, EachReportAsksAnewAboutAllOrdersThatMayBePaid) {
  LogInAs("u1");
  for (const int64_t order : {5, 6}) {
    Purchases::SDKRecharge(gems);
    GrantOrder(order);
  }
  // The report names no order, so both open ones are asked about.
  Purchases::OnBuySuccess();
  EXPECT_THAT(Polled(), ElementsAre(5, 6)) << "the older one may have taken longer";
  Deliver(6);
  Pass(40'000);  // the store still checks the other payment
  Polled();
  Pass(1000);
  EXPECT_THAT(Polled(), IsEmpty());
  // The store is still at work on the other payment, and its word starts the questions anew. Order
  // 6 has been delivered and stays out.
  Say("OnVerifyingUpdate", "");
  EXPECT_THAT(Polled(), ElementsAre(5));
}

TEST_F(PurchasesTest, WhoseGoodsTakeLongIsToldOnceNotToPayAgainAndWhenTheyCome) {
  LogInAs("u1");
  LoadRole();
  for (const int64_t order : {5, 6}) {  // the first payment is cancelled
    Purchases::SDKRecharge(gems);
    GrantOrder(order);
  }
  Purchases::OnBuySuccess();
  Pass(8000);
  EXPECT_THAT(messages.Take(), IsEmpty()) << "most goods come by now";
  LogOut();  // as a player may do to get them
  LoadRole();
  // The wait goes on through the log-out, and the notice is due once. The next login must not
  // bring it again.
  Pass(40'000);
  EXPECT_THAT(messages.Take(), ElementsAre("notice wait"));
  Purchases::OnVerifyingUpdate();  // the store still checks it
  Pass(40'000);
  Polled();
  Pass(60'000);
  // Of the two only 6 is left, the last order granted before the report.
  EXPECT_THAT(Polled(), ElementsAre(6)) << "it may take the store hours";
  LogOut();
  LoadRole();
  Pass(40'000);
  EXPECT_THAT(messages.Take(), IsEmpty());
  Deliver(6);
  // The answer comes twice, but the player is told of the goods once.
  Deliver(6);
  EXPECT_THAT(messages.Take(), ElementsAre("tip here"));

  Purchases::SDKRecharge(gems);
  GrantOrder(7);
  Purchases::OnBuySuccess();
  Deliver(7);
  Pass(40'000);
  EXPECT_THAT(messages.Take(), IsEmpty()) << "what was cancelled is no reason to wait";
}

TEST_F(PurchasesTest, AGuestWhoHasPaidIsAskedToBindAnAccount) {
  // Nothing here closes the panel, so the guest has to come second.
  for (const bool guest : {false, true}) {
    login.isGuest = guest;
    Purchases::OnBuySuccess();
    Pass(1000);
    EXPECT_EQ(context.global.IsPanelOpen(panels::GuestBindNoticeInGame), guest);
  }
}

TEST_F(PurchasesTest, APriceIsExactOrRefused) {
  // As a float 4.99 is slightly less than 4.99, so cutting off a hundred times its value would
  // give 498. The price has to be rounded.
  gems.chargeRmb = 4.99f;
  EXPECT_EQ(Purchases::PriceOf(gems), 499);
  EXPECT_EQ(Purchases::PriceText(gems), "4.99");
  phone.results["getServiceId"] = "7";
  phone.results["getGameCodeId"] = "g";
  Begin(PlatformManager::PLATFORM_QUICKSDK);  // sells for whole units only
  Purchases::SDKRecharge(gems);
  EXPECT_THAT(Asked(), IsEmpty());
  EXPECT_THAT(messages.Take(), ElementsAre("notice not here"));
  // The service id "7" is filled up with zeros to five digits.
  EXPECT_EQ(PlatformManager::GetBranchNum_byPlatform(), "1.0.3_Quick_g_00007");
}

TEST_F(PurchasesTest, ADirectChargeAsksTheGameServerAlone) {
  settings.directlyRecharge = true;
  LogInAs("u1");
  Purchases::SDKRecharge(gems);
  EXPECT_THAT(sink.Take(), Contains("CG_Charge_Direct"));
  EXPECT_THAT(Asked(), IsEmpty());
}

TEST_F(PurchasesTest, AVantorPaymentIsSignedFirst) {
  Begin(PlatformManager::PLATFORM_VANTOR);
  Say("OnVantorGameSdkCallback", R"({"callbackType": "Pay", "code": 1, "data": ""})");
  // The number only says that the signature was made. What follows the "&" is handed to the phone,
  // and the payment starts with it.
  Reply("6500&abc");  // signed
  EXPECT_THAT(phone.Take(), ElementsAre("realPay abc"));
  EXPECT_THAT(Asked(),
              ElementsAre("http://c/vanTorAndroidSignature.py?appId=1&gameCode=6&safeMd5=C63E58DD5114728A"));
  Say("VantorIosSendToServerSign", "origin");
  // The other way to ask for a signature ends the same on a refusal: nothing is paid, and the
  // player sees the code.
  Reply("7403&x");
  EXPECT_THAT(phone.Take(), IsEmpty());
  EXPECT_THAT(messages.Take(), ElementsAre("notice refused 7403"));
}

TEST_F(PurchasesTest, APartnerPaysWithEveryCodeButOne) {
  Begin(PlatformManager::PLATFORM_NOPLATFORM);
  // Code 1 alone keeps the message from the game server; 0 and 2 each send it once.
  for (const auto& [code, sent] : {std::pair(0, 1), {1, 0}, {2, 1}}) {
    Say("OnQuorrinCallback", Join(R"({"callbackType": "QuorrinPay", "code": )", code, "}"));
    EXPECT_EQ(std::ranges::count(sink.Take(), "CG_Charge_Info"), sent) << code;
  }
}

}  // namespace
}  // namespace game
