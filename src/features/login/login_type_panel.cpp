#include "enums/login.h"
#include "features/login/title.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/BindAccountRegistpanel.h"
#include "panels/ChooseLoginTypePanel.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/GuestRegistNotice.h"
#include "panels/ProtectNoticePanel.h"
#include "platform/editions/facebook_util.h"
#include "platform/login/start_up_port.h"
#include "platform/platform_manager.h"
#include "shell/input_blocker.h"
#include "shell/texts.h"

// The choice between guest and account, and the notices that guests get.
namespace game::login {
namespace {

// The first choice of the login: as a guest, with an account, or with that of a social network.
class UIChooseLoginTypePanel : public PanelOf<panels::ChooseLoginTypePanel, TitleScreen> {
 public:
  void OnOpen() override {
    const BasePlatform& edition = PlatformManager::Binding();
    const LoginButtons buttons = edition.Buttons();
    btnQuickLogin->SetActive(buttons.guest && !edition.HasOwnLogin());
    btnAccountLogin->SetActive(buttons.account);
    btnGoogleLogin->SetActive(buttons.google);
    btnFacebookLogin->SetActive(buttons.google);
    // An edition's own login opens at once. The game's waits for its button, since it would shut guests out.
    if (edition.HasOwnLogin()) AccountLogin();
  }

  void AccountLogin() { Login().AccountLogin(); }
  void YKLogin() { Open(panels::GuestRegistNotice); }  // as a guest
  void SocialLogin() {
    Block();
    PlatformManager::Binding().BeginSocialLogin();
  }
  void FacebookLogin() {
    Block();
    FaceBookUtil::FaceBookLogin();
  }

 private:
  static void Block() {
    ForceInputCtrl::ShowForceInputPanel(TextOf("Call_Platform_login"),
                                        PlatformManager::Binding().LoginBlockSeconds());
  }

  Field<Node> btnQuickLogin{"btnQuickLogin"};
  Field<Node> btnAccountLogin{"btnAccountLogin"};
  Field<Node> btnGoogleLogin{"btnGoogleLogin"};
  Field<Node> btnFacebookLogin{"btnFacebookLogin"};
};

// Tells a guest what an account is good for, before he plays without one.
class UIRegistAccountNoticePanel : public UIPanelCtrlBase {
 public:
  void OnRegistAccountClicked() {
    Login().SetLoginInfo(false, "", "");
    if (PlatformManager::Binding().HasOwnLogin()) {
      Login().AccountLogin();
    } else {
      Login().SetLoginState(LoginState::LS_NEW_REGIST);
    }
    ClosePanel();
  }
  void OnYKLoginClicked() {
    Login().GuestLogin();
    ClosePanel();
  }
};

// Warns a guest that his heroes are lost with the device.
class UIProtectNoticePanel : public UIPanelCtrlBase {
 public:
  void CloseClick() override {
    const bool useNewLoginUI = StartUpPort::Get().Info().useNewLoginUI;
    Login().SetLoginState(useNewLoginUI ? LoginState::LS_NEW_LOGIN_REGIST : LoginState::LS_CHOOSE_LOGIN_TYPE);
  }
  void ContinueExperience() {
    LoginAccount::SetIsShowProtectNotice(false);
    Login().GuestLogin();
  }
  void Back() { CloseClick(); }
};

// Offers a guest who is playing to keep his role in an account.
class UIBindAccountPanel : public PanelOf<panels::GuestBindNoticeInGame> {
 public:
  void OnOpen() override { Login().everOpendBindAccountPanel = true; }
  void OnBindAccountClicked() {
    Open(panels::BindAccountRegistpanel);
    ClosePanel();
  }
  void OnLater() { ClosePanel(); }
};

const PanelClass<UIChooseLoginTypePanel, &UIChooseLoginTypePanel::AccountLogin,
                 &UIChooseLoginTypePanel::YKLogin, &UIChooseLoginTypePanel::SocialLogin,
                 &UIChooseLoginTypePanel::FacebookLogin>
    kLoginTypePanel(panels::ChooseLoginTypePanel);
const PanelClass<UIRegistAccountNoticePanel, &UIRegistAccountNoticePanel::OnRegistAccountClicked,
                 &UIRegistAccountNoticePanel::OnYKLoginClicked>
    kGuestNotice(panels::GuestRegistNotice);
const PanelClass<UIProtectNoticePanel, &UIProtectNoticePanel::Back, &UIProtectNoticePanel::ContinueExperience>
    kProtectNotice(panels::ProtectNoticePanel);
const PanelClass<UIBindAccountPanel, &UIBindAccountPanel::OnBindAccountClicked, &UIBindAccountPanel::OnLater>
    kBindNotice(panels::GuestBindNoticeInGame);

const PanelSample kLoginTypeSample(panels::ChooseLoginTypePanel, {.before = OpenStage});
const PanelSample kGuestNoticeSample(panels::GuestRegistNotice, {.before = OpenStage});
const PanelSample kProtectNoticeSample(panels::ProtectNoticePanel, {.before = OpenStage});

}  // namespace
}  // namespace game::login
