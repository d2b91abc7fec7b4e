#include "app/wired_login.h"

#include "app/startup/startup_machine.h"
#include "core/url_util.h"
#include "enums/game_flow.h"
#include "features/global/public/loading_panel.h"
#include "framework/ui_context.h"
#include "panels/UILoginBgPanel.h"
#include "platform/login/level_manager_login.h"
#include "shell/game_state.h"
#include "shell/level_manager.h"
#include "shell/main_root.h"
#include "shell/resource_facade.h"

namespace game {
namespace {

// The login's data outlives its scene, so the controller only starts it.
class LoginScene : public LevelManagerBase {
 public:
  void InitUIPanel() override { UIPanelManagerLocal::Release(); }
  // The stage's pictures are decoded during the next steps.
  void InitializeLevel() override {
    UIPanelManagerLocal::Instance().GetPanel(std::string(panels::UILoginBgPanel), false);
  }
  void StartLevel() override {
    // The title fades in over the splash, whose bar would lie over its buttons.
    if (GameStateManager::Instance().GetPrevState() == GameState::GS_SPLASH) global::UILoadingPanel::Hide();
    LevelManagerLogin::GetInstance().StartLevel();
  }
  bool StartLevelOver() override { return !ResourceManagerNew::Instance().HasLoading(); }
};

const SceneControllerClass<LoginScene> kLoginScene(SceneController::Login);

}  // namespace

StartUpInfo WiredStartUp::Info() {
  return {.loginServerInfo = startup_.loginServerInfo,
          .centerServerAddress = startup_.setting.centerServerAddress,
          .branchNumber = startup_.setting.branchNumber,
          .regionID = startup_.setting.regionID,
          .AppId = startup_.AppId,
          .BundleVersion = std::string(Main::BundleVersion),
          .ResVersionCode = ResourceManagerNew::Instance().ResVersionCode()};
}

std::string WiredStartUp::Setting(std::string_view key) { return startup_.Setting(key); }

// An answer that was given up neither logs in beside a newer one nor tells of its failure in the city. Nobody
// logs in while the player is asked to update the program.
void WiredStartUp::RefreshServerInfos(Callback<bool> done) {
  startup_.RequestCenterServer([this, done, refresh = ++newest_refresh_](const std::string& answer) {
    if (done && refresh == newest_refresh_) done(startup_.SetServerInfos(answer) && !startup_.NeedsUpdate());
  });
}

void WiredStartUp::RequestGameServer() { startup_.RequestGameServer(); }
void WiredStartUp::ChangeCenterServ(const std::string& address) { startup_.ChangeCenterServ(address); }
void WiredStartUp::StartSplash() { GameStateManager::Instance().StartSplash(); }

void WiredStartUp::BeginDownload(const std::set<std::string>& first) {
  startup_.SyncHandler().BeginDownload({first.begin(), first.end()});
}

HttpFields WiredStartUp::EncryptQuery(std::string& url) {
  return Config::keyUrlAES ? URLUtil::EncryptQuery(url, startup_.dictionary) : HttpFields();
}

}  // namespace game
