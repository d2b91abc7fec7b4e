/*
 * Checks how the app is put together once a program, a fake server and a UI context stand beside a
 * Wiring. One test compares the ports still without an implementation with two lists of accepted
 * names, the other logs out and looks for leftovers of the session.
 */
#include "app/wiring.h"

#include <gmock/gmock.h>

#include "core/lifetime.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "shell/game_state.h"
#include "shell/timer_schedule.h"
#include "support/fake_http.h"
#include "support/interface.h"
#include "support/program.h"

namespace game {
namespace {

// Members are built in declaration order and destroyed in reverse, so the wiring comes last and
// goes first.
struct WiringTest : testing::Test, Interface {
  Program program;
  FakeHttp http{world};
  UiContext context{world, root};
  Wiring wiring;
};

TEST_F(WiringTest, EveryPortIsPlugged) {
  const std::string with_the_content[] = {"UIPort",     "UIPopTipsManager::View", "ShownMessages",
                                          "ScenePort",  "DownloadManager",        "ReportPort",
                                          "StartUpPort"};
  const std::string of_some_devices[] = {"ArCameraPort", "FilmPort", "ServerWatch"};
  for (const std::string& port : UnpluggedPorts()) {
    EXPECT_TRUE(std::ranges::count(with_the_content, port) || std::ranges::count(of_some_devices, port))
        << port;
  }
  // Without this an empty list would pass the loop above unchecked.
  EXPECT_THAT(UnpluggedPorts(), testing::Contains("UIPort")) << "ports are not listed at all";
  Frame();
  EXPECT_TRUE(TimerSchedule::GetInstance());
}

TEST_F(WiringTest, ALogOutEndsTheSessionAndThePlayersState) {
  static PerLogin<int> gold;
  *gold = 5;
  NetService::Current().SetUrl("http://server/hr?uid=1");
  GameStateManager::Instance().ClearLastUserData();
  EXPECT_EQ(*gold, 0);
  EXPECT_FALSE(NetService::Current().HasSession());
}

}  // namespace
}  // namespace game
