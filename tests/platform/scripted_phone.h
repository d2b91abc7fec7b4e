#pragma once

#include <gmock/gmock.h>

#include <map>

#include "core/kx_debug.h"
#include "engine/credentials.h"
#include "engine/device.h"
#include "engine/platform_bridge.h"
#include "enums/game_flow.h"
#include "net/net_service.h"
#include "platform/login/level_manager_login.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"
#include "platform/role_reports.h"
#include "shell/download_manager.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "support/fake_http.h"
#include "support/mode_test.h"
#include "support/own_folders.h"
#include "tables/rows/charge.h"

namespace game {

// A phone whose SDKs do what the test says: calls are noted, and answered from `results`.
struct ScriptedPhone : PlatformBridge {
  using PlatformBridge::PlatformBridge;
  Value Call(std::string_view type, std::string_view method, const Args& args) override {
    std::string call(method);
    for (const Value& value : args) call += (call.size() == method.size() ? " " : ",") + value.Text();
    (method == "BrenLow_SeedGameLog" ? game_logs : calls).push_back(call);
    classes.push_back(Join(type, ".", method));
    if (method == failing) throw GameError("no such method");
    const auto result = results.find(std::string(method));
    return result == results.end() ? Value() : result->second;
  }
  std::vector<std::string> Take() { return std::exchange(calls, {}); }

  std::map<std::string, Value> results;
  std::string failing;  // a method
  std::vector<std::string> calls, game_logs, classes;
};

// A player of an edition, with its login server. Nothing that is logged may hold `kSecret`.
struct PhoneTest : ModeTest, ScenePort, ForceInputCtrl::View, OwnFolders {
  static constexpr std::string_view kSecret = "s3cr3t";

  PhoneTest() {
    SetLogListener([this](LogKind, std::string_view line) { log += Join(line, "\n"); });
    KXDebug& channels = KXDebug::Instance();
    channels.debugT = channels.debugLoad = channels.debugNet = DebugLevel::Detail;
    KXDebug::debugLogin = KXDebug::debugRecharge = KXDebug::debugCharge = true;
    Localization::Install(
        "Call_Platform_login = in\nCall_Platform_Charge = buy\nLogin_SdkFailed = no login\nPay_Unavailable = "
        "not "
        "here\nPay_Failed = not paid\nPay_Refused = refused {0:D}\nCHARGEORDER_FAIL = no order\n"
        "Pay_Wait = wait\nPay_Arrived = here\n");
    settings.loginServerInfo = "http://c/";
    settings.key = "KEY";
    settings.AppId = "1";
    login.userID = "a1";
    login.SetGameServerInfoByStr("200;7,Moth Market,h,81,1");
    RoleInfoBean& role = RoleDataCenter::Info();
    role.name = "Wick", role.lv = 12, role.vipLv = 3, role.clubId = 5, role.creatTime = 99;
    RoleDataCenter::Resources().diamond = 40;
    gems.ID = 4, gems.statusID = 9, gems.chargeRmb = 6, gems.awardNum = 600;
    gems.nameLangId = "Six gems", gems.rewardContent = "600 pieces", gems.appstoreType = "gems";
  }
  ~PhoneTest() override {
    EXPECT_THAT(log, testing::Not(testing::HasSubstr(kSecret)));
    EXPECT_THAT(KXDebug::ReadFile("Game_Log.txt"), testing::Not(testing::HasSubstr(kSecret)));
    KXDebug::debugLogin = KXDebug::debugRecharge = KXDebug::debugCharge = false;
    KXDebug::Instance() = {};
    SetLogListener(nullptr);
    GameStateManager::Instance().SetCurState(GameState::GS_NONE);
  }

  void ReturnTOLogin(Leaving) override { ++returns; }
  void Switch(bool shown, std::string_view, float) override { blocked = shown; }

  // Starts as one of the editions, by its PLATFORM_ code.
  void Begin(int32_t code) {
    phone.results["getPlatformType"] = code;
    PlatformManager::CreatePlatform();
    PlatformManager::InitPlatform();
    phone.Take();
  }
  void Say(std::string method, std::string text) {
    phone.Answer(std::move(method), std::move(text));
    Frame();
    Frame();
  }
  void Reply(HttpReply reply) {
    http.Reply(http.requests.size() - 1, std::move(reply));
    Frame();
  }
  void Reply(std::string body) { Reply(HttpReply{.body = std::move(body)}); }
  // The login server's answer to a player who wants to pay.
  void GrantOrder(int64_t order) { Reply(Join("6000&", order)); }
  // Its answers to a store's receipt, after which the game asks for the goods.
  static constexpr const char *kReceiptTaken = "6200", *kGoogleReceiptTaken = "8900";
  // The addresses of all requests since the last time.
  std::vector<std::string> Asked() {
    std::vector<std::string> addresses;
    for (const HttpRequest& request : http.requests) addresses.push_back(request.url);
    http.Clear();
    return addresses;
  }
  // The orders that the game server is asked about, once for each time.
  std::vector<int64_t> Polled() {
    std::vector<int64_t> orders;
    if (testing::Value(sink.Take(), testing::Contains("CG_Check_Charge_Status"))) {
      WireReader reader(sink.last_body);
      orders.resize(reader.Read<int32_t>());
      for (int64_t& order : orders) order = reader.Read<int64_t>(), reader.Read<int16_t>();
    }
    return orders;
  }

  std::string log;
  bool blocked = false;
  int returns = 0;
  Credentials credentials{folder.Path()};
  Device device{folder.Path()};
  ScriptedPhone phone{world};
  FakeHttp http{world};
  NetService net{{}, receivers};
  Server sink;  // takes the requests from `net`
  DownloadManager settings;
  RoleReports reports;
  PlatformManager platform;
  LevelManagerLogin login;
  ChargeTemplateVO gems;
};

}  // namespace game
