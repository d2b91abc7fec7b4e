/*
 * Checks that a receipt, the proof of a payment, is kept until the login server has answered for
 * it, and brings the goods once. Serve plays a server that remembers what it took, and
 * CrashAndReturn throws away what was in memory and starts again from the saved preferences.
 * Receipts are stored by role, as "order#amount#data" for one store and in ten parts for Google
 * Play, and are sent again after a lost connection or a new login. The other tests answer by hand,
 * which lets a log-out or another role come between a request and its answer.
 */
#include <optional>
#include <set>

#include "core/split.h"
#include "platform/payment/receipt_storage.h"
#include "scripted_phone.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// A login server that takes each receipt once, and knows what it has taken.
struct ReceiptsTest : PhoneTest {
  // Offline is tested first, so it fails each request. What is neither a question about the
  // membership nor an order counts as an upload. The flags are read at each request and may change
  // after this call.
  void Serve() {
    http.answer = [this](const HttpRequest& request) -> HttpReply {
      if (offline) return {.error = HttpError::Transport};
      if (request.url.ends_with("qqGameBlueVip.py")) return {};
      if (request.url.find("chargeOrderServlet") != std::string::npos) return {.body = "6000&77"};
      uploads.push_back(request.body);
      if (refused.contains(request.body)) return {.body = "6201"};  // an invalid receipt
      // The key begins at "chargeData=", so the same receipt under another order number still
      // counts as taken. A body without these words would throw here.
      const bool fresh = taken.insert(request.body.substr(request.body.find("chargeData="))).second;
      if (fresh) delivered.push_back(request.body);
      return {.body = fresh ? kReceiptTaken : "6206"};  // 6206: taken before
    };
  }

  // The program ends without a word and starts again: only what had been saved is left.
  void CrashAndReturn(int64_t role = 1) {
    // This copy is made before the log-out and the end of the preferences, since either may still
    // save something that a crash would have lost.
    const std::string saved = ReadText(memory_folder.Path() + "/preferences.json").value_or("{}");
    platform.SetPlatform(nullptr);
    LogOut();
    // The old preferences must be gone before the file is put back, and the new ones are built
    // only after it, so that they read the saved state.
    memory.reset();
    WriteFile(Path(memory_folder.Path()) / "preferences.json", saved);
    memory.emplace(memory_folder.Path(), app_events);
    Begin(PlatformManager::PLATFORM_APPSTORE);
    LoadRole(role);
    Frames(6);
  }

  // For order 77. The receipt is sent again.
  void PayAsTheConnectionFails() {
    CrashAndReturn();
    // Without a scripted answer a request stays open until Reply, which lets the caller decide how
    // the second upload ends.
    http.answer = nullptr;
    Purchases::SDKRecharge(gems);
    GrantOrder(77);
    Say("OnSendBuyProductSendResult", "gems#s3cr3t");
    Reply(HttpReply{.error = HttpError::Transport});
    Pass(15'000);
  }

  TempFolder memory_folder;
  // Being optional, it can be ended and built anew within a test. It stands after the folder so
  // that it is destroyed before it.
  std::optional<Preferences> memory{std::in_place, memory_folder.Path(), app_events};
  bool offline = false;
  std::set<std::string> refused, taken;
  std::vector<std::string> uploads, delivered;
};

TEST_F(ReceiptsTest, SurviveACrashAtEveryStepAndAreDeliveredOnce) {
  enum Step { Bought, Reported, Taken, Settled };
  for (const Step crash : {Bought, Reported, Taken, Settled}) {
    SCOPED_TRACE(crash);
    taken.clear(), delivered.clear();
    // The number of the step makes each round's receipt a new one. For step 2 it is
    // "gems#s3cr3t2".
    const std::string receipt = Join("gems#s3cr3t", static_cast<int>(crash));
    CrashAndReturn();
    Serve();
    Purchases::SDKRecharge(gems);
    Frames(3);
    EXPECT_THAT(phone.Take(), Contains("SDKBuyProduct 77,6,gems"));
    if (crash >= Reported) {
      offline = crash == Reported;
      if (crash == Taken) http.answer = nullptr;  // the server has it, and its answer is lost
      Say("OnSendBuyProductSendResult", receipt);
      Frames(3);
      // With no answer set, Serve's function never sees this upload, so the test enters it as
      // taken by hand, under the same key that the function would use.
      if (crash == Taken) taken.insert(Join("chargeData=s3cr3t", static_cast<int>(crash)));
    }
    offline = false;
    Serve();
    CrashAndReturn();
    Say("OnSendBuyProductSendResult", receipt);  // the store repeats what it isn't sure of
    Frames(6);
    // The server had this receipt before the crash and now answers 6206, so it delivers nothing
    // anew. After the other steps exactly one delivery is expected.
    if (crash == Taken) {
      EXPECT_THAT(delivered, IsEmpty());
    } else {
      EXPECT_THAT(delivered,
                  ElementsAre(Join("orderId=77&amount=6&chargeData=s3cr3t", static_cast<int>(crash))));
    }
    uploads.clear();
    // Another start must find nothing left to send.
    CrashAndReturn();
    EXPECT_THAT(uploads, IsEmpty());
  }
}

TEST_F(ReceiptsTest, ARefusedOneIsKeptAndHoldsUpNone) {
  const ChargeReceiptStorage stored("", 1);
  for (const char* receipt : {"1#6#a", "2#6#b", "broken", "3#6#c"}) stored.AddReceiptToLocal(receipt);
  // An empty receipt isn't stored at all, as the list below shows.
  stored.AddReceiptToLocal("");
  // CrashAndReturn goes back to the file, so what isn't saved here would be lost.
  ChargeReceiptStorage::Save();
  refused = {"orderId=2&amount=6&chargeData=b"};
  Serve();
  CrashAndReturn();
  // The newest goes first. The refusal of 2 doesn't keep 1 from being sent, and "broken" is never
  // sent but stays stored beside 2.
  EXPECT_THAT(uploads, ElementsAre("orderId=3&amount=6&chargeData=c", "orderId=2&amount=6&chargeData=b",
                                   "orderId=1&amount=6&chargeData=a"));
  EXPECT_THAT(stored.GetReceipts(), ElementsAre("2#6#b", "broken"));
  EXPECT_THAT(messages.Take(), IsEmpty());
}

TEST_F(ReceiptsTest, BelongToTheRoleThatHasPaid) {
  CrashAndReturn(1);
  http.answer = nullptr;
  Purchases::SDKRecharge(gems);
  GrantOrder(77);
  Say("OnSendBuyProductSendResult", "gems#s3cr3t");  // its upload is under way
  LogOut();
  LoadRole(2);
  const ChargeReceiptStorage first("", 1), second("", 2);
  // It has the same data as the receipt of role 1, so removing by data alone, without regard to
  // the role, would be noticed.
  second.AddReceiptToLocal("88#6#s3cr3t");
  sink.Take();
  // The answer belongs to role 1: its receipt goes, while role 2 keeps its own and doesn't ask
  // about the order.
  Reply(kReceiptTaken);
  EXPECT_THAT(first.GetReceipts(), IsEmpty());
  EXPECT_THAT(second.GetReceipts(), ElementsAre("88#6#s3cr3t"));
  EXPECT_THAT(Polled(), IsEmpty());

  // A receipt of role 1 that comes while role 2 plays waits for role 1, though role 2 once cancelled the
  // same.
  Purchases::SDKRecharge(gems);
  GrantOrder(98);
  LogOut();
  LoadRole(1);
  Purchases::SDKRecharge(gems);
  GrantOrder(99);
  LogOut();
  LoadRole(2);
  // Both roles have an order for these goods, 98 and 99. The receipt goes to 99, the later one,
  // and so to role 1, which isn't playing.
  Say("OnSendBuyProductSendResult", "gems#later");
  // From here on only what role 1 sends after its login is counted.
  http.Clear();
  LogOut();
  LoadRole(1);
  Frames(3);
  ASSERT_EQ(http.requests.size(), 1u);
  EXPECT_EQ(http.requests[0].body, "orderId=99&amount=6&chargeData=later");
}

TEST_F(ReceiptsTest, AnOrderIsAskedAboutByItsRoleThoughAnotherOneGotTheReceipt) {
  CrashAndReturn();
  platform.SetPlatform(nullptr);
  Begin(PlatformManager::PLATFORM_GOOGLEPLAY);
  Purchases::SDKRecharge(gems);
  GrantOrder(77);
  LogOut();
  LoadRole(1);
  Pass(40'000);  // nobody has paid yet
  LogOut();
  LoadRole(2);
  // The receipt names order 77 itself, but it arrives while role 2 plays. Role 2 sends it, and
  // role 1 has to ask about the goods later.
  Say("OnGoogleCallback",
      R"({"callbackType": "GooglePay", "code": 0, "data": "77|sig|6|G1|pkg|gems|1|0||s3cr3t"})");
  Reply(kGoogleReceiptTaken);
  LogOut();
  LoadRole(1);
  sink.Take();
  Pass(600);
  EXPECT_THAT(Polled(), ElementsAre(77));
}

TEST_F(ReceiptsTest, AreSentAgainAfterTheConnectionWasLost) {
  platform.SetPlatform(nullptr);
  Begin(PlatformManager::PLATFORM_GOOGLEPLAY);
  for (const bool at_title : {false, true}) {
    if (at_title) LogOut();
    http.answer = [](const HttpRequest&) -> HttpReply { return {.error = HttpError::Transport}; };
    // The round is part of the receipt's data, so the second one isn't taken for a repeat of the
    // first.
    Say("OnGoogleCallback",
        Join(R"({"callbackType": "GooglePay", "code": 0, "data": "7|sig|6|G1|pkg|gems|1|0||)", "s3cr3t",
             at_title, R"("})"));
    Pass(15'000);
    EXPECT_THAT(messages.Take(), ElementsAre("notice wait")) << at_title;
    http.answer = nullptr;
    // Forgets the failed attempts, so that exactly one further upload is expected once the
    // connection is back.
    http.Clear();
    // A receipt that came at the title waits for a role before it is sent again.
    if (at_title) LoadRole(1);
    Pass(15'000);
    ASSERT_EQ(http.requests.size(), 1u) << at_title;
    Reply(kGoogleReceiptTaken);
    EXPECT_THAT(Polled(), ElementsAre(7));
  }
}

TEST_F(ReceiptsTest, BringTheGoodsAtOnceThoughOnlyTheAnswerWasLost) {
  PayAsTheConnectionFails();
  // For the player this is as good as a first acceptance: the order is asked about without waiting
  // for another report.
  Reply("6206");  // taken before
  EXPECT_THAT(Polled(), ElementsAre(77));
}

TEST_F(ReceiptsTest, WhoWasToldToWaitIsToldOfARefusalOnce) {
  PayAsTheConnectionFails();
  Reply("6201");  // an invalid receipt
  EXPECT_THAT(messages.Take(), ElementsAre("notice wait", "notice refused 6201"));
  // The refused receipt is still stored and is sent again at the next login, but the player has
  // been told and hears nothing more.
  LogOut();
  LoadRole();
  Reply("6201");
  EXPECT_THAT(messages.Take(), IsEmpty());
}

TEST_F(ReceiptsTest, ARepeatedOneTakesNoOtherPurchase) {
  CrashAndReturn();
  // In the second round the store repeats the receipt of order 77 while 78 is open. It must not be
  // booked on 78, which is left for "gems#fresh".
  for (const int64_t order : {77, 78}) {
    Purchases::SDKRecharge(gems);
    GrantOrder(order);
    Say("OnSendBuyProductSendResult", "gems#s3cr3t");
  }
  Say("OnSendBuyProductSendResult", "gems#fresh");
  EXPECT_THAT(ChargeReceiptStorage("", 1).GetReceipts(), ElementsAre("77#6#s3cr3t", "78#6#fresh"));
}

TEST_F(ReceiptsTest, ThatComeBeforeTheLoginAreSentOnce) {
  platform.SetPlatform(nullptr);
  Begin(PlatformManager::PLATFORM_GOOGLEPLAY);
  LogOut();
  Say("OnGoogleCallback",
      R"({"callbackType": "GooglePay", "code": 0, "data": "7|sig|6|G1|pkg|gems|1|0||s3cr3t"})");
  LoadRole(1);
  Reply(kGoogleReceiptTaken);
  LogOut();
  LoadRole(1);
  // The receipt was sent once in total. After the server took it, the second login has nothing to
  // send.
  EXPECT_EQ(http.requests.size(), 1u);
}

TEST_F(ReceiptsTest, OfGooglePlayAreSentWithAllTheirParts) {
  platform.SetPlatform(nullptr);
  Begin(PlatformManager::PLATFORM_GOOGLEPLAY);
  // The ten parts stand in the order of the fields in the body below. The "@" in the payload goes
  // out as %40.
  Say("OnGoogleCallback",
      R"({"callbackType": "GooglePay", "code": 0, "data": "7|sig|6|G1|pkg|gems|1|0|a@b|s3cr3t"})");
  ASSERT_EQ(http.requests.size(), 1u);
  EXPECT_EQ(http.requests[0].url, "http://c/chargeAndroidgoogle.py");
  EXPECT_EQ(http.requests[0].body,
            "transactionid=7&inappDataSignature=sig&money=6&orderId=G1&packageName=pkg&productId=gems&"
            "purchaseTime=1"
            "&purchaseState=0&developerPayload=a%40b&purchaseToken=s3cr3t");
  // A refusal leaves the receipt stored, and unescaped, just as the store gave it.
  Reply("8902");  // refused
  EXPECT_THAT(ChargeReceiptStorage("googleplay", 1).GetReceipts(),
              ElementsAre("7|sig|6|G1|pkg|gems|1|0|a@b|s3cr3t"));
  Say("OnGoogleCallback", R"({"callbackType": "GooglePay", "code": 1, "data": ""})");
  blocked = true;
  // Only two of the ten parts are there, so nothing is sent, but the screen must still be freed.
  Say("OnGoogleCallback", R"({"callbackType": "GooglePay", "code": 0, "data": "8|s3cr3t8"})");
  EXPECT_FALSE(blocked);
  EXPECT_THAT(messages.Take(), Contains("notice not paid"));
  EXPECT_EQ(http.requests.size(), 1u);
}

}  // namespace
}  // namespace game
