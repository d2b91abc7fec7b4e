/*
 * Walks the start-up from the first request to the city against a server process, through a
 * network that can delay, change or lose its answers. A test sets network.change or calls Spoil,
 * then Start, and Walk goes on until the goal is reached or a notice is in the way. TryAgain
 * presses the button of that notice, and a second Walk shows whether it led on. The tests share
 * one server process, and each fixture tells it that a new test begins.
 */
#include "app/road.h"

#include <gmock/gmock.h>

#include "app/server_process.h"
#include "core/digest.h"
#include "core/script_package.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "data/tasks/daily_tasks.h"
#include "engine/app_events.h"
#include "engine/files.h"
#include "engine/package_writer.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "enums/tasks.h"
#include "features/global/public/loading_panel.h"
#include "framework/ui_context.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "protocol/system.h"
#include "protocol/task.h"
#include "resources/bundle_map.h"
#include "script_packer.h"
#include "shell/download_manager.h"
#include "shell/game_content.h"
#include "shell/game_state.h"
#include "shell/resource_facade.h"
#include "shell/texts.h"
#include "support/running_game.h"
#include "support/scripted_network.h"
#include "support/small_device.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::HasSubstr;

// Started on first use and kept until the test program ends. Tests call this one in the middle of
// a run, because RoadServer would begin the test anew.
ServerProcess& RunningServer() {
  static ServerProcess server;
  return server;
}

ServerProcess& RoadServer() {
  RunningServer().Get("/test/begin?player=keeper");
  return RunningServer();
}

// The game is built but not started, so that a test can prepare the network or the device before
// it calls Start.
class RoadTest : public testing::Test, public RunningGame {
 protected:
  RoadTest() : RunningGame(Begin::BeforeStartUp) {
    // Quitting is only noted here, so the test can check it afterwards.
    AppEvents::Current().quitting.Add([this] { quit = true; });
  }

  void Start() { StartUp(ScriptedNetwork::CentreServer()); }

  // Returns "arrived", or the text of the dialog that is in the way.
  std::string Walk(GameState goal = GameState::GS_CITY) {
    // At 0.1 seconds a frame this allows 150 seconds of game time.
    constexpr int kMaxFrames = 1500;
    Road road(goal);
    for (int frame = 0; frame < kMaxFrames; ++frame) {
      // Arrival is looked at first, so a notice that opens in the goal itself does not count as
      // being in the way. Both checks come before the step, so no step is taken past a notice.
      if (road.Arrived()) return "arrived";
      if (const auto notice = Road::NoticeInTheWay()) return notice->text;
      road.Step();
      Frames(1, 0.1);
    }
    // Tests look for "stands still" to tell a road without an end from a notice, so the wording
    // matters.
    return "stands still before " + testing::PrintToString(Texts());
  }

  void TryAgain() {
    // Presses the first of these that is shown and no other, then gives the game half a second to
    // react. With none shown the test fails but goes on.
    for (const char* button :
         {"UILogPanel/OKBtn", "ReconnectPanel/reconnect", "MaintenanceNotice/closeButton"}) {
      if (!IsShown(button)) continue;
      Tap(button);
      return Pass(0.5);
    }
    ADD_FAILURE() << "nothing leads on from " << testing::PrintToString(Texts());
  }

  // Changes the first answer to a request whose address holds `part`.
  void Spoil(std::string part, std::function<void(HttpReply&)> how) {
    // The flag is exchanged only if the address fits, so other requests do not use it up. The
    // first fitting answer is spoilt and a repeated request gets the true one. This takes the
    // place of any earlier network.change.
    network.change = [=, done = false](const HttpRequest& request, HttpReply& reply) mutable {
      if (request.url.find(part) != std::string::npos && !std::exchange(done, true)) how(reply);
    };
  }

  // Starts against a server that offers `bytes` as this package, up to the question.
  void StartWithUpdate(std::string name, std::string bytes) {
    // Copies its values, because it is called long after this method has returned. A request for
    // the package gets the bytes, and the answer with the map is rewritten to match them.
    network.change = [=](const HttpRequest& request, HttpReply& reply) {
      if (request.url.find(name) != std::string::npos) reply = {.status = 200, .body = bytes};
      if (request.url.find("BundleMap") == std::string::npos) return;
      BundleMap map;
      map.ReadFrom(reply.body);
      for (const auto& item : map.Bundles()) {
        if (item->Name != name) continue;
        // Checksum and size are those of the offered bytes, so the download agrees with the map
        // and faults inside the package come to light only when it is used.
        item->MD5 = Md5(bytes);
        item->Size = static_cast<int32_t>(bytes.size());
      }
      reply.body = map.Write();
    };
    Start();
    Road road(GameState::GS_LOGIN);
    // Goes on only until the question about the update opens, leaving the answer to the caller.
    for (int frame = 0; frame < 200 && !IsOpen("City/UILogPanel_tishen"); ++frame) {
      road.Step();
      Frames(1);
    }
    EXPECT_EQ(DownloadManager::Instance().state, DownloadManager::STATE_CHECKDOWNLOAD);
  }
  void StartAndDownload(std::string name, std::string bytes) {
    StartWithUpdate(std::move(name), std::move(bytes));
    Tap("UILogPanel_tishen/OKBtn");
    Pass(0.5);
  }

  // Its initializer calls RoadServer, which is how each test begins anew on the shared server.
  ScriptedNetwork network{RoadServer()};
  bool quit = false;
};

TEST_F(RoadTest, LeadsThroughEveryStateIntoTheCityAndBack) {
  Start();
  ASSERT_EQ(Walk(), "arrived");
  EXPECT_EQ(DownloadManager::Instance().state, DownloadManager::STATE_INGAME);
  EXPECT_FALSE(RoleDataCenter::Info().name.empty());
  EXPECT_FALSE(global::UILoadingPanel::IsShown());
  EXPECT_FALSE(IsOpen("Login/UISplashPanel"));
  // Panels and unused resources are let go first, so that a bundle still in the cache is one that
  // something really holds.
  UIPanelManagerLocal::Release();
  ResourceManagerNew::Instance().ForceGC();
  EXPECT_FALSE(Content().Manager().Cache().Find("art_scenes.sun_night.bundle")) << "the title is still held";

  GameStateManager::Instance().ReturnTOLogin(Leaving::OnPurpose);
  EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_LOGIN));
  EXPECT_EQ(RoleDataCenter::Info().name, "");
  EXPECT_EQ(Walk(), "arrived");

  GameStateManager::Instance().Start(SceneStart::Tower);
  ASSERT_TRUE(GameStateManager::Instance().IsLoading());
  // Asked for while the tower is still loading. The return must not be lost, though it is carried
  // out only once the scene has come.
  GameStateManager::Instance().ReturnTOLogin(Leaving::OnPurpose);
  Pass(5);
  EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) << "once the scene has come";
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(RoadTest, TheSettingsLeadToAnotherServerOnlyIfTheCentreAccepts) {
  const auto pick_second_server = [this] {
    for (const char* name : {"rightGroup/settings", "serverTab", "servGrid/1", "UILogPanel/OKBtn"}) Tap(name);
  };
  Start();
  ASSERT_EQ(Walk(), "arrived");
  const std::string first = GameServers::Current().GetEffectServerId();
  Pass(1);
  Close("Global/GuestBindNoticeInGame");

  // Spoils one answer only: the first change of server fails and must leave the player in the city
  // on the old server, while the second gets a true answer and succeeds.
  Spoil("/center", [](HttpReply& reply) { reply.body = "<html>"; });
  pick_second_server();
  EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_CITY));
  EXPECT_EQ(GameServers::Current().GetEffectServerId(), first);
  TryAgain();
  TakeErrors();

  pick_second_server();
  EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_LOGIN));
  EXPECT_EQ(Walk(), "arrived");
  EXPECT_NE(GameServers::Current().GetEffectServerId(), first);
}

TEST_F(RoadTest, PicturesOfAllScreensMayArriveAfterThePlayer) {
  // Renames the portraits in the map, so that they count as a bundle that has yet to be fetched.
  // Neither the road nor the shop may fail for lack of them.
  network.change = [](const HttpRequest& request, HttpReply& reply) {
    if (request.url.find("BundleMap") == std::string::npos) return;
    BundleMap map;
    map.ReadFrom(reply.body);
    for (const auto& item : map.Bundles()) {
      if (item->Name == "art_portraits.bundle") item->Name = "new_portraits.bundle";
    }
    reply.body = map.Write();
  };
  Start();
  ASSERT_EQ(Walk(), "arrived");
  Pass(1);
  Close("Global/GuestBindNoticeInGame");
  Tap("shop");
  EXPECT_TRUE(IsShown("MoneyBar"));
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(RoadTest, TheTitleTakesATapWhileItWaitsForItsNews) {
  Start();
  ASSERT_EQ(Walk(GameState::GS_LOGIN), "arrived");
  // Waits up to 100 frames of 0.1 seconds, 10 in all and so well beyond the delay of 3, and then
  // asks once more for the result.
  const auto comes = [&](const auto& what) {
    for (int wait = 0; wait < 100 && !what(); ++wait) Frames(1, 0.1);
    return what();
  };
  // Set only at the title, so the road up to there is not slowed.
  network.delay = 3;
  Tap("btnQuickLogin");
  Tap("GuestRegistNotice/guest");
  ASSERT_TRUE(comes([&] { return IsOpen("Login/UILoginServerPanel"); }));
  // The news is still under way, yet the server panel is already open and takes the tap.
  EXPECT_FALSE(IsOpen("Global/Announcement"));
  Tap("UILoginServerPanel/enter");
  ASSERT_TRUE(comes([&] { return IsOpen("Global/Announcement"); }));
  Tap("Announcement/ok");
  EXPECT_TRUE(comes([] { return !GameStateManager::Instance().IsIn(GameState::GS_LOGIN); }));
}

TEST_F(RoadTest, NothingIsReportedBeforeTheAgreementAndTheConsoleStaysQuiet) {
  // Nothing is handed over: having this object in scope is enough for it to receive the reports.
  // It stands before Start so that none is missed.
  struct : Analytics {
    void Track(std::string_view event, Properties) override { tracked += event; }
    void SendAnalyticsEvt(PublisherEvent event) override { events.push_back(event); }
    std::string tracked;
    std::vector<PublisherEvent> events;
  } analytics;
  Start();
  Frames(10);
  EXPECT_EQ(analytics.tracked, "");
  EXPECT_THAT(analytics.events, testing::IsEmpty());

  testing::internal::CaptureStdout();
  EXPECT_EQ(Walk(), "arrived");
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
  EXPECT_THAT(analytics.tracked, HasSubstr("ThinkingGameStartUp"));
  using enum PublisherEvent;
  // ElementsAre wants exactly these events in this order, so one that is missing, doubled or early
  // fails the test.
  EXPECT_THAT(analytics.events,
              testing::ElementsAre(Started, Splash, DataLoaded, LoginSceneLoads, LoginScreen,
                                   FirstLoginScreen, NoticeShown, NoticeClosed, LoginChecked));
}

TEST_F(RoadTest, TheNextDayBeginsAtTheLoginAndWithNewTasks) {
  const auto has_done_task = [] { return DailyTaskDatacenter::IsHaveCanReceiveTask(TaskType::TT_Daily); };
  Start();
  ASSERT_EQ(Walk(), "arrived");
  EXPECT_TRUE(has_done_task());
  TaskCGMessage::CG_OneKeyGetTaskAward(static_cast<int32_t>(TaskType::TT_Daily));
  // The request is answered some frames later, so the dot of the task cannot be checked at once.
  Frames(10, 0.1);
  EXPECT_FALSE(has_done_task());

  // Puts the server a day ahead. The game learns of it from the next answer that tells the time,
  // which the following line asks for.
  RunningServer().Get("/misbehave?ahead=24");
  SystemCGMessage::CG_Sys_GetTime(false);
  Frames(10, 0.1);
  EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_LOGIN));
  Pass(8);  // the news has come meanwhile
  EXPECT_THAT(Texts(), testing::Contains(TextOf("Login_NewDay")));
  Tap("UILogPanel/OKBtn");
  EXPECT_EQ(Walk(), "arrived");
  EXPECT_TRUE(has_done_task());
}

TEST_F(RoadTest, ANewDayWaitsForAFightAndForAScene) {
  GameStateManager& game = GameStateManager::Instance();
  Start();
  ASSERT_EQ(Walk(), "arrived");
  game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, BattleFieldDataCenter::kFirstWave);
  RunningServer().Get("/misbehave?ahead=24");
  SystemCGMessage::CG_Sys_GetTime(false);
  Pass(10);
  // Still in the fight 10 seconds after the new day was reported. The return to the login comes
  // only after the fight has been left for the city.
  EXPECT_EQ(game.GetCurState(), GameState::GS_BATTLE_PVE);
  game.Start(SceneStart::City);
  Pass(10);
  EXPECT_TRUE(game.IsIn(GameState::GS_LOGIN));
}

TEST_F(RoadTest, WhoSignsInOnAnotherDeviceIsToldHere) {
  Start();
  ASSERT_EQ(Walk(), "arrived");
  // The answer begins with "0&1001&", which is 7 characters, so the code of 32 characters starts
  // at 7. This is the login on the other device.
  const std::string code = RunningServer().Get("/test/sign_in").substr(7, 32);  // 0&1001&code&roles
  RunningServer().Get("/checkLogin?uid=1001&usercode=" + code);
  for (int requests = 0; requests < 3; ++requests) SystemCGMessage::CG_Sys_GetTime(true);
  Frames(10, 0.1);
  EXPECT_THAT(Texts(), testing::Contains(TextOf("error_signed_in_elsewhere")));
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_LOGIN));
  EXPECT_EQ(Walk(), "arrived");
}

TEST_F(RoadTest, LateAnswersOnlyMakeItLongerAndTheSlowestAreReported) {
  struct : Analytics {
    void SendNetMessageLog(int16_t, int16_t, int, int64_t milliseconds) override {
      slow.push_back(milliseconds);
    }
    std::vector<int64_t> slow;
  } analytics;
  // Far above any real time, so that the first measured one replaces it. With the delay of 2.5
  // seconds the least is at least 2500, and the later answers after 3.5 seconds must not raise it.
  SystemDataCenter::minProcessTime = 60'000;
  network.delay = 2.5;
  Start();
  EXPECT_EQ(Walk(), "arrived");
  Frames(30, 0.1);
  EXPECT_THAT(analytics.slow, testing::IsEmpty());

  network.delay = 3.5;
  SystemCGMessage::CG_Sys_GetTime(false);
  // 10 seconds, enough for an answer that takes 3.5. That one is reported and those of 2.5 were
  // not, so the limit lies between.
  Frames(100, 0.1);
  EXPECT_THAT(analytics.slow, testing::Contains(testing::Ge(3500)));
  EXPECT_THAT(SystemDataCenter::minProcessTime, testing::AllOf(testing::Ge(2500), testing::Lt(3500)));
}

TEST_F(RoadTest, AnotherRegionIsLoggedInToAnew) {
  int logins = 0;
  // Changes nothing and only counts: the comparison adds 1 for each login request and 0 for
  // others.
  network.change = [&](const HttpRequest& request, HttpReply&) {
    logins += request.url.find("uickerData") != std::string::npos;
  };
  Start();
  // The same centre under an address that ends in "region=2", so no second server is needed and
  // requests for this region can be told from the rest.
  DownloadManager::Instance().dictionary["centerServEurope"] = ScriptedNetwork::CentreServer() + "&region=2";
  ASSERT_EQ(Walk(GameState::GS_LOGIN), "arrived");
  for (const char* name : {"btnQuickLogin", "GuestRegistNotice/guest"}) Tap(name);
  Frames(50, 0.1);
  EXPECT_EQ(logins, 1);

  Tap("Announcement/ok");
  Open("Login/SelectAreaPanelPanel", {});
  Tap("europe/go");
  Frames(50, 0.1);
  EXPECT_EQ(logins, 2);
  EXPECT_EQ(Walk(), "arrived");
}

TEST_F(RoadTest, ARegionThatCannotBeReachedIsLeftAgain) {
  Start();
  DownloadManager::Instance().dictionary["centerServEurope"] = ScriptedNetwork::CentreServer() + "&region=2";
  ASSERT_EQ(Walk(GameState::GS_LOGIN), "arrived");
  network.change = [](const HttpRequest& request, HttpReply& reply) {
    if (request.url.find("region=2") != std::string::npos) reply = {.error = HttpError::Transport};
  };
  Open("Login/SelectAreaPanelPanel", {});
  Tap("europe/go");
  // Gives the region up instead of trying again. The walk that follows arrives although every
  // request for region 2 is still lost.
  Tap("UILogPanel/CancelBtn");
  EXPECT_EQ(Walk(), "arrived");
}

TEST_F(RoadTest, ARequestThatWasGivenUpDisturbsNobodyInTheCity) {
  Start();
  ASSERT_EQ(Walk(GameState::GS_LOGIN), "arrived");
  // The counter goes up only for requests to the centre. The first of them fails after 15 seconds;
  // the later ones, and all others, are answered at once.
  network.change = [this, asked = 0](const HttpRequest& request, HttpReply& reply) mutable {
    const bool first = request.url.find("/center") != std::string::npos && ++asked == 1;
    network.delay = first ? 15 : 0;
    if (first) reply = {.error = HttpError::Timeout};
  };
  ASSERT_EQ(Walk(), "arrived");
  // Long enough for the late failure to come in while the player is in the city, where it must
  // open no dialog.
  Pass(15);
  EXPECT_FALSE(IsOpen("Global/UILogPanel"));
}

// One way to disturb the start-up: a part of the address that picks the request, and what is done
// to its answer.
struct RoadFault {
  const char* name;
  const char* request;
  void (*how)(HttpReply&);
};
// PrintToStringParamName makes the test's name from this, so the names must be unique and hold
// only letters, digits and underscores.
void PrintTo(const RoadFault& fault, std::ostream* out) { *out << fault.name; }
void LoseReply(HttpReply& reply) { reply = {.error = HttpError::Transport}; }
void RefuseReply(HttpReply& reply) { reply = {.error = HttpError::Status, .status = 503}; }
// The smaller of the two lengths, because resize would fill up a shorter answer with null
// characters.
void CutReply(HttpReply& reply) { reply.body.resize(std::min<size_t>(reply.body.size(), 2)); }
// Keeps the first semicolon and 7 characters after it: "0;abcdefghij" becomes "0;abcdefg". The
// answer still begins like a true one but lacks its later fields.
void CutFields(HttpReply& reply) { reply.body.resize(reply.body.find(';') + 8); }
// Holds a semicolon on purpose, so that it can be split into fields like a true answer.
void ForeignPage(HttpReply& reply) { reply.body = "<html>Welcome; please pay</html>"; }

class RoadFaultTest : public RoadTest, public testing::WithParamInterface<RoadFault> {};

TEST_P(RoadFaultTest, EndsInOneNoticeWhoseButtonLeadsOn) {
  Spoil(GetParam().request, GetParam().how);
  Start();
  const std::string notice = Walk();
  // Walk must have stopped at a notice: neither passed over the fault nor got stuck without a
  // word.
  ASSERT_THAT(notice, testing::Not(testing::AnyOf("arrived", HasSubstr("stands still"))));
  TryAgain();
  EXPECT_EQ(Walk(), "arrived") << "after " << notice;
  EXPECT_FALSE(quit);
}

INSTANTIATE_TEST_SUITE_P(, RoadFaultTest,
                         testing::Values(RoadFault{"CentreLost", "/center", LoseReply},
                                         RoadFault{"CentreCut", "/center", CutFields},
                                         RoadFault{"CentreForeign", "/center", ForeignPage},
                                         RoadFault{"ListRefused", "clientGameServerData", RefuseReply},
                                         RoadFault{"ListCut", "clientGameServerData", CutReply},
                                         RoadFault{"MapLost", "BundleMap", LoseReply},
                                         RoadFault{"LoginLost", "uickerData", LoseReply},
                                         RoadFault{"CheckCut", "checkLogin", CutReply}),
                         testing::PrintToStringParamName());

TEST_F(RoadTest, AGameServerThatDiesAndComesBackIsAskedAgain) {
  // Loses every such request until the change is replaced, unlike Spoil, which spoils one.
  network.change = [](const HttpRequest& request, HttpReply& reply) {
    if (request.url.find("/hr") != std::string::npos) LoseReply(reply);
  };
  Start();
  const std::string dialog = Walk();
  ASSERT_THAT(dialog, testing::Not(testing::AnyOf("arrived", HasSubstr("stands still"))));
  network.change = [](const HttpRequest&, HttpReply&) {};
  TryAgain();
  EXPECT_EQ(Walk(), "arrived");
}

TEST_F(RoadTest, AGameServerThatStaysAwayLeadsBackToTheTitle) {
  network.change = [](const HttpRequest& request, HttpReply& reply) {
    if (request.url.find("/hr") != std::string::npos) LoseReply(reply);
  };
  Start();
  // What Walk returns does not matter here, since the panel is checked instead. After four vain
  // tries and a minute more it must have gone by itself.
  for (int tries = 0; tries < 4; ++tries) {
    Walk();
    ASSERT_TRUE(IsOpen("Global/ReconnectPanel"));
    TryAgain();
  }
  Pass(60);
  EXPECT_FALSE(IsOpen("Global/ReconnectPanel"));
  network.change = [](const HttpRequest&, HttpReply&) {};
  EXPECT_EQ(Walk(), "arrived");
}

TEST_F(RoadTest, ACentreThatIsLostAtTheLastStepIsAskedAgain) {
  Start();
  ASSERT_EQ(Walk(GameState::GS_LOGIN), "arrived");
  // These steps are taken by hand, because Walk would go past the point where the fault is to
  // strike.
  for (const char* name : {"btnQuickLogin", "GuestRegistNotice/guest"}) Tap(name);
  Frames(50, 0.1);
  Tap("Announcement/ok");
  // Set only now, so that the requests to the centre on the way to the title are not touched and
  // the one after "enter" is lost.
  Spoil("/center", LoseReply);
  Tap("UILoginServerPanel/enter");
  TryAgain();
  EXPECT_EQ(Walk(), "arrived");
}

TEST_F(RoadTest, AWrongClockIsToldFromALostConnection) {
  // With a wrong date on the device valid certificates seem expired or not yet valid, so the
  // notice must speak of the clock and not of the connection.
  Spoil("/center", [](HttpReply& reply) { reply = {.error = HttpError::Untrusted}; });
  Start();
  EXPECT_THAT(Walk(), HasSubstr("date and time"));
  TryAgain();
  EXPECT_EQ(Walk(), "arrived");
}

TEST_F(RoadTest, ARefusedClientCanOnlyQuit) {
  // A bare number in place of the fields. The notice must end with it, and its button quits
  // instead of asking again.
  Spoil("/center", [](HttpReply& reply) { reply.body = "117"; });
  Start();
  EXPECT_THAT(Walk(), testing::EndsWith("117"));
  EXPECT_EQ(DownloadManager::Instance().state, DownloadManager::STATE_ERROR);
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(quit);
}

TEST_F(RoadTest, ANewerVersionStopsTheStartUp) {
  // Puts other fields in place of 5 characters from the first ";;" on: the version 9.0.0, two
  // empty ones, the size and the news. An answer without ";;" would make replace throw
  // std::out_of_range.
  Spoil("/center",
        [](HttpReply& reply) { reply.body.replace(reply.body.find(";;"), 5, ";9.0.0;;;12 MB;More heroes"); });
  Start();
  EXPECT_THAT(Walk(), testing::AllOf(HasSubstr("9.0.0"), HasSubstr("More heroes")));
  Frames(10);
  // Relies on the order of the states: nothing after the version check may begin while the notice
  // is open.
  EXPECT_LE(DownloadManager::Instance().state, DownloadManager::STATE_UPDATEVERSION);
  Tap("UILogPanel/CancelBtn");
  EXPECT_TRUE(quit);
}

TEST_F(RoadTest, ANewerVersionWithoutADownloadIsToBeFetchedByThePlayer) {
  Spoil("/center", [](HttpReply& reply) { reply.body.replace(reply.body.find(";;"), 5, ";9.0.0;;;12 MB;"); });
  Start();
  // Only walks up to the notice of the new version. The first OK leads to a second notice, and the
  // OK of that one quits.
  Walk();
  Tap("UILogPanel/OKBtn");
  EXPECT_THAT(Walk(), HasSubstr("where you got the game"));
  EXPECT_FALSE(quit);
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(quit);
}

class DamagedUpdateTest : public RoadTest, public testing::WithParamInterface<const char*> {};

TEST_P(DamagedUpdateTest, EndsInANotice) {
  // The map gives the checksum of these very bytes, so the download itself succeeds and the damage
  // is found only when the package is opened.
  StartAndDownload(GetParam(), "no package");
  EXPECT_THAT(Walk(), HasSubstr("damaged"));
}

INSTANTIATE_TEST_SUITE_P(Packages, DamagedUpdateTest,
                         testing::Values("staticdatacenter.bundle", "texts.bundle"));

TEST_F(RoadTest, WhoDeclinesAnUpdateLeavesTheGame) {
  StartWithUpdate("texts.bundle", "newer");
  Tap("UILogPanel_tishen/CancelBtn");
  EXPECT_TRUE(quit);
}

TEST_F(RoadTest, AnUpdateWaitsForRoomOnTheDevice) {
  SmallDevice device;
  // One byte more than the device has room for. Twice the room is then enough, and the notice of a
  // damaged package proves that the download went through, since blanks are no package.
  StartAndDownload("texts.bundle", std::string(device.space + 1, ' '));
  EXPECT_THAT(Walk(), HasSubstr("Free some space"));
  device.space *= 2;
  TryAgain();
  EXPECT_THAT(Walk(), HasSubstr("damaged"));
}

TEST_F(RoadTest, AFullDeviceCanKeepNoPlayer) {
  SmallDevice device;
  // Set before Start, so the lack of room is met on the way in, without any update. Here the
  // button quits instead of trying again.
  device.space = 0;
  Start();
  EXPECT_THAT(Walk(), HasSubstr("Free some space"));
  Tap("UILogPanel/OKBtn");
  EXPECT_TRUE(quit);
}

// The parameter: whether the package was changed after it had been signed.
class ScriptUpdateTest : public RoadTest, public testing::WithParamInterface<bool> {};

// Adds a script for one panel to the shipped package, raises its version, signs it and offers it
// as an update. The sound package must change the title of the panel; the tampered one must leave
// the built-in panel as it was and log one error.
TEST_P(ScriptUpdateTest, DownloadedScriptsReplaceABuiltInPanelUnlessTamperedWith) {
  struct : Analytics {
    void Track(std::string_view, Properties properties) override {
      for (const auto& [key, value] : properties) tracked += Join(key, " ", value, "\n");
    }
    std::string tracked;
  } analytics;
  const bool tampered = GetParam();
  ScriptPackage newer = ScriptPackage::ReadTrusted(ReadFile(PackagedFolder() / kShippedScriptsFile).value());
  ++newer.version;
  newer.sources.push_back({"codes.lua", R"(
    Panel("City/CDKpanel")
    function CDKpanel:_OnOpen() self:Label("title").text = "Winter codes" end)"});
  std::string scripts = newer.Sign(ScriptSigningKey(PackagedFolder()));
  // Done after signing. It turns "Winter codes" into "Winter gifts", 6 characters for 6, so the
  // length stays the same and only the signature no longer fits.
  if (tampered) scripts.replace(scripts.find(" codes\""), 6, " gifts");
  const TempFolder folder;
  const Path package = Path(folder.Path()) / "scripts.bundle";
  // The checksum in the map is taken from this finished package, so it fits the tampered one too
  // and cannot give it away.
  WritePackage(package.string(), {{kScriptsAsset, scripts}});

  StartAndDownload("scripts.bundle", ReadFile(package).value());
  ASSERT_EQ(Walk(), "arrived");
  EXPECT_THAT(analytics.tracked, HasSubstr("DownloadOver name = scripts.bundle")) << "small as it is";
  Open("City/CDKpanel", {});
  if (tampered) {
    EXPECT_THAT(Texts("CDKpanel/title"), testing::ElementsAre(TextOf("Settings_GiftCode")));
    EXPECT_THAT(TakeErrors(), testing::ElementsAre(HasSubstr("signature")));
  } else {
    EXPECT_THAT(Texts("CDKpanel/title"), testing::ElementsAre("Winter codes"));
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
  }
}

INSTANTIATE_TEST_SUITE_P(Packages, ScriptUpdateTest, testing::Bool());

}  // namespace
}  // namespace game
