/*
 * Checks what the static senders hand over: the bytes of the body, and the same body as text. A
 * Recorder takes the place of the real sink by being constructed, since the senders are given no
 * reference to it, so each test makes one before it sends. All requests stay in sent as text,
 * while bytes has the last body alone.
 */
#include <gmock/gmock.h>

#include "net/request_sink.h"
#include "protocol/arena.h"
#include "protocol/club.h"
#include "protocol/cross_arena.h"
#include "protocol/elite_transcript.h"
#include "protocol/message_ids.h"
#include "protocol/message_text.h"
#include "protocol/role.h"
#include "protocol/war.h"

namespace game {
namespace {

using testing::ElementsAre;

// The using declaration keeps the base's other overloads of SendPackage visible, which the
// override would hide.
class Recorder : public RequestSink {
 public:
  using RequestSink::SendPackage;
  void SendPackage(int16_t id, ByteView body, bool needWait, RequestEnded) override {
    // The id has to be in the message tables, as the result of the search is used unchecked. A
    // request that does not lock the screen is marked "quietly".
    sent.push_back(MessageText(*FindMessage(id), body) + (needWait ? "" : " quietly"));
    // Copied, because the view does not own the bytes of the body.
    bytes.assign(body.begin(), body.end());
  }
  // A fixed rule instead of a counter, so a test can foretell the id: message 20500 gets
  // transaction 120500.
  int32_t GenAsnycTransactionId(int16_t id) override { return id + 100000; }
  void ReceiveAsyncTransactionId(int32_t, int32_t) override {}
  void ReceiveFeedback(int32_t) override {}

  std::vector<std::string> sent;
  Bytes bytes;
};

TEST(Senders, WriteTheFieldsAndAnEmptyBlock) {
  Recorder requests;
  ClubCGMessage::CG_Join_Club(0x1'0000'0005, false);
  EXPECT_THAT(requests.bytes, ElementsAre(0, 0, 0, 1, 0, 0, 0, 5, 0, 0));
  WarCGMessage::CG_Get_War_Star_Reward({3, 7});
  // A list starts with its count in four bytes, here 2. The last two zeros are the size of the
  // empty block.
  EXPECT_THAT(requests.bytes, ElementsAre(0, 0, 0, 2, 0, 0, 0, 3, 0, 0, 0, 7, 0, 0));
  RoleCGMessage::CG_Rename("\u706f");
  // The length of a text counts its UTF-8 bytes, so this single character has length 3.
  EXPECT_THAT(requests.bytes, ElementsAre(0, 0, 0, 3, 0xE7, 0x81, 0xAF, 0, 0));
  ArenaEmbattleInfo place;
  place.heroKey = 9;
  place.index = 1;
  ArenaCGMessage::CG_Arena_Embattle_Hero({MakeShared<ArenaEmbattleInfo>(place)});
  EXPECT_THAT(requests.sent,
              ElementsAre("CG_Join_Club {id: 4294967301} quietly", "CG_Get_War_Star_Reward {id: [3, 7]}",
                          "CG_Rename {name: \"\u706f\"}",
                          "CG_Arena_Embattle_Hero {arenaEmbattleList: [{heroKey: 9, index: 1, heroId: 0}]}"));
}

TEST(Senders, SomeFillFieldsThemselvesOrTakeThemInAnotherOrder) {
  Recorder requests;
  CrossArenaCGMessage::CG_Show_CrossArena(2, 1);  // with a transaction of its own
  CrossArenaCGMessage::CG_Matching_Fight(77);     // with the caller's
  LampPosBean place;
  // The place is passed first but the param is written first: the text follows the order on the
  // wire. Only the beginning is compared, as the fields of the place do not matter here.
  EliteTranscriptCGMessage::CG_Show_Lattice_Info(place, "left");
  ArenaCGMessage::CG_Show_Arena();
  EXPECT_THAT(requests.sent,
              ElementsAre("CG_Show_CrossArena {rankType: 2, transactionId: 120500, type: 1}",
                          "CG_Matching_Fight {transactionId: 77}",
                          testing::StartsWith("CG_Show_Lattice_Info {param: \"left\", posInfo: {"),
                          "CG_Show_Arenanew {}"));
}

TEST(MessageText, HidesSecretsAndShowsBrokenBodiesAsFarAsTheyGo) {
  Recorder requests;
  RoleCGMessage::CG_Role_Bind(5, "hush");
  EXPECT_EQ(requests.sent.back(), "CG_Role_Bind {bindPassportId: 5, bindUniqueKey: ***}");
  // Ten bytes hold the eight of the id and half of the four that give the key's length, hence the
  // break at byte 8 with 4 wanted and 2 left.
  requests.bytes.resize(10);
  EXPECT_EQ(
      MessageText(*FindMessage("CG_Role_Bind"), requests.bytes),
      "CG_Role_Bind {bindPassportId: 5, bindUniqueKey:  ... message broken at byte 8: 4 wanted, 2 left");
}

}  // namespace
}  // namespace game
