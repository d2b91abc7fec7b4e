/*
 * Checks how and when the sender of a request hears of its end. A test sends through the CG
 * methods, hands in the server's reply with Answer or AnswerWith, and compares the lines that the
 * callback has put into ends. A reply is matched to its request by a serial: the constructor uses
 * up 0 for the time request, so the first request of a test has 1 and the next ones count on. A
 * request with a transaction outlives its own reply and waits for an answer with its transaction
 * id.
 */
#include <gmock/gmock.h>

#include "engine/pointer.h"
#include "net/fakes.h"
#include "protocol/answers.h"
#include "protocol/club.h"
#include "protocol/codec.h"
#include "protocol/cross_arena.h"
#include "protocol/pantheon.h"
#include "protocol/send.h"
#include "protocol/system.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Requests sent as screens do it, with a server whose replies are written here.
class RequestEnds : public FakeWorld, public testing::Test {
 protected:
  RequestEnds() {
    // The receivers have to be in place before the first reply. Answering the time request here
    // lets each test begin with serial 1.
    RegisterReceivers(receivers);
    Wait(0);  // the time request
    Answer(0);
  }

  // Without a record the reply has the serial and no messages, which still ends a plain request as
  // done.
  void Answer(int16_t serial, const MessageRecord* answer = nullptr) {
    AnswerWith(serial, answer ? std::vector{Encoded(*answer)} : std::vector<Message>());
  }

  using Message = std::pair<int16_t, Bytes>;
  static Message Encoded(const MessageRecord& answer) {
    Message message(answer.Type().id, Bytes());
    WireWriter to(message.second);
    WriteRecord(to, answer);
    return message;
  }
  // A reply is a two-byte serial and a one-byte count, then length, id and payload of each
  // message. With the count in one byte, 255 messages are the most that fit.
  void AnswerWith(int16_t serial, const std::vector<Message>& messages) {
    Bytes block;
    WireWriter to(block);
    to.Write<int16_t>(serial);
    to.Write<uint8_t>(static_cast<uint8_t>(messages.size()));
    for (const auto& [id, payload] : messages) {
      // The 6 stands for the four bytes of the length and the two of the id, so a payload of 4
      // bytes is announced as 10.
      to.Write<int32_t>(static_cast<int32_t>(6 + payload.size()));
      to.Write<int16_t>(id);
      to.WriteBytes(payload);
    }
    // Replies to the newest post, so the request has to be on its way before this is called. The
    // short wait lets the game take in the reply before the test looks.
    Reply(Posts() - 1, block);
    Wait(0.01);
  }

  std::vector<std::string> ends;
  // Each end becomes a line of its kind and its feedback, in order of arrival, so a second call
  // for the same request would show as a line too many.
  RequestEnded ended = [this](RequestEnd end) { ends.push_back(Join(int{end.how}, " ", end.feedback)); };
  const std::string done = Join(int{RequestEnd::Done}, " 0");
};

TEST_F(RequestEnds, ASenderHearsOfSuccessAndRefusal) {
  GC_Join_Club_Msg answer;
  answer.feedback = kSuccess;
  ClubCGMessage::CG_Join_Club(7, true, ended);
  EXPECT_THAT(ends, IsEmpty());
  Answer(1, &answer);
  answer.feedback = -5;
  ClubCGMessage::CG_Join_Club(7, true, ended);
  Answer(2, &answer);
  ClubCGMessage::CG_Join_Club(7, true, ended);
  Answer(3);
  EXPECT_THAT(ends, ElementsAre(done, Join(int{RequestEnd::Refused}, " -5"), done));
}

TEST_F(RequestEnds, OnlyItsOwnAnswersRefuseARequestAndAnUnreadableOneIsNoSuccess) {
  GC_Enable_Statue_Msg enabled;
  enabled.feedback = kSuccess;
  GC_User_Unusual_Msg push;
  // A refusal in a message that the server merely sent along: the request beside it must still
  // count as done.
  push.feedback = -5;
  PantheonCGMessage::CG_Enable_Statue(1, true, ended);
  AnswerWith(1, {Encoded(enabled), Encoded(push)});
  PantheonCGMessage::CG_Enable_Statue(1, true, ended);
  // Four bytes are too few for this answer. The sender has to hear that it was unreadable, with
  // feedback 0, and not a refusal made from half a message.
  AnswerWith(2, {{GC_Enable_Statue_Msg::kType.id, {0xFF, 0xFF, 0xFF, 0xFF}}});
  EXPECT_THAT(ends, ElementsAre(done, Join(int{RequestEnd::Unreadable}, " 0")));
}

TEST_F(RequestEnds, AnAwaitedRequestBringsItsAnswerOnlyAsASuccess) {
  GC_Enable_Statue_Msg answer;
  answer.statueId = 4;
  int16_t serial = 0;
  // Success, refusal, and a reply with no message in it. Only the first may bring a result; the
  // last is done for a callback, but has no answer to give.
  for (const auto& [feedback, answered] : {std::pair(kSuccess, true), {-5, true}, {kSuccess, false}}) {
    const auto sending = game::Send<GC_Enable_Statue_Msg>(PantheonCGMessage::CG_Enable_Statue, 4);
    EXPECT_FALSE(sending.IsCompleted());
    answer.feedback = feedback;
    Answer(++serial, answered ? &answer : nullptr);
    const auto outcome = sending.GetResult();
    EXPECT_EQ(static_cast<bool>(outcome), answered && feedback == kSuccess) << serial;
    EXPECT_EQ(outcome ? outcome->statueId : 4, 4);
  }

  GC_Show_CrossArena_Msg later;
  later.feedback = kSuccess;
  later.transactionId = 1;
  const auto showing = game::Send<GC_Show_CrossArena_Msg>(CrossArenaCGMessage::CG_Show_CrossArena, 1, 1);
  // The empty reply to its own request leaves the transaction open. The club request exists to get
  // one more reply, and that carries the answer with transaction id 1.
  Answer(++serial);
  ClubCGMessage::CG_Join_Club(7);
  Answer(++serial, &later);
  EXPECT_EQ(showing.GetResult()->transactionId, 1);
}

TEST_F(RequestEnds, TheReconnectPanelEndsTheLocksOfAllRequests) {
  Input input(world);
  const PointerEvents pointer(world, input);
  // Nothing is answered in this test, so this request keeps the others waiting until the reconnect
  // panel comes up.
  SystemCGMessage::CG_Sys_GetTime(true);
  for (int second = 0; second < 10; ++second) Wait(1);
  PantheonCGMessage::CG_Statue_Uplv_Info(1, true, ended);
  PantheonCGMessage::CG_Draw_Part(1, false, ended);  // waits in the queue
  // Touches must stay locked in each second up to the panel, and be free once it shows, or it
  // could not be pressed. The limit of 60 seconds ends the loop if no panel comes.
  for (int second = 0; second < 60 && !ui.reconnect; ++second) {
    EXPECT_TRUE(pointer.ignoreAll.Held());
    Wait(1);
  }
  EXPECT_FALSE(pointer.ignoreAll.Held());
  EXPECT_THAT(ends, IsEmpty()) << "they may still be answered";
}

TEST_F(RequestEnds, ATransactionEndsWithItsAnswerWhereverThatComes) {
  GC_Show_CrossArena_Msg answer;
  for (const int32_t feedback : {kSuccess, -5}) {
    answer.feedback = feedback;
    ++answer.transactionId;
    // Each round uses two serials: transaction 1 has 1 and 2, transaction 2 has 3 and 4. The first
    // belongs to the request itself, the second to the club request whose reply brings the answer.
    const auto serial = static_cast<int16_t>(answer.transactionId * 2 - 1);
    CrossArenaCGMessage::CG_Show_CrossArena(1, 1, true, ended);
    Answer(serial);
    EXPECT_THAT(ends, IsEmpty());
    ClubCGMessage::CG_Join_Club(7, true);
    Answer(serial + 1, &answer);
    // Taking the lines out leaves an empty list for the next round.
    EXPECT_THAT(std::exchange(ends, {}),
                ElementsAre(feedback == kSuccess ? done : Join(int{RequestEnd::Refused}, " -5")));
  }
}

TEST_F(RequestEnds, AForgottenTransactionAndALogoutEndTheWaitingToo) {
  CrossArenaCGMessage::CG_Show_CrossArena(1, 1, true, ended);
  Answer(1);
  // Empty replies keep the connection alive while the transaction goes unanswered, until it is
  // given up. The bound on the serial stops the test if that does not happen.
  for (int16_t serial = 2; serial < 40 && ends.empty(); ++serial) {
    Wait(5);
    Answer(serial);
  }
  EXPECT_THAT(std::exchange(ends, {}), ElementsAre(Join(int{RequestEnd::Unanswered}, " 0")));

  CrossArenaCGMessage::CG_Show_CrossArena(1, 1, true, ended);
  // The first request is waiting at the logout and the second is sent after it; both have to end
  // as dropped.
  net.ClearAllData();
  CrossArenaCGMessage::CG_Show_CrossArena(1, 1, true, ended);
  Wait(0.1);
  const std::string dropped = Join(int{RequestEnd::Dropped}, " 0");
  EXPECT_THAT(ends, ElementsAre(dropped, dropped));

  net.SetUrl("http://server/hr?uid=1");
  // Clears the posts so far, so that the count below covers the time after the new address alone.
  // A second post would be a poll for one of the dropped transactions.
  http.Clear();
  Wait(0.3);
  EXPECT_EQ(Posts(), 1u) << "the server is polled for a request that it never got";
}

TEST_F(RequestEnds, ALockOnTouchesEndsWithItsRequestHoweverThatEnds) {
  Input input(world);
  const PointerEvents pointer(world, input);
  // The answer has to come first, because it relies on serial 1, the first request after the
  // constructor's.
  const std::pair<RequestEnd::How, std::function<void()>> ways[] = {
      {RequestEnd::Done, [&] { Answer(1); }}, {RequestEnd::Dropped, [&] { net.ClearAllData(); }}};
  for (const auto& [how, end] : ways) {
    SCOPED_TRACE(int{how});
    PantheonCGMessage::CG_Draw_Part(10, true, ended);
    Wait(0.1);
    EXPECT_TRUE(pointer.ignoreAll.Held());
    end();
    Wait(0.1);
    EXPECT_FALSE(pointer.ignoreAll.Held());
    EXPECT_THAT(std::exchange(ends, {}), ElementsAre(Join(int{how}, " 0")));
  }
}

}  // namespace
}  // namespace game
