/*
 * Plays the messages of the phone's SDKs into the game and checks what follows: requests to the
 * login server, panels, notices, log lines and calls back to the phone. A test picks an edition
 * with Begin, sends events with Tell or raw text with Say, and then looks at the effects; Asked
 * and Take empty what they return, so each look covers only what is new. Tests that run several
 * editions drop the platform of the case before. The secret stands in the data on purpose, since
 * PhoneTest fails on finding it in a log.
 */
#include "data/friends/social_port.h"
#include "data_types/NurvoRateSuccess.h"
#include "enums/game_flow.h"
#include "enums/login.h"
#include "panels/ChooseLoginTypePanel.h"
#include "panels/RechrgeResultPanel.h"
#include "panels/UIGamePausePanel.h"
#include "panels/UIHelpPanel.h"
#include "platform/publisher_analytics.h"
#include "scripted_phone.h"
#include "shell/native_pickers.h"
#include "support/time_zone.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct NotedAnalytics : PublisherAnalytics {
  void Report(std::string_view event, Properties properties) override {
    // Properties that an event lacks add no text, which leaves entries such as "level20 " with a
    // blank at the end.
    heard.push_back(Join(event, " ", properties["recharge_status"], properties["recharge_order_id"]));
  }
  std::vector<std::string> heard;
};

struct SdkEventsTest : PhoneTest {
  bool IsLoading() override { return loading; }
  // Counts the return and puts the state at GS_LOGIN, but starts no login, so the tests set
  // LS_LOGIN_START themselves.
  void ReturnTOLogin(Leaving) override {
    ++returns;
    GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
  }
  bool loading = false;

  // Wraps an event as the JSON that an edition's callback takes. The code goes in twice, as status
  // and as code, so that either field can be read. It stands without quotes and must be a number,
  // while the data is quoted and must hold no quotes of its own.
  void Tell(std::string_view method, std::string_view event, std::string_view data,
            std::string_view code = "0") {
    Say(std::string(method), Join(R"({"callbackType": ")", event, R"(", "status": )", code, R"(, "code": )",
                                  code, R"(, "data": ")", data, R"("})"));
  }
};

// The user id is the second field for each edition, but the secret comes last in the first two and
// first in the others, and only edition 76 counts 0 as success.
TEST_F(SdkEventsTest, ASwitchedAccountIsLoggedInAtTheTitle) {
  struct {
    int32_t code;
    std::string_view method, event, data, success, script;
  } cases[] = {
      {31, "OnQuickSDKCallback", "SwitchUser", "ch|u2|s3cr3t", "1", "loginQuickSdk.py"},
      {36, "OnYiJieSDKCallback", "SwitchUser", "ch|u2|s3cr3t", "1", "loginYiJieSdk.py"},
      {68, "OnTalvikGameSdkCallback", "SwitchAccount", "s3cr3t|u2|Wick", "1", "loginEaTV.py"},
      {76, "OnBrenlowGameCallback", "BrenlowSwitchAccount", "s3cr3t|u2|Wick", "0", "loginAndroidTvNew.py"}};
  for (const auto& edition : cases) {
    SCOPED_TRACE(edition.code);
    platform.SetPlatform(nullptr);
    Begin(edition.code);
    returns = 0;
    GameStateManager::Instance().SetCurState(GameState::GS_CITY);
    Tell(edition.method, edition.event, edition.data, edition.success);
    EXPECT_EQ(returns, 1);
    // In the city the new account is only kept while the game goes back to the title. Asked also
    // clears the list, so both requests counted below come from the title.
    EXPECT_THAT(Asked(), IsEmpty());

    GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
    // Starting the login uses the account kept from the city, which gives the first request; the
    // event sent next gives the second.
    login.SetLoginState(LoginState::LS_LOGIN_START);
    Tell(edition.method, edition.event, edition.data, edition.success);  // at the title it counts at once
    const auto asked = Asked();
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_EQ(asked[0], asked[1]);
    EXPECT_THAT(asked[0],
                testing::AllOf(testing::HasSubstr(edition.script), testing::HasSubstr("sdkUin=u2&")));
    EXPECT_EQ(PlatformManager::GetSDKUin(), "u2");
  }
}

// Unlike a switch of account, a log-out leaves no account to go on with, so the start of a login
// opens the choice and sends no request.
TEST_F(SdkEventsTest, AfterALogOutWithoutANewAccountTheSdkAsks) {
  Begin(PlatformManager::PLATFORM_ARDESK);
  GameStateManager::Instance().SetCurState(GameState::GS_CITY);
  Tell("OnArdeskCallback", "ArdeskLogout", "");
  EXPECT_EQ(returns, 1);
  GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
  login.SetLoginState(LoginState::LS_LOGIN_START);
  EXPECT_TRUE(scene.IsPanelOpen(panels::ChooseLoginTypePanel));
  EXPECT_THAT(Asked(), IsEmpty());
}

TEST_F(SdkEventsTest, ALogOutBeginsTheTitleAnewUnlessItIsStillLoading) {
  Begin(PlatformManager::PLATFORM_QUICKSDK);
  GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
  loading = true;
  Tell("OnQuickSDKCallback", "Logout", "", "1");
  EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_LOGIN));
  loading = false;
  returns = 0;
  Tell("OnQuickSDKCallback", "Logout", "", "1");
  EXPECT_EQ(returns, 1);
}

TEST_F(SdkEventsTest, ALogOutLeadsToTheChoiceOfLoginOnce) {
  struct {
    int32_t code;
    std::string_view method, event;
  } cases[] = {{42, "OnNurvoCallback", "NurvoLogout1"}, {72, "OnArdeskCallback", "ArdeskLogout"}};
  for (const auto& [code, method, event] : cases) {
    platform.SetPlatform(nullptr);
    Begin(code);
    for (const auto state : {GameState::GS_NONE, GameState::GS_CITY, GameState::GS_LOGIN}) {
      // Closes what the state before may have opened, so each state is judged alone. Only at the
      // title does the event itself open the choice.
      scene.ClosePanel(panels::ChooseLoginTypePanel);
      GameStateManager::Instance().SetCurState(state);
      Tell(method, event, "");
      EXPECT_EQ(scene.IsPanelOpen(panels::ChooseLoginTypePanel), state == GameState::GS_LOGIN)
          << code << " in state " << static_cast<int>(state);
    }
  }
}

TEST_F(SdkEventsTest, APhoneWithoutTheSdkNeitherHoldsThePlayerNorIsAskedForEver) {
  Begin(PlatformManager::PLATFORM_TALVIK);
  GameStateManager::Instance().SetCurState(GameState::GS_LOGIN);
  // The phone throws from this method, as if the SDK were absent; LoginIn must then leave no block
  // behind and tell the player.
  phone.failing = "Brenlow_Login";
  PlatformManager::LoginIn();
  EXPECT_FALSE(blocked);
  EXPECT_THAT(messages.Take(), ElementsAre("notice no login"));
  phone.failing = "Brenlow_Logout";
  EXPECT_FALSE(PlatformManager::LogOut());  // the game returns to the title by itself

  PublisherAnalytics analytics;
  phone.failing = "BrenLow_SeedGameLog";
  // The phone notes a call before it throws, so one entry for three attempts means that logging
  // stopped after the first failure.
  for (int i = 0; i < 3; ++i) analytics.SendGameLog(PublisherLog::BeginArea, "begin");
  EXPECT_EQ(phone.game_logs.size(), 1u);
}

TEST_F(SdkEventsTest, SdksHearWhatBecomesOfTheRole) {
  struct {
    int32_t code;
    RoleInfoType type;
    std::vector<std::string> at_once, later;
  } cases[] = {{42, RoleInfoType::Created, {"SubmitRoleData 1,1,Wick,12,7,Moth Market,3,5,99,0"}, {}},
               {42, RoleInfoType::Entered, {"SubmitRoleData 0,1,Wick,12,7,Moth Market,3,5,99,0"}, {}},
               {42, RoleInfoType::LevelUp, {"SubmitRoleData 2,1,Wick,12,7,Moth Market,3,5,99,0"}, {}},
               {68,
                RoleInfoType::Created,
                {"Brenlow_SetGameInfo 1,Moth Market,7,Wick,1,12,3"},
                {"Brenlow_SetGameInfo 2,Moth Market,7,Wick,1,12,3"}},
               {68, RoleInfoType::Entered, {"Brenlow_SetGameInfo 2,Moth Market,7,Wick,1,12,3"}, {}},
               {68, RoleInfoType::LevelUp, {}, {}}};
  // Edition 68 hears of a new role twice: with a leading 1 at once, and between 1300 and 1700 of
  // passed time with the 2 that otherwise means entered. Edition 42 hears once, with 1, 0 or 2 for
  // created, entered or a new level.
  for (const auto& [code, type, at_once, later] : cases) {
    SCOPED_TRACE(Join(code, " ", static_cast<int>(type)));
    platform.SetPlatform(nullptr);
    Begin(code);
    PlatformManager::UpdateRoleInfoToSDK(type);
    Pass(1300);
    EXPECT_EQ(phone.Take(), at_once);
    Pass(400);
    EXPECT_EQ(phone.Take(), later);
  }
}

TEST_F(SdkEventsTest, AnAggregatorHearsOfTheBuyerAndOneChannelAsksHim) {
  Begin(PlatformManager::PLATFORM_QUICKSDK);
  // The buyer's data must reach the SDK before the payment does. A month card is sold under the
  // name 月卡 in place of "Six gems". Channel 7 comes first because a panel opened for 330 could
  // still be open afterwards.
  for (const auto& [channel, asks] : {std::pair("7", false), {"330", true}}) {
    phone.results["getServiceId"] = channel;
    gems.isMonthCard = 1;
    Purchases::SDKRecharge(gems);
    GrantOrder(77);
    EXPECT_THAT(phone.Take(), ElementsAre("SetPayUserInfo 7,Moth Market,Wick,1,12,3,40,5,99",
                                          "pay 77,月卡,1,6,gems", "getServiceId"));
    EXPECT_EQ(scene.IsPanelOpen(panels::RechrgeResultPanel), asks);
  }
}

TEST_F(SdkEventsTest, APhoneAsksForAPauseAndWarnsOfAWeakDevice) {
  Begin(PlatformManager::PLATFORM_MOB);
  // The state in which nothing may open comes first, since a pause panel left open from the city
  // would spoil that check.
  for (const auto& [state, pauses] : {std::pair(GameState::GS_LOGIN, false), {GameState::GS_CITY, true}}) {
    GameStateManager::Instance().SetCurState(state);
    Tell("OnMobCallback", "MobPauseGame", "", "1");
    EXPECT_EQ(scene.IsPanelOpen(panels::UIGamePausePanel), pauses);
  }
  Tell("OnMobCallback", "MobDeviceWarning", "", "1");
  EXPECT_TRUE(context.global.IsPanelOpen(panels::UIHelpPanel));
}

TEST_F(SdkEventsTest, ABoundPhoneAndARatingAreReportedOnSuccessOnly) {
  const auto& rated = Published(EmDataType::NurvoRateSuccess);
  struct {
    int32_t code;
    std::string_view method, bound, rating;
  } cases[] = {{42, "OnNurvoCallback", "NurvoBindPhone", ""},
               {42, "OnNurvoCallback", "NurvoCheckBindStatus", ""},
               {43, "OnNurvoIOSCallback", "NurvoIOSMountPhone", "NurvoIOSRate"},
               {44, "OnNewNurvoIOSCallback", "NewNurvoIOSMountPhone", "NewNurvoIOSRate"}};
  // The list behind rated is not emptied, so this keeps the running total. Only outcome 0 has good
  // set to 1, which adds one rating each for editions 43 and 44 and makes 2 at the end.
  size_t ratings = 0;
  for (const auto& [code, method, bound, rating] : cases) {
    platform.SetPlatform(nullptr);
    Begin(code);
    for (const auto& [outcome, good] : {std::pair("1", 0), {"0", 1}, {"2", 0}}) {
      Tell(method, bound, "", outcome);
      EXPECT_EQ(std::ranges::count(sink.Take(), "CG_Verify_Phone"), good) << bound << outcome;
      if (rating.empty()) continue;
      Tell(method, rating, "", outcome);
      EXPECT_EQ(rated.size(), ratings += good) << rating << outcome;
    }
  }
}

TEST_F(SdkEventsTest, GameLogsTellOfStepsOfBeginnersPanelsAndOfSlowAnswers) {
  PublisherAnalytics analytics;
  analytics.SendGameLog(PublisherLog::BeginArea, "进入选大区");
  // At level 15 the opening (1) and closing (0) of a panel are still logged; level 16 adds
  // nothing.
  for (const int32_t level : {15, 16}) {
    RoleDataCenter::Info().lv = level;
    analytics.CommondUILog("City/MailPanel", true);
    analytics.CommondUILog("City/MailPanel", false);
  }
  // This one is logged, because the server has not listed 8080 yet. Once the list holds that id,
  // the call with serial 4 is silent: the entry turns the log off, not on.
  analytics.SendNetMessageLog(3, 600, 1, 2500);
  Receive<GC_Offon_Msg>(
      [](auto& answer) { answer.offOnDataList->emplace_back(MakeShared<OffOnBean>())->offOnId = 8080; });
  analytics.SendNetMessageLog(4, 600, 1, 2500);
  EXPECT_THAT(phone.game_logs,
              ElementsAre("BrenLow_SeedGameLog 201,进入选大区,BeginArea",
                          "BrenLow_SeedGameLog 1001,City/MailPanel_1,CommondUI",
                          "BrenLow_SeedGameLog 1001,City/MailPanel_0,CommondUI",
                          Join("BrenLow_SeedGameLog 8080,NetMessageTimeCost,", R"({"serialID":3,)",
                               R"("messageID":600,"sendTimes":1,"costTime":2500,"receiveServTime":)",
                               ServerNow(), "}")));
}

TEST_F(SdkEventsTest, ALinkIsPostedOnceThePlayerHasSharedIt) {
  Begin(PlatformManager::PLATFORM_TALVIK);
  int posted = 0;
  EXPECT_TRUE(SocialPort::Get().PostLink("Look", "http://l", [&] { ++posted; }));
  EXPECT_THAT(phone.Take(), ElementsAre("FaceBook_Share Look,Look,http://l,"));
  // A share with status 0 keeps the callback waiting, the first success runs it, and the second
  // success finds none.
  for (const auto& [status, expected] : {std::pair("0", 0), {"1", 1}, {"1", 1}}) {
    Tell("OnTalvikGameSdkCallback", "FaceBook_Share", "", status);
    EXPECT_EQ(posted, expected);
  }
}

TEST_F(SdkEventsTest, OnePublisherKnowsFriendsAndTheChannel) {
  Begin(PlatformManager::PLATFORM_TALVIK);
  BasePlatform& sdk = PlatformManager::Binding();
  for (const FriendPage page :
       {FriendPage::First, FriendPage::FirstInvitable, FriendPage::Next, FriendPage::Previous})
    EXPECT_TRUE(sdk.AskForFriends(page));
  EXPECT_TRUE(sdk.InviteFriend("Come", "Play", "f1"));
  EXPECT_THAT(phone.Take(), ElementsAre("FaceBook_GetFriendList", "FaceBook_GetFriendList_invitable",
                                        "FaceBook_GetFriendList_next", "FaceBook_GetFriendList_previous",
                                        "FaceBook_Friend_Invitation Come,Play,f1"));
  // Here data is an object and not text, so Tell cannot write it. The log may give the number of
  // friends but not their names, which is why both are the secret.
  Say("OnTalvikGameSdkCallback", R"({"callbackType": "FaceBook_GetFriendList", "status": 1, "data":
      {"friendList": [{"name": "s3cr3t", "id": "1"}, {"name": "s3cr3t", "id": "2"}], "next": true}})");
  EXPECT_THAT(log, HasSubstr("2 friends"));
  for (const auto& [service, channel] : {std::pair("1000106731033900000", "80820002"), {"1", "0"}}) {
    phone.results["getServiceId"] = service;
    EXPECT_EQ(PlatformManager::GetADChannelID(), channel);
  }
}

TEST_F(SdkEventsTest, ThatAnSdkIsReadyOrLeftIsOnlyLogged) {
  Begin(PlatformManager::PLATFORM_NURVO);
  for (const char* event : {"NurvoInit", "NurvoExit", "NurvoExitWithoutUI"}) {
    Tell("OnNurvoCallback", event, "");
    EXPECT_THAT(log, HasSubstr(Join(event, " went well")));
  }
  // An SDK's word that it has left must not lead back to the title or bring a call to the phone.
  EXPECT_EQ(returns, 0);
  EXPECT_THAT(phone.Take(), IsEmpty());
}

TEST_F(SdkEventsTest, WhatIsNoMessageChangesNothingButTheBlock) {
  Begin(PlatformManager::PLATFORM_QUICKSDK);
  // These go from no text at all, through JSON of the wrong shape or type, to a well-formed event
  // of an unknown kind; none may lead to a request or to the title.
  for (const char* text :
       {"", "s3cr3t", "[]", "{}", R"({"callbackType": 5})", R"({"callbackType": "Dance", "code": 1})"}) {
    blocked = true;
    Say("OnQuickSDKCallback", text);
    EXPECT_THAT(Asked(), IsEmpty()) << text;
  }
  Say("OnNobody", "s3cr3t");
  EXPECT_EQ(returns, 0);
}

TEST_F(SdkEventsTest, TheSocialNetworkLogsInAndNamesFriends) {
  Begin(PlatformManager::PLATFORM_GOOGLEPLAY);
  Tell("OnFaceBookGameSdkCallback", "FacebookLogin", "s3cr3t|app");
  EXPECT_THAT(Asked(),
              ElementsAre("http://c/loginFaceBookyx.py?sdkToken=s3cr3t&gameCode=6&safeMd5=66711620370014D3"
                          "&sdkAppId=app&serverShowEnum=2"));
  EXPECT_TRUE(login.isFacebookLogin);
  std::string heard;
  SocialPort::Get().FaceBookGetFriendList([&](const std::string& friends) { heard += "old " + friends; });
  // Replaces the listener that notes "old"; the first answer uses this one up, so "Ada again" is
  // heard by nobody.
  SocialPort::Get().FaceBookGetFriendList([&](const std::string& friends) { heard += friends; });
  Say("FaceBookGetFriendListCallback", "Ada");
  Say("FaceBookGetFriendListCallback", "Ada again");
  EXPECT_EQ(heard, "Ada");
}

TEST_F(SdkEventsTest, APickedDateIsThatOfThePlayersClock) {
  Begin(PlatformManager::PLATFORM_NOPLATFORM);
  // The zone is UTC+1, and UTC+2 from the last Sunday of March to the last of October. 1719783000
  // is 21:30 UTC, so 23:30 on June 30; 1719785400 is 22:10 UTC, which is already 0:10 on July 1
  // for the player.
  const InTimeZone zone("CET-1CEST,M3.5.0,M10.5.0/3");
  std::string got;
  const auto pick = [&](std::string method, std::string text) {
    Calendar::Show([&](int year, int month, int day) { got = Join(year, "-", month, "-", day); });
    Say(std::move(method), std::move(text));
    return got;
  };
  EXPECT_EQ(pick("OnDateSelected", "1719783000"), "2024-6-30");  // 23:30 in summer time
  EXPECT_EQ(pick("OnDateSelected", "1719785400"), "2024-7-1");
  // This method counts months from 0, so 0 is January. The text "soon" is no time and calls
  // nobody, so got keeps the date from here.
  EXPECT_EQ(pick("onDateSet", "2024|0|31"), "2024-1-31");
  EXPECT_EQ(pick("OnDateSelected", "soon"), "2024-1-31");
}

TEST_F(SdkEventsTest, APickedPhotoArrivesOnceItCanBeRead) {
  Begin(PlatformManager::PLATFORM_NOPLATFORM);
  const Path file = PersistentFolder() / "photo.png";
  WriteFile(file, "pixels");
  std::string got;
  PhotoPicker::Show([&](const std::string& photo) { got += photo; });
  // An empty path and one that leads to no file leave the request waiting; the real path is then
  // read once, and its repetition finds nobody waiting.
  for (const std::string& path : {std::string(), file.string() + "2", file.string(), file.string()})
    Say("OnPhotoSelected", path);
  EXPECT_EQ(got, "pixels");
}

TEST_F(SdkEventsTest, PublishersHearOfWantedEventsAndOfEachPayment) {
  NotedAnalytics analytics;
  // The values lie on both sides of each edge: 29 and 30, 51 and 52, 68 and 69, 155 and 156, 199
  // and 200, 220 and 221. In addition 138 is wanted, although 69 and 155 are not.
  for (const int32_t event : {30, 51, 69, 155, 200, 220})
    EXPECT_FALSE(PublisherAnalytics::IsWanted(event)) << event;
  for (const int32_t event : {29, 52, 68, 138, 156, 199, 221})
    EXPECT_TRUE(PublisherAnalytics::IsWanted(event)) << event;
  for (const int32_t level : {20, 21, 90, 91}) analytics.SendAnalyticsLevel(level);
  gems.statusID = 530;
  // Reports the click and keeps the product for the next order; order 77 uses it up, so 78 reports
  // nothing.
  analytics.SaveRevenue(gems);
  analytics.SendRevenue(77);
  analytics.SendRevenue(78);
  Begin(PlatformManager::PLATFORM_ARDESK);
  PlatformManager::LoginIn();
  Pass(1600);
  Tell("OnArdeskCallback", "ArdeskLogin", "u1|s3cr3t");
  Tell("OnArdeskCallback", "ArdeskLogin", "u1|s3cr3t|app");
  EXPECT_THAT(analytics.heard, ElementsAre("level20 ", "level91 ", "recharge click", "recharge success77",
                                           "custom221 ", "custom5 ", "custom6/login "));
  // A second object gives the same id, so the id does not depend on the object that is asked.
  EXPECT_EQ(analytics.GetDistinctId(), PublisherAnalytics().GetDistinctId());
}

}  // namespace
}  // namespace game
