/*
 * Checks the rules around the login: how addresses are built and signed, which server is chosen,
 * which accounts are remembered, and when the game logs out or starts. LoginRulesTest builds the
 * login with the services it needs and answers as its start-up port. Server lists and roles go in
 * as the text a server would send, and the checks read the resulting choice. The clock tests move
 * the server's time by hand, and since that time is shared by the whole program, they put back
 * what they change.
 */
#include <gmock/gmock.h>

#include "core/file_checker.h"
#include "data/system/system_data_center.h"
#include "engine/app_events.h"
#include "engine/credentials.h"
#include "engine/device.h"
#include "engine/platform_bridge.h"
#include "engine/preferences.h"
#include "enums/login.h"
#include "platform/expansion_file.h"
#include "platform/login/level_manager_login.h"
#include "platform/login/main_static_data.h"
#include "platform/login/start_up_port.h"
#include "platform/platform_manager.h"
#include "shell/download_manager.h"
#include "shell/game_state.h"
#include "shell/server_clock.h"
#include "shell/server_timer.h"
#include "support/notices.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// An edition that logs in by itself, and whose logins are counted.
struct HallPlatform : BasePlatform {
  // With both answers true the login calls pxPlatformLogin without waiting for the player, so the
  // count tells how often it tried by itself.
  bool HasOwnLogin() const override { return true; }
  bool PlatformLoginDirectly() const override { return true; }
  void pxPlatformLogin() override { ++logins; }
  int logins = 0;
};

// A server list is "200;" and its servers: id, name, address, port, state (0 maintenance, 1 new, 2 busy)
// and what else `ReadServer` knows.
struct LoginRulesTest : testing::Test, StartUpPort {
  StartUpInfo Info() override { return {.loginServerInfo = "http://c/"}; }
  static std::vector<int32_t> Ids(const std::vector<Shared<GameServerVO>>& servers) {
    std::vector<int32_t> ids;
    for (const auto& server : servers) ids.push_back(server->serverID);
    return ids;
  }

  // Members are built in this order and destroyed in reverse. The folder and the events therefore
  // outlive the preferences that use them, and the login, which comes last, goes first.
  TempFolder folder;
  AppEvents events;
  Preferences preferences{folder.Path(), events};
  Credentials credentials{folder.Path()};
  Device device{folder.Path()};
  World world;
  PlatformBridge bridge{world};
  DownloadManager settings;
  CaughtMessages messages;
  PlatformManager platform;
  LevelManagerLogin login;
};

// The signed text is the name, the password, the game code 6 and the key, joined without
// separators and before escaping. The field serverShowEnum isn't part of it.
TEST_F(LoginRulesTest, AddressesAreSignedOverPlainValuesAndEscaped) {
  using enum EURLTYPE;
  settings.key = "KEY";
  // The signature is the middle of MD5("a@b.cp&+ #6KEY").
  EXPECT_EQ(login.GetUrl(E_URL_NORMALLOGINCENTER, {"a@b.c", "p&+ #"}),
            "http://c//login.py?userName=a@b.c&passWord=p%26%2B%20%23&gameCode=6&safeMd5=359B926B79100928"
            "&serverShowEnum=2");
  // Here the first value names the script, and only the others become fields.
  EXPECT_EQ(login.GetUrl(E_URL_SDKLOGINCENTER, {"sdk.py", "u", "t=="}),
            "http://c/sdk.py?sdkUin=u&sdkToken=t%3D%3D&gameCode=6&safeMd5=003421a2a8ec45b1&serverShowEnum=2");
  // A missing value, an unknown kind of address and a game server that hasn't been chosen yet each
  // give an empty address rather than half of one.
  EXPECT_EQ(login.GetUrl(E_URL_NORMALLOGINCENTER, {"a"}), "");
  EXPECT_EQ(login.GetUrl(static_cast<EURLTYPE>(11)), "");
  EXPECT_EQ(login.GetUrl(E_URL_GAMESERVER), "");
  // The space is taken out of the server's name, not escaped.
  login.SetGameServerInfoByStr("200;7,Moth Market,h,81,1");
  EXPECT_THAT(login.GetUrl(E_URL_GAMESERVER),
              testing::AllOf(testing::StartsWith("http://h:81/checkLogin?uid="), HasSubstr("&serverId=7&"),
                             HasSubstr("&serverName=MothMarket&")));
}

// Of the five entries two can be used. "x" is no id, server 2 has no state, and server 4 stops one
// field short of server 3, which has its secure host there. The empty entry after the last
// semicolon does no harm.
TEST_F(LoginRulesTest, TheServerListSkipsBrokenEntriesAndSurvivesARefusal) {
  EXPECT_TRUE(
      login.SetGameServerInfoByStr("200;1,A,a,80,0;x,B,b,80,1;2,C,c,80;3,D,d,80,2,,13,4,1,safe;"
                                   "4,E,e,80,1,,14,4,1;"));
  EXPECT_THAT(Ids(login.gameServersDataAll), ElementsAre(1, 3));
  EXPECT_EQ(login.GetEffectServerInfo()->url, "https://safe");
  EXPECT_EQ(login.GetEffectServerInfo()->showServerID, 13);
  // Neither an unreadable answer nor another code than 200 may touch the list that is already
  // there, even if good entries follow the code. Each brings one message.
  for (const auto answer : {"", "<html>", "201", "7;1,A,a,80,0"}) {
    EXPECT_FALSE(login.SetGameServerInfoByStr(answer));
    EXPECT_EQ(messages.Take().size(), 1u) << answer;
  }
  EXPECT_THAT(Ids(login.gameServersDataAll), ElementsAre(1, 3));

  // Server 3 stays chosen although 5 is now last in the list, but its address is taken from the
  // new entry. Port 80 is left out of the address.
  login.SetGameServerInfoByStr("200;3,D,moved,80,0;5,F,f,80,1");
  EXPECT_EQ(login.GetEffectServerInfo()->url, "http://moved");
}

// The account's roles, oldest first: "server|name|level|head".
TEST_F(LoginRulesTest, TheNewestRoleDecidesTheServer) {
  login.SetGameServerInfoByStr("200;1,A,a,1,1;2,B,b,1,2;3,C,c,1,1;4,D,d,1,1;5,E,e,1,1");
  // Read from the newest back: server 9 isn't in the list, so "2" decides, though it has nothing
  // but the server's number. "?" is passed over.
  login.SetEverLogined(std::vector<std::string_view>{"4|Wick|12|3", "?", "2", "9|Gone"});
  EXPECT_EQ(login.GetEffectServerId(), "2");
  EXPECT_EQ(login.GetLastServerStatus(), "BQ_HOT");
  EXPECT_EQ(login.GetEverLogined(4)->level, 12);
  // Servers with a role come first, here 4 and 2, and then the others from the highest id down.
  EXPECT_THAT(Ids(login.SortedForChoice()), ElementsAre(4, 2, 5, 3, 1));
  // No role names a known server now, so the choice falls on server 5, the last one.
  login.SetEverLogined(std::vector<std::string_view>{"0"});
  EXPECT_EQ(login.GetEffectServerId(), "5");
}

TEST_F(LoginRulesTest, AccountsAreRememberedNewestFirstAndGuestsAreNot) {
  // The second login of "a" moves it to the front instead of listing it twice, and the guest in
  // between leaves no trace: "a|b|".
  for (const auto& [guest, name] : {std::pair(false, "a"), {false, "b"}, {true, "Guest1"}, {false, "a"}}) {
    login.SetLoginInfo(guest, name, guest ? "" : "secret");
    login.SavePlayerPrefs();
  }
  EXPECT_EQ(preferences.GetString("TROV_EverLoginAccount"), "a|b|");
  EXPECT_EQ(LoginAccount().loginPassword, "secret");
  // Removing the account that was used last must also clear its name and password, or the next
  // start would still offer them. A new LoginAccount reads what was saved, as that start would.
  login.RemoveAccount("a");
  const LoginAccount next_start;
  EXPECT_THAT(next_start.everLoginAccountLst, ElementsAre("b"));
  EXPECT_EQ(next_start.loginAccount + next_start.loginPassword, "");
}

TEST_F(LoginRulesTest, AnEditionThatLogsInByItselfWaitsAfterTheSecondRefusal) {
  // The platform manager owns the object. The reference stays good as long as no other platform is
  // set.
  HallPlatform& hall = *new HallPlatform;
  platform.SetPlatform(std::unique_ptr<BasePlatform>(&hall));
  login.SetLoginState(LoginState::LS_LOGIN_START);
  constexpr const char* kRefusal = "5001";  // as good as any code that the login has no answer to
  // The start makes the first login and this refusal the second. After the next refusal the count
  // stays at 2 until the player presses ok, so a server that keeps refusing isn't asked without
  // end.
  login.ReceiveLoginResult(kRefusal);
  login.ReceiveLoginResult(kRefusal);
  EXPECT_EQ(hall.logins, 2);
  messages.notices.back().ok();
  EXPECT_EQ(hall.logins, 3);
}

// At exactly 05:00:03 the wait is a whole day and not zero, since zero would log the player out
// again at once. From 04:59:00 it is 60 + 3 = 63 seconds.
TEST(DailyLogOut, IsNeverDueAtOnceAgain) {
  using namespace std::chrono_literals;
  const LocalTime day(24h * 20000);
  EXPECT_EQ(TimeUntil(day + 4h + 59min, 5h + 3s), 63s);
  EXPECT_EQ(TimeUntil(day + 5h + 3s, 5h + 3s), 24h);
  EXPECT_EQ(TimeUntil(day + 5h + 4s, 5h + 3s), 24h - 1s);
}

TEST(DailyLogOut, IsAtFiveOnTheServersClockWhereverThePlayerIs) {
  constexpr int64_t kHour = 3'600'000, kMidnight = 20'000 * 24 * kHour, kStepsPerMillisecond = 10'000;
  // The server's clock is at midnight UTC. In zone 8 it is 08:00 there, 21 hours before the next
  // five o'clock; in zone -5 it is 19:00, 10 hours before it.
  for (const auto& [zone, hours] : {std::pair(0, 5), {8, 21}, {-5, 10}}) {
    SetServerNow(kMidnight);
    SetServerZoneMinutes(60 * zone);
    // The countdown is in steps of which 10,000 make a millisecond. The tolerance of one second
    // leaves room for the time the test itself takes.
    EXPECT_NEAR(MainStaticData::GetLoginOutCountdown() / kStepsPerMillisecond, hours * kHour, 1000) << zone;
  }
  SetServerZoneMinutes(0);
}

TEST_F(LoginRulesTest, TheDailyLogOutWaitsForTheServersTime) {
  constexpr int64_t kHour = 3'600'000;
  struct Scenes : ScenePort {
    void ReturnTOLogin(Leaving) override { ++returns; }
    int returns = 0;
  } scenes;
  // Moves the server's clock and then runs the timers once, as a due timer is noticed only when
  // they are updated.
  const auto pass = [](int64_t hours) {
    SetServerNow(ServerNow() + hours * kHour);
    ServerTimer::UpdateServerTimer();
  };
  SystemDataCenter::dailyRefresh = {};
  MainStaticData::LogOutAtNewDay();
  // These 36 hours contain a five o'clock, yet nothing may happen while the daily refresh is
  // unset.
  pass(36);
  SystemDataCenter::dailyRefresh = Deadline::In(kHour);
  // Once the refresh is known, the hours that went by before it must not cause a log-out at once.
  pass(0);
  EXPECT_EQ(scenes.returns, 0);
  pass(24);
  EXPECT_EQ(scenes.returns, 1);
  // Timers and the refresh time are static and would reach into later tests.
  ServerTimer::Clear();
  SystemDataCenter::dailyRefresh = {};
}

TEST(ExpansionFile, IsFetchedOnceAndStartsTheGameOnce) {
  struct Store : ObbDownloader {
    bool IsAvailable() override { return true; }
    bool HasStorage() override { return true; }
    std::optional<std::string> MainFile() override { return file; }
    // The callback is dropped, so the gate has to notice the file by asking MainFile again.
    void Fetch(const std::string& key, Callback<>) override { fetches.push_back(key); }
    std::optional<std::string> file;
    std::vector<std::string> fetches;
  } store;
  int starts = 0;
  ExpansionFileGate start(store, [&] { ++starts; });
  // The settings with the key haven't been loaded yet, so this check must not fetch.
  start.Check();
  start.LoadSettingDone("googlePlayKey = abc");
  for (int frame = 0; frame < 4; ++frame) {
    // Frames 0 and 1 find no file and 2 and 3 find it, so a gate without memory would fetch twice
    // and start twice.
    if (frame == 2) store.file = "main.obb";
    start.Check();
  }
  EXPECT_THAT(store.fetches, ElementsAre("abc"));
  EXPECT_EQ(starts, 1);
}

TEST(FileCheck, AnUnreadableFileEqualsNothing) {
  const TempFolder folder;
  const Path file = Path(folder.Path()) / "empty";
  // The file doesn't exist yet. If a failed read gave an empty checksum, it would equal the empty
  // one expected here.
  EXPECT_FALSE(FileChecker::Equals(file.string(), ""));
  WriteFile(file, "");
  EXPECT_TRUE(FileChecker::Equals(AddressOf(file), "d41d8cd98f00b204e9800998ecf8427e"));
}

}  // namespace
}  // namespace game
