/*
 * Checks the chat room of an alliance war from the outside. Server answers start the war, a
 * scripted room service records each entering and leaving, and the tests read the lines that
 * ChatDataCenter keeps. The service is made before the token arrives, because the token sets off
 * the calls to it. Time is moved on with Frames() and Settle(), so the number of frames decides
 * how many tries the client has made. The last test uses no scripted service and works with the
 * local room's own history.
 */
#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/chat/chat_data_center.h"
#include "data/chat/rtm_tool.h"
#include "enums/tasks.h"
#include "features/profiles/public/profile.h"
#include "support/game_test.h"
#include "support/log.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;

std::vector<std::string> RoomTexts() {
  std::vector<std::string> texts;
  for (const auto& line : ChatDataCenter::State().crossAllenseList) texts.push_back(line->_data->content);
  return texts;
}

class RoomTest : public GameTest {
 protected:
  // The war of the alliances, whose chat room has the number of its activity.
  void StartWar(int32_t id) {
    Answer("GC_Show_Activity",
           Join(R"({"activityList": [{"operType": 1, "type": 484, "endTime": "now+2d", "activityId": )", id,
                "}]}"));
  }
};

// Lets everybody in, after so many refusals.
struct RoomService : RoomChatPort {
  struct Client : RTMClient {
    explicit Client(RoomService& service) : service(service) {}
    void Login(const std::string&, Done done) override { done(0); }
    void EnterRoom(int64_t room, Done done) override {
      service.calls.push_back(Join("enter ", room));
      // A nonzero code is a refusal. With refusals at 3 the first three tries get 1 and the fourth
      // gets 0; the counter then goes below zero, which still lets everybody in.
      done(service.refusals-- > 0);
    }
    void LeaveRoom(int64_t room) override { service.calls.push_back(Join("leave ", room)); }
    // The callback is dropped, so a room entered through this service gets no history and the
    // recorded calls are all there is to compare.
    void FetchRoomChat(int64_t, int32_t, Callback<int32_t, const std::vector<RTMMessage>&>) override {}
    void Translate(const std::string& text, std::string_view,
                   Callback<int32_t, const std::string&> done) override {
      done(0, text + "!");
    }
    RoomService& service;
  };
  std::unique_ptr<RTMClient> CreateClient(Purpose, int64_t) override {
    return std::make_unique<Client>(*this);
  }
  // Clients hold a reference to this service, so the login's state is reset while the service
  // still exists.
  ~RoomService() override { ResetPerLogin(); }

  int refusals = 0;
  std::vector<std::string> calls;
};

// The sender stands in the attributes: "server,name,level,head,frame,vip,role key,power[,heroes]".
TEST_F(RoomTest, ABadMessageIsDroppedAloneAndALargeRoleKeyIsRead) {
  // The history comes newest first and is kept oldest first. In the second message the comma in
  // the name shifts the fields, so "nn" stands where the level belongs; its sender 4 is noted as
  // dirty. The third has no attributes and is left out without a note.
  ChatDataCenter::SetRoomHistory(
      {{.stringMessage = "last", .attrs = "7,Ann,9,1001,0,0,90000000000007,5,10017:9|10087:8"},
       {.fromUid = 4, .stringMessage = "comma", .attrs = "7,A,nn,9,1001,0,0,4,5"},
       {.stringMessage = "a file"},
       {.stringMessage = "first", .attrs = "7,Bob,9,1001,0,0,3,5"}});
  EXPECT_THAT(RoomTexts(), ElementsAre("first", "last"));
  EXPECT_THAT(RtmTool::dirtyDataList(), ElementsAre(4));
  EXPECT_EQ(TakeErrors().size(), 1u);

  // This key needs more than 32 bits, so it must pass from the attributes to the profile as an
  // int64_t.
  profiles::Open(int64_t{90'000'000'000'007}, OtherPlayerInfoType::CrossAlliance);
  Settle();
  EXPECT_THAT(Texts(), Contains("Ann (S7)"));
  EXPECT_TRUE(IsShown("formationGrid/1"));
  EXPECT_FALSE(IsShown("addFriendBtn"));

  // A hundred new lines leave 20, so the list is cut at its limit while it grows.
  for (int i = 0; i < 100; ++i) ChatDataCenter::WorldOutContentFromSDK({.attrs = "7,Bob,9,1001,0,0,3,5"});
  EXPECT_EQ(RoomTexts().size(), 20u);
}

TEST_F(RoomTest, TheRoomIsEnteredWithGrowingPausesAfterAKickOutAndForTheNextWar) {
  RoomService service;
  service.refusals = 3;
  ListedActivities::RemoveActivityFromList(484);  // the player's own war
  StartWar(5);
  RtmTool::ServerBackChat("token");
  // Tries at 0, 1 and 3 seconds mean pauses of 1 and 2 seconds. The next pause is longer than what
  // is left of these 150 frames; the fourth try, the first to be let in, falls into the 90 after
  // them.
  Frames(150);
  EXPECT_EQ(service.calls.size(), 3u) << "at 0, 1 and 3 seconds";
  Frames(90);
  EXPECT_TRUE(RtmTool::enterRoomFlag());

  // Cleared so that only what follows the kick-out is compared. Being kicked out brings no "leave
  // 5" of its own: that one comes when war 5 is taken off the list.
  service.calls.clear();
  RTMToolQuestProcessor::KickoutRoom(5);
  Frames(300);
  ListedActivities::RemoveActivityFromList(5);
  StartWar(6);
  Frames(60);
  ResetPerLogin();
  EXPECT_THAT(service.calls, ElementsAre("enter 5", "leave 5", "enter 6", "leave 6"));
}

TEST_F(RoomTest, TwoTranslationsOfOneFrameAreBothKept) {
  RoomService service;
  RtmTool::ServerBackTranslate("token");
  const ChatLines lines = ChatDataCenter::State().worldChatList;
  // No frame runs between the two requests, so the second must not take the place of the first.
  // The service adds "!" to the text it was given, which shows whose answer each line got.
  for (const int index : {0, 1})
    RtmTool::TranslateHorn(Join(index), lines[index]->worldOutId, EmTalkMsgType::World);
  EXPECT_EQ(lines[0]->translated, "0!");
  EXPECT_EQ(lines[1]->translated, "1!");
}

TEST_F(RoomTest, AnEmptyTokenIsAskedForAgainOnlyAfterAPause) {
  Sent();
  RtmTool::ServerBackTranslate("");
  TakeErrors();
  // After 15 frames the pause still holds; after 45 in all the request has gone out, once.
  Frames(15);
  EXPECT_THAT(Sent(), testing::IsEmpty());
  Frames(30);
  EXPECT_THAT(Sent(), ElementsAre("CG_Client_GetToken"));
}

TEST_F(RoomTest, TheLocalRoomGivesItsHistoryAndPushesNewLinesWithoutLoggingItsToken) {
  // Made before the room starts, so that it also catches what is logged while the token is fetched
  // and used.
  LoggedLines logged;
  StartWar(5);
  RtmTool::StartChatRtm();
  Settle();
  RtmTool::FetchRoomLines();
  Settle();
  SystemCGMessage::CG_Send_WorldOut(static_cast<int32_t>(EmTalkMsgType::CrossAlliance), "Hold the line",
                                    CommonParamBean());
  Frames(150);
  EXPECT_THAT(RoomTexts(), ElementsAre("The north fort is ours.", "Not for long!", "Hold the line"));
  // 32 hexadecimal digits in a row count as a token, wherever in a logged line they stand.
  EXPECT_THAT(logged.Take(), testing::Not(Contains(testing::ContainsRegex("[0-9a-f]{32}"))));
}

}  // namespace
}  // namespace game
