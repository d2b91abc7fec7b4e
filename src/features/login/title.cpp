#include "features/login/title.h"

#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/login.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/ui_context.h"
#include "panels/Announcement.h"
#include "panels/ChooseServerPanel.h"
#include "panels/GameExitPanel.h"
#include "panels/SelectAreaPanelPanel.h"
#include "panels/UILoginBgPanel.h"
#include "panels/UISplashPanel.h"
#include "panels/UserAgreenmentPanel.h"
#include "platform/analytics.h"
#include "platform/login/game_notice.h"
#include "platform/login/start_up_port.h"
#include "shell/texts.h"

namespace game::login {
namespace {

// The stage behind all steps of the login. It lies lowest even if it is the last to load.
class UILoginBgPanel : public TitleScreen {
 public:
  UILoginBgPanel() { nLayer = 0; }
};

// The first screen of the game, with the versions of the app and its content.
class UISplashPanel : public PanelOf<panels::UISplashPanel> {
 public:
  void OnOpen() override { StartRoutine(FollowVersions()); }
  void CloseClick() override {}

 private:
  // The resource version becomes known while the panel is shown.
  Routine FollowVersions() {
    while (true) {
      const StartUpInfo info = StartUpPort::Get().Info();
      const std::string app = Join("App: ", info.BundleVersion);
      lblBundleVersion->SetText(info.ResVersionCode.empty() ? app : Join(app, " Res: ", info.ResVersionCode));
      co_await RealSeconds(0.25);
    }
  }

  Field<UILabel> lblBundleVersion{"lblBundleVersion"};
};

// What the title offers before and after the login: the server, the notice, the language and the terms.
class TitleControls : public Component {
 public:
  void OnEnable() override {
    region->SetActive(!StartUpPort::Get().Setting("centerServEurope").empty());
    ShowVersion();
    ShowServer();
  }
  void OnUpdate() override {
    if (Login().GetEffectServerInfo() != shown_) ShowServer();
  }
  void OnLocalize() {
    ShowVersion();
    const std::string& language = Localization::curLanguage();
    if (std::exchange(language_, language) != language) Login().AnnouncementSave.clear();
  }

  void ChooseServer() {
    OpenServerChooser();
    Analytics::Get().Track("ThinkingChooseServer", {{"Key_ChooseServer", "打开选服"}});
  }
  void OnShowAnnouncement() {
    if (Login().AnnouncementSave.empty()) return GameNoticeRequest::OpenGameNotice(false);
    Open(panels::Announcement);
  }
  void OnChangeArea() {
    Analytics::Get().SendGameLog(PublisherLog::CustumEnterArea, "手动进入大区选择");
    Open(panels::SelectAreaPanelPanel);
  }
  void OnLegalClick() { Open(panels::UserAgreenmentPanel, true); }

 private:
  void ShowVersion() { version->SetText(TextOf("Login_Version", StartUpPort::Get().Info().BundleVersion)); }
  void ShowServer() {
    shown_ = Login().GetEffectServerInfo();
    lblServerName->SetText(shown_ ? ServerCaption(*shown_) : TextOf("Login_NoServer"));
    serverStatus->SetShown(static_cast<bool>(shown_));
    if (shown_) ShowServerStatus(*serverStatus, *shown_);
  }

  Field<UILabel> lblServerName{"lblServerName"};
  Field<UISprite> serverStatus{"serverStatus"};
  Field<UILabel> version{"version"};
  Field<Node> region{"region"};
  Shared<GameServerVO> shown_;
  std::string language_ = Localization::curLanguage();  // of the news at hand
};

const PanelClass<UILoginBgPanel> kBgPanel(panels::UILoginBgPanel);
const PanelClass<UISplashPanel> kSplashPanel(panels::UISplashPanel);
const ComponentClass<TitleControls, &TitleControls::ChooseServer, &TitleControls::OnShowAnnouncement,
                     &TitleControls::OnChangeArea, &TitleControls::OnLegalClick, &TitleControls::OnLocalize>
    kTitleControls;

}  // namespace

void TitleScreen::CloseClick() { Open(panels::GameExitPanel); }

void OpenServerChooser() {
  // Before the login the recorded state stays, since a refusal enters it again.
  if (Login().userID.empty()) {
    Open(panels::ChooseServerPanel);
  } else {
    Login().SetLoginState(LoginState::LS_CHOOSE_SERVER);
  }
  StartUpPort::Get().RequestGameServer();
}

void ShowServerStatus(UISprite& mark, const GameServerVO& server) {
  constexpr std::string_view kMarks[] = {"marks/dot_grey", "marks/dot_green", "marks/dot_gold"};
  const bool known = !GameServers::StatusOf(server.serverState).empty();
  mark.SetSprite(kMarks[known ? server.serverState : 0]);
}

std::string ServerCaption(const GameServerVO& server) {
  return Join(server.showServerID, " · ", server.serverName);
}

void OpenStage() { Open(panels::UILoginBgPanel); }

}  // namespace game::login
