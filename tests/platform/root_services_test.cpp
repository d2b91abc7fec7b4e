/*
 * Checks services that link the game to the phone, its folders and its servers, from analytics and
 * reminders to the intro movie. Bridges and a fake server built on the current World take what
 * goes out and supply the answers. Several tests are one sequence in which a step depends on what
 * an earlier one left behind, such as the reminder switch, the turn of the log files or the
 * accounts that have seen the intro, so their steps cannot be reordered.
 */
#include "data/login/login_account.h"
#include "data/role/role_data_center.h"
#include "data/system/notification_manager.h"
#include "engine/audio/sound.h"
#include "engine/draw/image.h"
#include "engine/draw/texture.h"
#include "engine/platform_bridge.h"
#include "engine/preferences.h"
#include "engine/ui/sprite.h"
#include "framework/operation_log.h"
#include "platform/analytics.h"
#include "platform/platform_manager.h"
#include "platform/review_util.h"
#include "platform/role_reports.h"
#include "platform/set_up_info.h"
#include "platform/video_player.h"
#include "shell/download_manager.h"
#include "shell/game_content.h"
#include "shell/native_pickers.h"
#include "shell/notices.h"
#include "support/fake_http.h"
#include "support/folders.h"
#include "support/game_test.h"
#include "support/own_folders.h"
#include "support/time_zone.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class RootServices : public GameTest, public OwnFolders {};

// Notes each call as its method and first argument, which is the kind of a reminder.
struct NotedBridge : PlatformBridge {
  NotedBridge() : PlatformBridge(World::Current()) {}
  Value Call(std::string_view, std::string_view method, const Args& args) override {
    calls.push_back(Join(method, args.empty() ? 0 : args[0].Or(0)));
    return {};
  }
  std::vector<std::string> Take() { return std::exchange(calls, {}); }
  std::vector<std::string> calls;
};

TEST_F(RootServices, AnalyticsHearOnlyOfWhatChangedInTheRole) {
  struct : Analytics {
    void ChangePlayerLevel(int32_t level, int32_t gained) override {
      heard.push_back(Join(level, "+", gained));
    }
    void SendAnalyticsEvt(PublisherEvent event) override {
      heard.push_back(event == PublisherEvent::VipChanged ? "VIP" : "another event");
    }
    std::vector<std::string> heard;
  } analytics;
  RoleReports reports;
  // RoleUpdated compares the earlier level it is given with this one: 12 against 12 is silent, 10
  // against 12 is heard as "12+2", and the flag alone brings the VIP event.
  RoleDataCenter::Info().lv = 12;
  reports.RoleUpdated(12, false);
  reports.RoleUpdated(10, false);
  reports.RoleUpdated(12, true);
  EXPECT_THAT(analytics.heard, ElementsAre("12+2", "VIP"));
}

TEST_F(RootServices, RemindersAreReplacedAndFollowTheSwitch) {
  NotedBridge phone;
  const InTimeZone zone("UTC0");
  NotificationManager::SetMineralNotify(5000);
  NotificationManager::SetMineralNotify(0);
  // Each request first cancels the earlier reminder of its kind, so two never stand side by side;
  // a wait of 0 stops after the cancel.
  EXPECT_THAT(phone.Take(), ElementsAre("CancelNotifycation2", "SetNotification2", "CancelNotifycation2"));
  RoleDataCenter::State().loginTime = 13 * 3'600'000 - 1;  // the last moment of the row's quiet hours
  NotificationManager::SetEveryNotify(4);
  EXPECT_THAT(phone.Take(), ElementsAre("CancelNotifycation4"));
  // One millisecond more makes it exactly 13:00, where the quiet hours are over, so the cancel is
  // now followed by a new reminder.
  ++RoleDataCenter::State().loginTime;
  NotificationManager::SetEveryNotify(4);
  EXPECT_THAT(phone.Take(), ElementsAre("CancelNotifycation4", "SetNotification4"));

  NotificationManager::SetEnableNotification(false);
  EXPECT_EQ(phone.Take().size(), 5u);
  // While the switch is off a request still cancels but sets nothing; kind 3 is nevertheless among
  // those set once the switch is on again.
  NotificationManager::SetSignInNotify(5000);
  EXPECT_THAT(phone.Take(), ElementsAre("CancelNotifycation3"));
  NotificationManager::SetEnableNotification(true);
  EXPECT_THAT(phone.Take(),
              testing::IsSupersetOf({"SetNotification3", "SetNotification4", "SetNotification5"}));
}

// 22:00 is minute 1320 and already too late, while 8:00, minute 480, is allowed. A time before
// 8:00 moves to 480 of the same day, and one from 22:00 on to the next morning, 1440 + 480 = 1920.
TEST_F(RootServices, NoReminderComesBetween22And8) {
  constexpr int64_t kMinute = 60'000;
  // Since midnight: when a reminder is due, and when it comes.
  const std::pair<int, int> minutes[] = {{180, 480}, {480, 480}, {1319, 1319}, {1320, 1920}, {1410, 1920}};
  for (const auto& [due, moved] : minutes)
    EXPECT_EQ(NotificationManager::AvoidNightTime(due * kMinute, LocalTime()), moved * kMinute) << due;
}

TEST_F(RootServices, APickersResultGoesOnceToTheLastCaller) {
  NotedBridge phone;
  std::string got;
  Calendar::Show([&](int, int, int) { got += "first"; });
  // Replaces the first listener, which hears nothing; the first date uses this one up, so the
  // second date is dropped.
  Calendar::Show([&](int year, int month, int day) { got += Join(year, "-", month, "-", day); });
  Calendar::CallBack(2024, 3, 5);
  Calendar::CallBack(2024, 3, 6);
  EXPECT_EQ(got, "2024-3-5");
}

TEST_F(RootServices, TheOperationLogTellsOfTapsAndNoticesAndTakesTurns) {
  MUtils::ShowNoticeWithoutCancel("Out of tea");
  Settle();
  Tap("OKBtn");
  EXPECT_THAT(OperationLog::GetLog(), HasSubstr("打开界面: Global/UILogPanel Tips:Out of tea \n"));
  EXPECT_THAT(OperationLog::GetLog(), testing::ContainsRegex("点击: /OKBtn/[^(]*UILogPanel\\(.* Memory:"));
  // An entry of feedBackLog characters fills the file in use, and the next entry goes to the other
  // file, whose number is kept in the preferences. The pattern must match the whole file, so it
  // also shows that op_0, which held the entries above, was emptied before its second turn.
  for (const int next : {1, 0}) {
    OperationLog::WriteLog(std::string(StaticDataCenter::GetConstVO()->feedBackLog, 'x'));
    OperationLog::WriteLog("afresh");
    EXPECT_THAT(persistent.Read(Join("op_", next, ".qpd")), testing::MatchesRegex("[-0-9: ]{15}afresh\n"));
    EXPECT_EQ(Preferences::Current().GetInt("korvane_opKey", -1), next);
  }
}

TEST_F(RootServices, AddressesAreAskedForUntilAllThreeHaveCome) {
  FakeHttp http(World::Current());
  DownloadManager::Instance().loginServerInfo = "http://centre/";
  SetUpInfoManager& info = *SetUpInfoManager::Instance();
  const std::string fallback = info.GetQQAddress();
  // Three answers that cannot be used (no fields, a code other than 6400, one address too few),
  // then a whole one. The fallback is checked at the start of each turn, so it is seen to outlast
  // the answer before.
  for (const char* answer : {"<html>", "6401|a|b|c", "6400|a|b", "6400|a|b|c"}) {
    EXPECT_EQ(info.GetQQAddress(), fallback) << answer;
    info.RequestSetupInfo();
    http.Reply(http.requests.size() - 1, {.body = answer});
    Frames(1);
  }
  info.RequestSetupInfo();
  EXPECT_EQ(http.requests.size(), 4u);
  EXPECT_THAT(
      http.requests[0].url,
      testing::MatchesRegex("http://centre/clientConfig.py\\?passportId=.*&gameCode=6&safeMd5=[0-9A-F]{16}"));
  EXPECT_EQ(info.GetQQAddress() + info.GetBBSAddress() + info.GetBugReportAddress(), "abc");
}

TEST_F(RootServices, TheIntroIsSeenWholeThenSkippableThenNotAtAll) {
  const std::string movie = ReadFile(SourceFolder() + "/tests/platform/red_then_blue.ogv").value();
  EXPECT_GT(Sound::Read(movie, "intro")->length, 0);
  packaged.Write(std::string(VideoPlayer::introVedioPath), movie);
  int ended = 0;
  const auto play = [&] {
    VideoPlayer::PlayIntroVideo([&] { ++ended; });
    Content().FinishLoads();
    Frames(6);
  };
  const auto frame = [&] {
    return Find("MovieScreen/picture").GetComponent<UITexture>()->MainTexture()->Read();
  };

  play();
  // The intro has not been seen to its end yet, so this tap does not skip it, and game time stands
  // still meanwhile.
  Tap("MovieScreen/black");
  EXPECT_EQ(World::Current().Clock().delta, 0);
  EXPECT_NEAR(frame().At(20, 2).r, 255, 8);
  EXPECT_NEAR(frame().At(20, 2).b, 0, 8);
  EXPECT_NEAR(frame().At(20, 22).g, 255, 8) << "the upper half is white";
  // A second start during the movie is refused with an error and its callback is dropped, which is
  // why ended is 1 and not 2 below.
  play();
  EXPECT_THAT(TakeErrors(), ElementsAre("a video is playing"));
  Frames(20);
  EXPECT_NEAR(frame().At(20, 2).b, 255, 8);
  Frames(35);
  EXPECT_EQ(ended, 1);
  EXPECT_GT(World::Current().Clock().delta, 0);

  // After one whole showing another account still gets the movie but can skip it with a tap. The
  // same account then gets none: the callback runs within the call, without a frame.
  LoginAccount::Current().userID = "another";
  play();
  Tap("MovieScreen/black");
  Frames(2);
  EXPECT_EQ(ended, 2);
  VideoPlayer::PlayIntroVideo([&] { ++ended; });
  EXPECT_EQ(ended, 3);

  LoginAccount::Current().userID = "a third";
  // Cut to 100 bytes the movie cannot play; the error is logged and the callback still runs, so a
  // broken file does not hold up the game.
  packaged.Write(std::string(VideoPlayer::introVedioPath), movie.substr(0, 100));
  play();
  EXPECT_EQ(ended, 4);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("no Theora movie")));
}

TEST_F(RootServices, OnlyTheChannelShowsItsPublishingLines) {
  struct Channel : PlatformBridge {
    using PlatformBridge::PlatformBridge;
    Value Call(std::string_view, std::string_view, const Args&) override {
      return PlatformManager::PLATFORM_HOBRIN_ANDROID;
    }
  };
  // The star parts the upper line from the lower one, and the blanks and the line break around
  // them must not reach the labels.
  packaged.Write("_publish.txt", " upper * lower\n");
  UILabel& top = World::Current().NewNode().AddComponent<UILabel>();
  UILabel& bottom = World::Current().NewNode().AddComponent<UILabel>();
  EXPECT_FALSE(ReviewUtil::LoadCopyrightInfo(&top, &bottom));
  EXPECT_THAT(top.Text(), IsEmpty());
  const Channel channel(World::Current());
  PlatformManager::CreatePlatform();
  EXPECT_TRUE(ReviewUtil::LoadCopyrightInfo(&top, &bottom));
  EXPECT_EQ(top.Text() + "|" + bottom.Text(), "upper|lower");
}

}  // namespace
}  // namespace game
