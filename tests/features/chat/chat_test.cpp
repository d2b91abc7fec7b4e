/*
 * Drives the chat window, the horn and the club's red dot with typed text and taps, then checks
 * the requests sent, the stored lines and the labels on screen. Lines get in by the send button,
 * as JSON through Answer, or through Hear, which hands one straight to ChatDataCenter. The tests
 * find them again by counting from the end of the list, because a neighbour's reply may follow the
 * player's own line. Serve sets whether requests are answered as usual, refused or left open,
 * which shows what the window keeps and what it may still send meanwhile. The last test checks the
 * text helpers without any window.
 */
#include <ctime>
#include <set>

#include "core/deadline.h"
#include "data/chat/chat_data_center.h"
#include "data/chat/rtm_tool.h"
#include "data/dots/dots.h"
#include "data/friends/friend_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_share.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data/system/system_data_center.h"
#include "data_types/SYSTEM_TIME.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/ui/input_field.h"
#include "engine/ui/markup.h"
#include "enums/game_flow.h"
#include "enums/red_points.h"
#include "enums/tasks.h"
#include "features/chat/chat_text.h"
#include "panels/FriendPanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "panels/TalkPanel.h"
#include "panels/UseHornPanel.h"
#include "shell/data_hub.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "tables/rows/team_fights.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

class ChatTest : public GameTest {
 protected:
  static ChatLines& World() { return ChatDataCenter::State().worldChatList; }
  // The path is fixed at the call, so it has to be asked for again after each new line. It needs
  // at least one line in the list.
  static std::string Newest() { return Join("grid/", World().size() - 1); }
  UISuperGrid& Grid() { return *Find("grid").GetComponentInChildren<UISuperGrid>(); }
  std::string Typed() { return Find("inputWords").GetComponent<UIInput>()->Value(); }

  // A line of a neighbour arrives, without a frame.
  Shared<WorldOut> Hear(std::string_view text, std::string_view name = "Wren") {
    const auto line = MakeShared<WorldOut>();
    line->uid = 20'070'001;
    line->image = 1011;
    line->name = name;
    line->content = text;
    // The counter is added to keep the times rising even when the clock stands still: the third
    // line is stamped three past the server's time.
    line->creatTime = ServerNow() + ++heard_;
    const auto answer = MakeShared<GC_WorldOut_Content_Msg>();
    answer->worldOutList = MakeShared<List<Shared<WorldOut>>>(std::vector{line});
    ChatDataCenter::WorldOutContent(answer);
    // The very object that was handed over, so that a test can still alter the line before it is
    // drawn, or count its owners later.
    return line;
  }
  // A hundred lines a second.
  void Flood(int seconds) {
    // 25 frames for each second with 4 lines in each make the hundred.
    for (int frame = 0; frame < seconds * 25; ++frame) {
      // Adds 0 to 69 letters by turns, so that the lines differ in length.
      for (int line = 0; line < 4; ++line) Hear(Join("Line ", heard_, std::string(heard_ % 70, 'o')));
      Frames(1, 1.0 / 25);
    }
  }

  int heard_ = 0;
};

TEST_F(ChatTest, AKeeperTalksMakesAFriendGivesHimAPointAndSendsAReport) {
  constexpr int64_t kBramblewick = 20'050'001;
  Open(panels::TalkPanel);
  Type("inputWords", "Good evening!");
  Tap("send");
  Pass(1);  // a neighbour answers, whose line is the newest then
  EXPECT_THAT(Texts(Join("grid/", World().size() - 2, "/mine")), Contains("Good evening!"));
  EXPECT_EQ(Typed(), "");
  EXPECT_TRUE(Find("inputWords").GetComponent<UIInput>()->IsSelected());
  // Sent right after the first line, this one meets the pause between lines: a hint appears and
  // the text stays in the field.
  Type("inputWords", "Anybody there?");
  Tap("send");
  EXPECT_THAT(Texts(), Contains("Catch your breath before the next line."));
  EXPECT_EQ(Typed(), "Anybody there?");

  Tap(Newest() + "/other/face");
  EXPECT_THAT(Texts("OtherPlayerInfoPanel"), Contains("ID 20050001"));
  Tap("addFriendBtn");
  EXPECT_TRUE(FriendDataCenter::IsMyFriend(kBramblewick));

  Open(panels::FriendPanel);
  // Relies on the new friend standing at index 4; the check on kBramblewick below fails if the
  // order changes.
  Find("friendListGrid").GetComponentInChildren<UISuperGrid>()->SelectItem(4);
  Tap("friendListGrid/4/sendFirendshipBtn");
  EXPECT_TRUE(FriendDataCenter::IsSendFriendship(kBramblewick));
  Close(panels::FriendPanel);

  Tap("feedbackBtn/button");
  for (const char* step : {"write", "typeSelect", "choiceGrid/1"}) Tap(step);
  Type("messageInput", "The mill is too hard");
  Tap("send");
  Tap("without");
  EXPECT_THAT(Sent(), Contains(HasSubstr("The mill is too hard")));

  SignInAgain();
  // After the new login the history holds the player's line again, still one place before the
  // neighbour's answer.
  EXPECT_EQ(World()[World().size() - 2]->_data->content, "Good evening!");
}

TEST_F(ChatTest, SendingIsCheckedLimitedAndPaced) {
  Open(panels::TalkPanel);
  // This also empties the record, so the check after the blank line sees only what that tap has
  // sent.
  EXPECT_EQ(std::ranges::count(Sent(), "CG_Update_Role"), 1);
  Type("inputWords", "  ");
  Tap("send");
  EXPECT_THAT(Sent(), IsEmpty());

  // The last character takes three bytes in UTF-8. It no longer fits behind the 79 letters and is
  // dropped whole, without leaving a part of its bytes.
  Type("inputWords", std::string(79, 'a') + "灯");
  EXPECT_EQ(Typed(), std::string(79, 'a'));
  Tap("send");
  Sent();
  Type("inputWords", "Too soon");
  Tap("send");
  EXPECT_THAT(Sent(), IsEmpty());
  EXPECT_EQ(Typed(), "Too soon");
}

TEST_F(ChatTest, WhatIsWrittenBeforeTheAnswerComesStays) {
  Open(panels::TalkPanel);
  Tap("inputWords");
  // The line break sends the first word, and the next is typed one frame later, before Settle lets
  // the answer in. Clearing the field on that answer must not take the new word along.
  for (const std::string_view keys : {"One", "\n", "Two"}) {
    Input::Current().Type(keys);
    Frames(1);
  }
  Settle();
  EXPECT_EQ(Typed(), "Two");
}

TEST_F(ChatTest, ALineNeedNotWaitForWhatTheWindowAsksEachMinute) {
  Open(panels::TalkPanel);
  Tap("inputWords");
  Input::Current().Type("Good evening");
  Pass(58);
  // Falls silent two seconds before the minute is up, so that the request of that minute goes out
  // and stays unanswered.
  Serve(Serving::Silent);
  Pass(3);
  // Without that open request the rest would prove nothing, hence ASSERT.
  ASSERT_THAT(Sent(), Contains("CG_Update_Role"));
  Serve(Serving::Usual);
  Input::Current().Type("\n");
  // Two frames are all the line gets, so it cannot have waited for the open request.
  Frames(2);
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Send_WorldOut")));
}

TEST_F(ChatTest, ARefusedLineIsKeptAndCanBeSentAtOnce) {
  Open(panels::TalkPanel);
  Serve(Serving::Refusing);
  Type("inputWords", "Anybody there?");
  Tap("send");
  EXPECT_EQ(Typed(), "Anybody there?");
  Serve(Serving::Usual);
  Sent();
  // Two things at once: the refused try has started no pause, and a double tap sends the line only
  // once.
  TapQuickly("send", 2);
  Settle();
  EXPECT_EQ(
      std::ranges::count_if(Sent(), [](const auto& sent) { return sent.starts_with("CG_Send_WorldOut"); }),
      1);
  EXPECT_EQ(Typed(), "");
}

TEST_F(ChatTest, AHeroGoesOnlyWithALineThatNamesHim) {
  ShareHero(HeroQueries::GetAllHero().front()->Key(), /*showSource=*/false);
  Settle();
  // Begins with a bracketed word that is not the hero's caption; brackets alone must not attach
  // him.
  Type("inputWords", "[LFG] one more for the tower");
  Tap("send");
  Pass(1);
  EXPECT_EQ(World()[World().size() - 2]->_data->content, "[LFG] one more for the tower");
  EXPECT_FALSE(IsShown(Join("grid/", World().size() - 2, "/mine/shareHeroComponent")));
}

TEST_F(ChatTest, ASharedHeroIsSentOnceAndBecomesALink) {
  ShareHero(HeroQueries::GetAllHero().front()->Key(), /*showSource=*/false);
  Settle();
  Tap("send");
  Pass(1);
  // Sending uses the share up, so a caption typed afterwards finds no hero.
  EXPECT_EQ(SharedHeroIn("[Gerwin] again"), 0);
  Sent();
  Serve(Serving::Silent);
  Tap(Join("grid/", World().size() - 2, "/mine/shareHeroComponent"));
  EXPECT_THAT(Sent(), Contains(StartsWith("CG_Hero_Info uid=10010002")));
}

TEST_F(ChatTest, ALineWithoutASharedHeroIsPlain) {
  CommonParamBean nothing;
  // Marked as a shared hero but without any data for one; the line still has to arrive as plain
  // text.
  nothing.type = static_cast<int32_t>(EmTalkParamType::ShareHero);
  SystemCGMessage::CG_Send_WorldOut(static_cast<int32_t>(EmTalkMsgType::Club), "To arms!", nothing);
  Settle();
  EXPECT_EQ(ChatDataCenter::Lines(EmTalkMsgType::Club).back()->_data->content, "To arms!");
}

class ClubChatTest : public GameTest {
 protected:
  ClubChatTest() : GameTest("member") {}
};

TEST_F(ClubChatTest, TheCityTellsOfTheClubsWordsUntilTheChatIsOpen) {
  constexpr const char* kHello =
      R"({"worldOutList": [{"uid": 20070001, "image": 1011, "headFrameId": 0, "msgtype": 1, "content": "Tea?"}]})";
  const auto lit = [] { return IsDotLit(EmRedPointType::CLUBCHAT_RESET); };
  Answer("GC_WorldOut_Content", kHello);
  EXPECT_TRUE(lit());
  Open(panels::TalkPanel);
  // Opening the window is enough to put out the city's dot, although the club's tab has not been
  // read. The dot on that tab stays until it is tapped.
  EXPECT_FALSE(lit());
  EXPECT_TRUE(IsShown("clubDot"));
  Tap("clubTab");
  EXPECT_FALSE(IsShown("clubDot"));
  // The club's lines are in view now, so another one counts as read on arrival.
  Answer("GC_WorldOut_Content", kHello);
  Pass(1);
  EXPECT_FALSE(lit());

  Type("inputWords", "Coming!");
  Tap("send");
  EXPECT_TRUE(ChatDataCenter::Lines(EmTalkMsgType::Club).back()->IsMine());

  Close(panels::TalkPanel);
  // Carries the player's own uid and comes after the window was closed, when a neighbour's line
  // would light the dot.
  Answer("GC_WorldOut_Content", Join(R"({"worldOutList": [{"uid": )", MUtils::GetSelfUID(),
                                     R"(, "msgtype": 1, "content": "Thanks!"}]})"));
  EXPECT_FALSE(lit()) << "he knows what he has said";
}

TEST_F(ClubChatTest, TheLinesThatComeWithTheLoginAreNoNews) {
  ChatDataCenter::ReadClubMessages();
  const GameState before = GameStateManager::Instance().GetCurState();
  GameStateManager::Instance().ChangeGameState(GameState::GS_LOGIN);
  // The time lies far ahead, so the line is newer than anything read before. Only the login state
  // can be what keeps the dot dark.
  Answer("GC_WorldOut_Content", R"({"worldOutList": [
      {"uid": 20070001, "msgtype": 1, "content": "Tea?", "creatTime": 4000000000000}]})");
  GameStateManager::Instance().ChangeGameState(before);
  EXPECT_EQ(ChatDataCenter::Lines(EmTalkMsgType::Club).back()->_data->content, "Tea?");
  EXPECT_FALSE(IsDotLit(EmRedPointType::CLUBCHAT_RESET));
  EXPECT_FALSE(ChatDataCenter::State().hasNewClubMsg);
}

TEST_F(ClubChatTest, WhatWasSaidMeanwhileStandsThereOnce) {
  ComeBackAfter(24);
  for (const EmTalkMsgType channel : {EmTalkMsgType::World, EmTalkMsgType::Club}) {
    // A line is known by its time and its sender; emplace reports false for a pair that is already
    // there. The check for emptiness below keeps the loop from passing without a line.
    std::set<std::pair<int64_t, std::string>> said;
    for (const auto& line : ChatDataCenter::Lines(channel))
      EXPECT_TRUE(said.emplace(line->_data->creatTime, line->_data->name).second) << line->_data->content;
    EXPECT_FALSE(said.empty());
  }
}

TEST_F(ChatTest, EachLinkSendsItsRequest) {
  const struct {
    EmTalkMsgType channel;
    // The line is a piece of JSON that completes the message below. The first key, 5000000000, is
    // beyond 32 bits and has to come back whole in the request.
    const char *line, *link, *request;
  } cases[] = {{EmTalkMsgType::RedPacket, R"("giftKey": 5000000000)", "objRedPacket",
                "CG_Show_ChargeFee giftKey=5000000000"},
               {EmTalkMsgType::Club, R"("giftKey": 1001701, "content": "")", "clubDonationGoto",
                "CG_Get_Club_Id type=1"},
               {EmTalkMsgType::ClubJoin,
                R"("content": "[Moths] Come", "chatParam": {"type": 2, "stringParamList": ["77"]})",
                "shareClubComponent", "CG_Join_Club id=77"}};
  Open(panels::TalkPanel);
  // Only the request matters here; refusing it keeps one case from changing the state for the
  // next.
  Serve(Serving::Refusing);
  RoleDataCenter::Info().clubId = RoleDataCenter::Info().clubLv = 1;
  for (const auto& each : cases) {
    const auto channel = static_cast<int>(each.channel);
    // Leaves the answer's line as the only one in its channel, so that the link's name can mean no
    // other.
    ChatDataCenter::Lines(each.channel).clear();
    Answer("GC_WorldOut_Content",
           Join(R"({"worldOutList": [{"uid": 20070001, "image": 1011, "headFrameId": 0, "msgtype": )",
                channel, ", ", each.line, "}]}"));
    // The tabs are numbered like the channels, so the channel's value selects its tab.
    Find("tabCtrl").GetComponentInChildren<UITabCtrl>()->SelectTab(channel);
    Pass(1);
    Tap(each.link);
    EXPECT_THAT(Sent(), Contains(each.request));
  }
}

TEST_F(ChatTest, ATeamIsJoinedOnlyAtALevelWithinReachAndOnItsDays) {
  const auto recruit = [&](const char* level) {
    Answer(
        "GC_WorldOut_Content",
        Join(
            R"({"worldOutList": [{"uid": 20070001, "image": 1011, "headFrameId": 0, "msgtype": 3, "giftKey": 9,
      "creatTime": )",
            ++heard_, R"(, "content": ")", level, "\"}]}"));
    Pass(1);
    Sent();
    // Each call adds one line to a list that holds no others, so the count gives the index: the
    // first line is at 0.
    Tap(Join("grid/", heard_ - 1, "/lblTeamJoinIn"));
    return Sent();
  };
  static TeamFightingTemplateVO levels[3]{};
  for (int32_t order = 1; auto& level : levels) {
    level.id = 9000 + (level.battleOrder = order++);
    level.openWeek = "1,2,3,4,5,6,7";
  }
  // The rows now are 9001 with order 1 on all days, 9002 with order 2 on all days, and 9003 with
  // order 1 on none. Thus 9002 can fail only by its level and 9003 only by its day.
  levels[2].battleOrder = 1;
  levels[2].openWeek = "8";  // on no day
  Table& table = *FindTable("TeamFightingTemplateVO");
  const Rows loaded = table.Current();
  table.Init({reinterpret_cast<std::byte*>(levels), std::size(levels)});
  Open(panels::TalkPanel);
  Tap("teamTab");
  Serve(Serving::Refusing);
  EXPECT_THAT(recruit("9002"), Contains("CG_Quick_Join_Team type=3 teamId=9")) << "not told yet";
  // An empty list means that no level has been opened yet, which leaves only those of order 1
  // within reach.
  Answer("GC_Show_Open_Level", R"({"list": []})");
  EXPECT_THAT(recruit("9001"), Contains("CG_Quick_Join_Team type=3 teamId=9"));
  EXPECT_THAT(recruit("9002"), IsEmpty());
  EXPECT_THAT(recruit("9003"), IsEmpty());
  EXPECT_THAT(recruit("no number"), IsEmpty());
  // The table is shared, so the rows it held before are put back.
  table.Init(loaded);
}

TEST_F(ChatTest, WhatPlayersWroteIsShownAsWrittenAndABrokenLineCostsOnlyItself) {
  const std::string trap = "[url=https://evil.example][ff0000]free {0} gems";
  Open(panels::TalkPanel);
  // Works because the store shares the object: the key is set after the line has arrived but
  // before a frame draws it.
  Hear("")->giftKey = 1;
  World().back()->_data->msgtype = static_cast<int32_t>(EmTalkMsgType::Club);  // a donation for no hero
  Hear("]odd[")->chatParam = HeroShareParam(7);
  Hear(trap, "[goto=City/Shop]Wren");
  Pass(1);
  const auto label = Find(Newest() + "/other/contentLabel").GetComponent<UILabel>();
  EXPECT_EQ(label->Text(), trap);
  EXPECT_FALSE(label->Get("markup").As<bool>());
  // In the name as written the tag fills positions 0 to 15 and Wren 16 to 19, so 18 lies in the
  // word that would be the link.
  EXPECT_EQ(GotoAt(Find(Newest() + "/other/labelName").GetComponent<UILabel>()->Text(), 18), "");
  // The line right after the broken one is still drawn, with its unpaired brackets as they are.
  EXPECT_THAT(Texts(Join("grid/", World().size() - 2)), Contains("]odd["));
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("heroFragmentVO")));
}

TEST_F(ChatTest, AWordWiderThanTheBubbleWrapsInsteadOfShrinking) {
  Open(panels::TalkPanel);
  // With no space to break at, the text has to be split inside the word. The greater height shows
  // that it was, as shrinking would keep it on one line.
  Hear(std::string(80, 'W'));
  Pass(1);
  EXPECT_GT(Find(Newest() + "/other/contentLabel").GetComponent<UILabel>()->PrintedSize().y, 44);
}

TEST_F(ChatTest, AHundredLinesASecondKeepTheFrameRateAndTheMemoryFlat) {
  Open(panels::TalkPanel);
  const auto first = Hear("The first");
  // A first second of lines lets the window build its cells, so that the count taken next is the
  // settled one.
  Flood(1);
  const auto parts = [&] {
    return Find("UITalkPanel").GetComponentsInChildren<Component>(Inactive::Include).size();
  };
  const size_t parts_before = parts();
  Sent();
  const std::clock_t began = std::clock();
  Flood(10);
  // std::clock measures processor time, and 250 is 10 seconds of 25 frames. The limit below allows
  // each frame about 16.7 milliseconds.
  const double seconds_a_frame = static_cast<double>(std::clock() - began) / CLOCKS_PER_SEC / 250;
  RecordProperty("milliseconds", Join(seconds_a_frame * 1000));
  EXPECT_LT(seconds_a_frame, 1.0 / 60);
  EXPECT_EQ(parts(), parts_before);
  // Only the variable here still holds the line: after 1100 more, neither the store nor the window
  // has kept it.
  EXPECT_EQ(first->Owners(), 1);
  EXPECT_THAT(Sent(), Not(Contains("CG_Update_Role")));
  Pass(1);
  EXPECT_THAT(Texts(Newest()), Contains(World().back()->_data->content));
  EXPECT_FALSE(IsShown("newLinesBtn"));
}

TEST_F(ChatTest, TheListStandsStillWhileThePlayerReadsBack) {
  Open(panels::TalkPanel);
  Flood(1);
  Pass(1);
  Grid().scrollview()->MoveRelative({0, -400});
  Frames(2);
  const float place = Grid().GetCurrentOffset();
  // The texts are kept along with the offset, because the cells could be filled with other lines
  // while the offset stays.
  const auto read = Texts("grid");
  Flood(2);
  EXPECT_EQ(Grid().GetCurrentOffset(), place);
  EXPECT_EQ(Texts("grid"), read);
  Tap("newLinesBtn");
  EXPECT_THAT(Texts(Newest()), Contains(World().back()->_data->content));
  EXPECT_GT(Grid().GetCurrentOffset(), place);
}

TEST_F(ChatTest, TheNewestLineStaysInSightWhateverSizeTheWindowHas) {
  Open(panels::TalkPanel);
  for (const int height : {1024, 720}) {
    MainScreen().pixel_height = height;
    Settle();
    const Rect view = Grid().scrollview()->Panel().FinalClipRegion(), lines = Grid().scrollview()->Bounds();
    // One check for both heights: the lines must fit at 1024 and overflow at 720, or the smaller
    // window would not test any scrolling.
    EXPECT_EQ(lines.height > view.height, height == 720) << "in the higher one there is room for all";
    EXPECT_GT(lines.y, view.y - 24) << height;
  }
}

TEST_F(ChatTest, ALineIsTranslatedOnceTheServiceIsThere) {
  Open(panels::TalkPanel);
  // The doubled space is deliberate input: the translation is found all the same, as runs of
  // spaces are reduced before asking.
  Hear("Guten  Abend! Wann beginnt das nächste Fest?");
  Pass(1);
  Tap(Newest() + "/translateBtn");
  EXPECT_THAT(Texts(), Contains(HasSubstr("translator cannot be reached")));

  RtmTool::StartTranslateRtm();
  Settle();
  Tap(Newest() + "/translateBtn");
  EXPECT_THAT(Texts(Newest()), Contains("Good evening! When does the next festival begin?"));
  EXPECT_FALSE(IsShown(Newest() + "/translateBtn"));

  Hear("Well said.");
  Pass(1);
  Tap(Newest() + "/translateBtn");
  EXPECT_THAT(Texts(), Contains("This line is already in your language."));
  EXPECT_FALSE(IsShown(Newest() + "/translateLine"));
  // The same words are now foreign to the reader, so whether a line needs translating depends on
  // the language set at the time.
  Localization::SetLanguage("ChineseSimplified");
  Hear("Well said.");
  Pass(1);
  Tap(Newest() + "/translateBtn");
  EXPECT_THAT(Texts(Newest()), Contains("说得好。"));
  Localization::SetLanguage("English");
}

TEST_F(ChatTest, ThePollsRunAtTheirPauseAndEndWithTheLogin) {
  Open(panels::TalkPanel);
  SystemDataCenter::SetworldRedPacketRequestTime(ServerNow() + 3000);
  Settle();
  Close(panels::TalkPanel);
  DynamicDataCenter& data = DynamicDataCenter::Current();
  // Taking the mark away makes HasReceived tell of a new answer only. It must still be false after
  // one second and true five seconds later, with the window closed.
  data.RemoveDataMark(EmDataType::SYSTEM_TIME);
  Pass(1);
  EXPECT_FALSE(data.HasReceived(EmDataType::SYSTEM_TIME));
  Pass(5);
  Settle();
  EXPECT_TRUE(data.HasReceived(EmDataType::SYSTEM_TIME));
  EXPECT_THAT(Sent(), Not(Contains("CG_Get_FreeTime")));
}

TEST_F(ChatTest, AHornKeepsItsDraftIsFreeAtFirstAndThenNeedsTheItem) {
  Open(panels::UseHornPanel);
  Type("inputWords", "[ff0000]Hear<5> ye");
  Close(panels::UseHornPanel);
  Open(panels::UseHornPanel);
  // Nothing is typed after reopening, so the text sent is the draft kept from the closed panel.
  // Its angle brackets come out as round ones.
  Tap("send");
  EXPECT_FALSE(IsOpen(panels::UseHornPanel));
  EXPECT_EQ(ChatDataCenter::State().freeChatTimes, 9);
  EXPECT_THAT(Texts("UIPlayerHornPanel"), Contains(HasSubstr("Hear(5) ye")));

  // The number of free horns is also the number of messages expected: one goes out with 1 left,
  // none with 0.
  for (const int32_t free : {1, 0}) {
    ChatDataCenter::State().freeChatTimes = free;
    Open(panels::UseHornPanel);
    EXPECT_EQ(Typed(), "");
    Type("inputWords", "Again");
    Sent();
    Tap("send");
    EXPECT_EQ(
        std::ranges::count_if(Sent(), [](const auto& each) { return each.starts_with("CG_Send_WorldOut"); }),
        free);
  }
}

TEST(ChatTextTest, CaptionsAndTagsAreTakenOut) {
  EXPECT_EQ(chat::WithoutShareCaption("[Aldous] look"), "look");
  EXPECT_EQ(chat::WithoutShareCaption("[Aldous]"), "");
  // Without a full caption at the start the result is empty of any value, which differs from the
  // bare caption above, whose result is an empty text.
  for (const char* plain : {"Aldous", "[Aldous", "Aldous]", "]a["})
    EXPECT_FALSE(chat::WithoutShareCaption(plain)) << plain;
  // The colour tag and its end are taken out, the outer spaces are trimmed, and the three spaces
  // left between the words become one.
  EXPECT_EQ(chat::TextToTranslate(" [fedf2a]two[-]   words "), "two words");
}

}  // namespace
}  // namespace game
