#include "net/net_service.h"

#include <gmock/gmock.h>

#include <set>

#include "net/fakes.h"
#include "net/unasked_requests.h"
#include "support/log.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

constexpr int16_t kRequest = 12106;
constexpr int16_t kAnswer = 12108;
constexpr int16_t kTimeRequest = 13401, kTransactionPoll = 13420, kRefreshPoll = 13422;

struct Session : FakeWorld, testing::Test {
  Session() {
    receivers.Register(kAnswer, [this](WireReader& payload) { answers.push_back(payload.Read<int32_t>()); });
    Wait(0);  // the time request that every session starts with
    Reply(0, {0, 0, 0});
    http.Clear();
    Wait(0);
  }

  std::vector<int32_t> answers;
};

// serial, count, then for each message: length, id, int32.
Bytes Block(int16_t serial, std::initializer_list<int32_t> values) {
  Bytes bytes;
  WireWriter writer(bytes);
  writer.Write<int16_t>(serial);
  writer.Write<uint8_t>(static_cast<uint8_t>(values.size()));
  for (const int32_t value : values) {
    writer.Write<int32_t>(10);
    writer.Write<int16_t>(kAnswer);
    writer.Write<int32_t>(value);
  }
  return bytes;
}

Bytes operator+(Bytes left, const Bytes& right) {
  left.insert(left.end(), right.begin(), right.end());
  return left;
}

TEST(NetService, APacketIsTheRequestAndTheUnconfirmedSerials) {
  FakeWorld world;
  world.net.uniqueId = 77;
  world.net.SendPackage(kTimeRequest, Bytes{0, 0}, true);
  // Serial, login, length, id and an empty block; then length, id, the list of serials and its own block.
  EXPECT_THAT(world.Post(0), ElementsAre(0, 0, 0, 0, 0, 77, 0, 0, 0, 8, 0x34, 0x59, 0, 0,  //
                                         0, 10, 0x32, 0xC8, 0, 0, 0, 1, 0, 0, 0, 0));
  world.net.RemoveRequestBeanFromList({0});
  world.Wait(5.1);  // sent again, with how often behind the list
  EXPECT_THAT(world.Post(1), ElementsAre(0, 0, 0, 0, 0, 77, 0, 0, 0, 8, 0x34, 0x59, 0, 0,  //
                                         0, 10, 0x32, 0xC8, 0, 0, 0, 0, 0, 2, 0, 2));
}

TEST_F(Session, QuietRequestsGoOneByOneAndOthersOvertakeThem) {
  Send(kRequest, false);
  Send(kRequest + 1, false);
  Send(kRequest + 2, true);
  Send(13404, true);  // never shows the indicator
  EXPECT_EQ(Posts(), 2u);
  EXPECT_TRUE(ui.flower);

  Reply(1, Block(3, {}));
  Wait(0.1);
  EXPECT_EQ(Posts(), 2u);
  EXPECT_FALSE(ui.flower);

  Reply(0, Block(1, {}));
  Send(kRequest + 3, false);  // nothing is in flight, yet others were first
  for (int16_t serial : {2, 4, 5}) {
    Wait(0.1);
    const Bytes body = Post(Posts() - 1);
    EXPECT_EQ(body[1], serial);
    Reply(Posts() - 1, Block(serial, {}));
  }
}

TEST_F(Session, WhatAClockAsksForTakesNobodysTaps) {
  {
    const UnaskedRequests unasked;
    Send(kRequest, true);
  }
  EXPECT_FALSE(ui.flower);
  Send(kRequest, true);
  EXPECT_TRUE(ui.flower);
}

TEST_F(Session, ALogOutIsSentBeforeTheQueueIsDropped) {
  constexpr int16_t kLogOut = 13406;
  Send(kRequest, true);
  Send(kRequest + 1, false);
  Send(kLogOut, false);
  net.ClearAllData();
  EXPECT_EQ(Posts(), 2u);
}

TEST_F(Session, ASilentRequestIsPostedThreeTimesThenThePlayerIsAsked) {
  std::vector<RequestEnd> ends;
  net.SendPackage(kRequest, Bytes{0, 0}, true, [&](RequestEnd end) { ends.push_back(end); });
  const std::pair<double, size_t> steps[] = {{4.9, 1}, {0.2, 2}, {9.9, 2}, {0.2, 3}, {14.9, 3}};
  for (const auto& [seconds, posts] : steps) {
    Wait(seconds);
    EXPECT_EQ(Posts(), posts);
  }
  EXPECT_FALSE(ui.reconnect);
  Wait(0.2);
  Wait(60);
  EXPECT_EQ(ui.reconnects, 1);
  EXPECT_EQ(Posts(), 3u);
  EXPECT_THAT(ends, IsEmpty());

  net.ResendExceptionPackage();
  ui.reconnect = false;
  Reply(3, Block(1, {1000}));
  Wait(0.1);
  EXPECT_THAT(answers, ElementsAre(1000));
  EXPECT_THAT(ends, ElementsAre(RequestEnd::Done)) << "the sender has not waited for the reconnection";
  EXPECT_EQ(ui.reconnects, 1);
}

TEST(NetService, ATimeThatMayBeOldIsAskedForAgain) {
  FakeWorld world;
  world.Wait(0);
  world.Wait(5.1);  // the reply was lost, and the server repeats what it said then
  ASSERT_EQ(world.Posts(), 2u);
  world.Reply(1, Block(0, {}));
  world.Wait(0.1);
  ASSERT_EQ(world.Posts(), 3u);
  world.Reply(2, Block(1, {}));
  world.Wait(10);
  EXPECT_EQ(world.Posts(), 3u);
}

TEST(NetService, RepliesRetireWhatTheyAnswerWhole) {
  const Bytes cut = Block(2, {7, 8});
  struct Case {
    Bytes reply;
    std::vector<int32_t> answers;
    std::set<uint8_t> in_flight;  // sent again later
  };
  const Case cases[] = {
      {Block(1, {7}) + Block(2, {8, 9}), {7, 8, 9}, {}},
      {Block(1, {}) + Block(9, {7}) + Block(2, {8}), {}, {2}},  // an unknown serial ends a reply
      {Block(1, {7}) + Bytes(cut.begin(), cut.end() - 1), {7}, {2}},
      {Block(1, {7}) + Bytes(cut.begin(), cut.begin() + 13), {7}, {2}},
      {Block(1, {7}) + Bytes{0, 2}, {7}, {2}},
      {Block(1, {7}) + Bytes{0, 2, 1, 0x7F, 0xFF, 0xFF, 0xFF, 0, 1}, {7}, {2}},
      {Block(1, {7}) + Bytes{0, 2, 1, 0xFF, 0xFF, 0xFF, 0xFF, 0, 1}, {7}, {2}},
      {Block(1, {7}) + Bytes{0, 2, 1, 0, 0, 0, 6, 0x2F, 0x4C}, {7}, {}},  // without payload: only logged
      {{}, {}, {1, 2}},
  };
  for (const Case& c : cases) {
    FakeWorld world;
    std::vector<int32_t> got;
    world.receivers.Register(kAnswer, [&](WireReader& payload) { got.push_back(payload.Read<int32_t>()); });
    world.Send(kRequest, true);  // 0: stays open
    world.Send(kRequest, true);
    world.Send(kRequest, true);
    world.Reply(1, c.reply);
    EXPECT_THAT(got, IsEmpty());  // answers wait for the frame
    world.Wait(0.1);
    EXPECT_EQ(got, c.answers);

    world.Reply(0, Block(0, {}));
    world.http.Clear();
    for (int i = 0; i < 3; ++i) world.Wait(5.1);
    std::set<uint8_t> again;
    for (size_t i = 0; i < world.Posts(); ++i) {
      const Bytes body = world.Post(i);
      if (body[10] == kRequest >> 8) again.insert(body[1]);  // by its id; its serial
    }
    EXPECT_EQ(again, c.in_flight);
  }
}

TEST_F(Session, AnAnswerThatFailsCostsOnlyItself) {
  receivers.Register(1, [](WireReader&) { throw GameError("no"); });
  Send(kRequest, true);
  // Message 1, which fails, message 2, which nobody receives, and kAnswer with a 5.
  Reply(0, Bytes{0, 1, 3, 0, 0, 0, 6, 0, 1, 0, 0, 0, 6, 0, 2, 0, 0, 0, 10, 0x2F, 0x4C, 0, 0, 0, 5});
  Wait(0.1);
  EXPECT_THAT(answers, ElementsAre(5));
}

TEST_F(Session, NothingOfALoginReachesTheNext) {
  std::vector<RequestEnd> ends;
  const auto ended = [&](RequestEnd end) { ends.push_back(end); };
  receivers.Register(1, [this](WireReader&) { net.ClearAllData(); });
  net.InitKey({kComplement, 0, 0, 0, {}});
  net.GenAsnycTransactionId(kRequest);
  net.SendPackage(kRequest, Bytes{0, 0}, true, ended);
  net.SendPackage(kRequest, Bytes{0, 0}, true, ended);
  net.SendPackage(kRequest, Bytes{0, 0}, true, ended);
  // The second message logs out: neither the third nor the next block belongs to anybody.
  Reply(0, Bytes{0, 1, 3, 0, 0, 0, 10, 0x2F, 0x4C, 0,    0, 0, 5, 0, 0,
                 0, 6, 0, 1, 0, 0, 0,  10,   0x2F, 0x4C, 0, 0, 0, 6} +
               Block(2, {7}));
  Wait(0.1);
  EXPECT_THAT(answers, ElementsAre(5));
  Wait(0.1);
  EXPECT_THAT(ends,
              testing::UnorderedElementsAre(RequestEnd::Done, RequestEnd::Dropped, RequestEnd::Dropped));

  Send(kRequest, true);
  EXPECT_EQ(Posts(), 3u) << "without an address requests are dropped";
  net.NET_MESSAGE_ENCODE = true;
  net.SetUrl("http://other/hr?uid=1");
  Send(kRequest, true);
  Wait(0.3);
  EXPECT_EQ(Posts(), 4u) << "old transactions are polled for";
  EXPECT_EQ(Post(3)[0] & 0x80, 0) << "scrambled with the old server's key";
  net.NET_MESSAGE_ENCODE = false;
  Reply(2, Block(0, {8}));
  Wait(0.1);
  EXPECT_THAT(answers, ElementsAre(5)) << "an old reply answers a new request";
  Reply(3, Block(0, {9}));
  Wait(0.1);
  EXPECT_THAT(answers, ElementsAre(5, 9));
}

TEST_F(Session, SerialsStartAgainWithoutTakingOneThatWaits) {
  Send(kRequest, true);  // 1 waits
  for (int i = 0; i < 9998; ++i) {
    Send(kRequest, true);
    const Bytes body = Post(Posts() - 1);
    const int16_t serial = WireReader(body).Read<int16_t>();
    net.RemoveRequestBeanFromList({serial});
    Reply(Posts() - 1, Block(serial, {}));
  }
  std::vector<int> serials;
  for (int i = 0; i < 3; ++i) {
    Send(kRequest, true);
    serials.push_back(WireReader(Post(Posts() - 1)).Read<int16_t>());
  }
  EXPECT_THAT(serials, ElementsAre(0, 2, 3));
}

TEST_F(Session, AnswersWaitForTheNetworkAndTheLoginSceneSaysSo) {
  ui.login_scene = true;
  Send(kRequest, true);
  has_network = false;
  Wait(2);
  EXPECT_THAT(ui.notices, ElementsAre("NO_network"));
  ui.notice_ok();
  EXPECT_THAT(ui.notices, SizeIs(2));
  Reply(0, Block(1, {7}));
  Wait(1);
  EXPECT_THAT(answers, IsEmpty());
  has_network = true;
  ui.notice_ok();
  EXPECT_THAT(ui.notices, SizeIs(2));
  Wait(2);
  EXPECT_THAT(answers, ElementsAre(7));
}

// Runs frames of 0.05 s, answers everything at once, and tells when requests with this id left.
std::vector<double> TimesOf(FakeWorld& world, int16_t id, double seconds) {
  std::vector<double> times;
  const double start = world.now;
  while (world.now - start < seconds) {
    world.Wait(0.05);
    for (size_t i = 0; i < world.Posts(); ++i) {
      const Bytes body = world.Post(i);
      WireReader reader(body);
      const auto serial = reader.Read<int16_t>();
      reader.ReadBytes(8);
      if (reader.Read<int16_t>() == id) times.push_back(world.now - start);
      world.Reply(i, Block(serial, {}));
    }
    world.http.Clear();
  }
  return times;
}

TEST_F(Session, OpenTransactionsArePolledForEverLessOftenAndThenGivenUp) {
  LoggedLines errors;
  TimesOf(*this, 0, 1);
  net.GenAsnycTransactionId(kRequest);
  TimesOf(*this, 0, 1);
  EXPECT_EQ(net.GenAsnycTransactionId(kRequest), 2);
  const std::vector<double> polls = TimesOf(*this, kTransactionPoll, 60);
  EXPECT_THAT(polls, SizeIs(19));
  EXPECT_NEAR(polls.front(), 0.2, 0.1);
  EXPECT_NEAR(polls.back(), 38, 1);
  EXPECT_THAT(errors.Take(), SizeIs(2));

  net.ReceiveAsyncTransactionId(1, kSuccess);
  EXPECT_THAT(errors.Take(), SizeIs(1));
  net.ReceiveAsyncTransactionId(net.GenAsnycTransactionId(kRequest), kSuccess);
  EXPECT_THAT(TimesOf(*this, kTransactionPoll, 5), IsEmpty());
}

TEST_F(Session, ATagIsPolledForUntilItsLastUserStops) {
  net.StartUpdateRefresh("mail");
  net.StartUpdateRefresh("mail");
  net.StopUpdateRefresh("mail");
  EXPECT_THAT(TimesOf(*this, kRefreshPoll, 16), SizeIs(3));
  net.StopUpdateRefresh("mail");
  EXPECT_THAT(TimesOf(*this, kRefreshPoll, 16), IsEmpty());
}

TEST_F(Session, TheTimeIsAskedForEveryFiveMinutesWhateverElseIsSent) {
  size_t asked = 0;
  for (int i = 0; i < 20; ++i) {
    Send(kRequest, false);
    asked += TimesOf(*this, kTimeRequest, 50).size();
  }
  EXPECT_EQ(asked, 3u);
}

TEST(NetService, AFailedWebRequestGivesNoTextAndLogsNoPassword) {
  LoggedLines log;
  FakeWorld world;
  std::vector<std::string> answers;
  const auto keep = [&](const std::string* text) { answers.push_back(text ? *text : "none"); };
  const std::string url = "http://login/login.py?userName=a&passWord=secret";
  world.net.PostWebForm(url, keep, true, {{"a", "1&2"}});
  world.net.PostWebForm(url, keep, true);
  world.net.GetWebPage(url, keep);
  EXPECT_EQ(world.http.requests[0].body, "a=1%262");

  world.Reply(0, {'0', '&', '5'});
  EXPECT_FALSE(world.ui.blocked);
  EXPECT_THAT(world.ui.notices, IsEmpty());
  world.http.Reply(1, {.error = HttpError::Timeout, .message = "late"});
  world.http.Reply(2, {.error = HttpError::Status, .status = 404, .message = "Not Found", .body = "x"});
  world.world.Frame(0);
  EXPECT_THAT(answers, ElementsAre("0&5", "none", "none"));
  EXPECT_THAT(world.ui.notices, ElementsAre("Connect_server_Fail"));
  EXPECT_THAT(log.Take(), ElementsAre("URL =http://login/login.py error is :late",
                                      "URL =http://login/login.py error is :Not Found"));
}

}  // namespace
}  // namespace game
