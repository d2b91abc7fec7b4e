/*
 * Checks what the player gets to see for an error code of the server or of the login centre. The
 * fixture plays the ports that a reaction may call, and each call adds a line to one list. A test
 * can therefore compare messages, closed panels and the return to the login together, in their
 * order.
 */
#include "shell/server_errors.h"

#include <gmock/gmock.h>

#include "data_types/ZillionaireEnd.h"
#include "shell/data_hub.h"
#include "shell/game_state.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "support/notices.h"
#include "support/tables.h"

namespace game {
namespace {

struct ServerErrors : testing::Test, CaughtMessages, ServerErrorPort, ScenePort {
  ServerErrors() {
    std::string rows = "errorCode,name\n";
    // These codes have a row, whose name leads to the text Why. Others, such as -5, fall back to
    // Server_ErrorCode followed by the number.
    for (const int code : {-7, -1850, -1841, -2210, -1015, -1218, -2161, -2021, -1098, -1279, -1149}) {
      rows += Join(code, ",why\n");
    }
    // The last constant is 90'061'000 ms, a day, an hour, a minute and a second, which the tip for
    // -2210 shows as 1d 01:01.
    LoadTables({{"ErrorTemplateVO", rows},
                {"constantTemplateVO",
                 "id,time,frameRate,chance,allianceEnterColorTime\n1,1000,30,10000,90061000\n"}});
    Localization::Install(
        "why = Why\nServer_ErrorCode = Code\ncrossPeople5 = In {0}\n"
        "Time_DaysLeft = {0}d {1:00}:{2:00}");
  }
  ~ServerErrors() override {
    Localization::Clear();
    GameStateManager::Instance() = {};
  }
  void ClosePanel(std::string_view id) override { shown.push_back(Join("close ", id)); }
  void RefreshCrossMineFort() override { shown.push_back("fort"); }
  void TellExpulsion() override { shown.push_back("put out"); }
  void ReturnTOLogin(Leaving) override { shown.push_back("login"); }

  DynamicDataCenter hub;
};

TEST_F(ServerErrors, EachCodeHasItsReaction) {
  EXPECT_FALSE(MUtils::ShowGCMessageError(1000));
  const std::pair<int, std::vector<std::string>> cases[] = {
      {-5, {"notice Code-5"}},
      {-2337, {"notice Code-2337"}},  // listed, but without a row
      {-7, {"tip Why"}},
      {-1850, {"tip Why"}},
      {-2210, {"tip In 1d 01:01"}},
      {-1015, {"close City/OneKeyCompoundPanel", "tip Why"}},
      {-1218, {"tip Why", "close City/ClubAddUIPanel"}},
      {-2161, {"fort", "notice Why"}},
      {-2021, {"notice Why"}},
      {-1098, {"notice Why", "login"}},
      {-1279, {"put out"}},
      {-1149, {}}};
  for (const auto& [code, expected] : cases) {
    EXPECT_TRUE(MUtils::ShowGCMessageError(code));
    // Confirms each notice, so that what this sets off is in the list too. The notices are moved
    // out first, which leaves none for the next code.
    for (const Notice& notice : std::exchange(notices, {})) notice.ok();
    EXPECT_EQ(Take(), expected) << code;
  }
  // A publication adds no line to the list, so it is checked apart.
  EXPECT_TRUE(hub.HasReceived(EmDataType::ZillionaireEnd));
}

TEST_F(ServerErrors, AScriptTakesOverTheCodesWithoutAReaction) {
  struct Script : ScriptPort {
    std::optional<Value> Call(std::string_view, std::string_view method, const Args& args) override {
      // An empty optional says that the script has no such method; the caller at the end of the
      // test then gets 0.
      if (method != "ShowGCMessageError") return std::nullopt;
      code = args[0].As<int32_t>();
      return Value();
    }
    int32_t code = 0;
  } script;
  MUtils::ShowGCMessageError(-1841);
  MUtils::ShowGCMessageError(-1850);
  // The code -1850 has a reaction of its own and never reached the script, or it would stand here.
  EXPECT_EQ(script.code, -1841);
  EXPECT_THAT(Take(), testing::ElementsAre("tip Why"));
  EXPECT_EQ(ILRContext::CallStaticFunc<int64_t>("ILRShopUtil", "Unknown"), 0);
}

TEST_F(ServerErrors, TheLoginCentresCodesAreARange) {
  for (const int code : {36001, 36002, 36008, 36009}) {
    // Both ends belong to the range, and their neighbours 36001 and 36009 do not.
    EXPECT_EQ(MUtils::ShowLoginCentreError(code), code == 36002 || code == 36008);
  }
  EXPECT_EQ(notices.size(), 2u);
}

}  // namespace
}  // namespace game
