/*
 * Sends a server's answers through the game's receivers and checks who hears of them: a handler,
 * the player, the screens or the log. The fixture plays the ports above the network and, like the
 * handlers here, notes what it is told in happened, so one list shows both what was called and in
 * which order. Receivers are registered anew for each test.
 */
#include "protocol/answers.h"

#include <gmock/gmock.h>

#include "data_types/Club_GC_Club_Rank_Msg.h"
#include "data_types/MoneyTreeShowAward.h"
#include "net/request_sink.h"
#include "protocol/club.h"
#include "protocol/codec.h"
#include "protocol/crossplane.h"
#include "protocol/goldtree.h"
#include "protocol/message_ids.h"
#include "protocol/tumbling.h"

namespace game {
namespace {

using testing::ElementsAre;

// Global, because the static handlers and the log listener have no fixture to write to; the
// fixture empties it before each test.
std::vector<std::string> happened;
std::string Published(DataType dataType) { return Join("published ", static_cast<int>(dataType)); }

struct ClubGCHandler {
  static void GC_Join_Club(const Shared<GC_Join_Club_Msg>& msg) {
    happened.push_back(Join("joined ", msg->clubId));
  }
  static void GC_Acknowledge(const Shared<GC_Acknowledge_Msg>&) {}
  static void GC_CrossPlane_Fight(const Shared<GC_CrossPlane_Fight_Msg>& msg) {
    happened.push_back(Join("fight ", msg->feedback));
  }
  static void GC_Tumbling_Item_ILR(const Shared<GC_Tumbling_Item_ILR_Msg>& msg) {
    happened.push_back(Join("item ", msg->feedback));
  }
};
// Nothing names this object again: its construction is what makes the handlers known to
// RegisterReceivers. GC_Acknowledge is in the list only to be reported as never called.
const AnswerHandlers kHandlers{ClubGCHandler::GC_Join_Club, ClubGCHandler::GC_CrossPlane_Fight,
                               ClubGCHandler::GC_Tumbling_Item_ILR, ClubGCHandler::GC_Acknowledge};

// A server's answers, and what the game above would be told.
class Answers : public testing::Test, AnswerPorts, RequestSink {
 protected:
  Answers() {
    happened.clear();
    // Must come before the registration, whose complaints go to the log. They are then moved to
    // at_start_, which leaves happened empty for the test.
    SetLogListener([](LogKind, std::string_view line) { happened.emplace_back(line); });
    RegisterReceivers(receivers_);
    at_start_ = std::exchange(happened, {});
  }
  ~Answers() override { SetLogListener({}); }

  // Encodes the answer and lets the receiver with its id decode it again, so the codec takes part.
  // The message must have a receiver, since the result of Find is called directly.
  void Arrive(const MessageRecord& answer) {
    Bytes bytes;
    WireWriter to(bytes);
    WriteRecord(to, answer);
    WireReader payload(bytes);
    (*receivers_.Find(answer.Type().id))(payload);
  }

  // True means refused, and a receiver that asks here then usually spares its handler; success
  // must give false or no handler would run.
  bool ShowGCMessageError(int32_t feedback) override {
    if (feedback != kSuccess) happened.push_back(Join("refused ", feedback));
    return feedback != kSuccess;
  }
  void Publish(DataType dataType, Args payload) override {
    happened.push_back(Published(dataType));
    published = std::move(payload);
  }
  void SendPackage(int16_t, ByteView, bool, RequestEnded) override {}
  int32_t GenAsnycTransactionId(int16_t) override { return 0; }
  void ReceiveAsyncTransactionId(int32_t transaction, int32_t feedback) override {
    happened.push_back(Join("ended ", transaction, " with ", feedback));
  }
  void ReceiveFeedback(int32_t) override {}

  ReceiverTable receivers_;
  std::vector<std::string> at_start_;
  Args published;
};

TEST_F(Answers, SuccessReachesTheHandlerAndARefusalThePlayer) {
  GC_Join_Club_Msg join;
  join.clubId = 7;
  join.feedback = kSuccess;
  Arrive(join);
  join.feedback = -5;
  Arrive(join);
  EXPECT_THAT(happened, ElementsAre("joined 7", "refused -5"));
}

TEST_F(Answers, ARefusalEndsItsTransactionAndReachesTheFewHandlersThatAskForIt) {
  GC_CrossPlane_Fight_Msg fight;
  fight.feedback = -2261;
  fight.transactionId = 31;
  Arrive(fight);
  // The transaction ends first, then the player is told, and only then does the handler get the
  // refusal.
  EXPECT_THAT(happened, ElementsAre("ended 31 with -2261", "refused -2261", "fight -2261"));

  happened.clear();
  GC_Tumbling_Item_ILR_Msg item;
  item.feedback = -2194;
  Arrive(item);
  EXPECT_THAT(happened, ElementsAre("item -2194"));  // which tells the player itself
}

TEST_F(Answers, SomeOnlyTellTheScreens) {
  GC_Club_Rank_Msg ranks;
  ranks.feedback = kSuccess;
  Arrive(ranks);
  ASSERT_EQ(published.size(), 1u);
  // The ranks go out as the whole message, while the award below is published as a plain 0.
  EXPECT_TRUE(published[0].Is<Shared<GC_Club_Rank_Msg>>());

  GC_Award_GoldTree_Msg award;
  award.feedback = kSuccess;
  Arrive(award);
  EXPECT_EQ(published, Args{0});
  EXPECT_THAT(happened, ElementsAre(Published(EmDataType::Club_GC_Club_Rank_Msg),
                                    Published(EmDataType::MoneyTreeShowAward)));
}

TEST_F(Answers, WithoutAHandlerTheLogSaysSo) {
  GC_Quit_Club_Msg quit;
  quit.feedback = kSuccess;
  Arrive(quit);
  EXPECT_THAT(happened, ElementsAre("nothing listens to GC_Quit_Club"));
}

TEST_F(Answers, AHandlerThatNoListCallsIsReportedAtStart) {
  EXPECT_THAT(at_start_, ElementsAre(testing::HasSubstr("the handler of GC_Acknowledge is never called")));
}

TEST_F(Answers, AFewHaveNoReceiver) {
  EXPECT_FALSE(receivers_.Find(NetMessageType::GC_EquipMaster_Active));
  EXPECT_TRUE(receivers_.Find(NetMessageType::GC_Boss_battle_reward));
}

}  // namespace
}  // namespace game
