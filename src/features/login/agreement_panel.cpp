/*
 * Shows the user agreement in two modes, chosen by the argument of OnOpen. At the start the player
 * accepts, which stores the answer and begins the splash, or refuses, which quits the game. From
 * the settings he can close the panel, or revoke after a further question. Refusing and revoking
 * both end in Revoke, which sets the stored flag again.
 */
#include "data/login/login_account.h"
#include "engine/app.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/UserAgreenmentPanel.h"
#include "platform/analytics.h"
#include "platform/login/start_up_port.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/web_page.h"

namespace game::login {
namespace {

// Asks for consent at the first start. With the argument true it offers to revoke it.
class UIUserAgreenmentPanel : public PanelOf<panels::UserAgreenmentPanel> {
 public:
  void OnOpen(bool fromSettings) override {
    inSetting_ = fromSettings;
    answered_ = false;
    btnClose->SetActive(inSetting_);
    btnOK->SetActive(!inSetting_);
    cancelButton->SetActive(!inSetting_);
    revokeButton->SetActive(inSetting_);
    // A page without an address in the settings cannot be opened, so its button is hidden.
    agreeButton->SetActive(!StartUpPort::Get().Setting(kPrivacyPage).empty());
    serviceButton->SetActive(!StartUpPort::Get().Setting(kTermsPage).empty());
  }
  // The start-up waits for an answer.
  void CloseClick() override {
    if (inSetting_) ClosePanel();
  }

  void OnOkBtnClicked() {
    // Only the first tap counts, as a second one would start the splash twice. OnOpen clears the
    // flag.
    if (std::exchange(answered_, true)) return;
    ClosePanel();
    LoginAccount::SetIsShowUserAgreenment(false);
    StartUpPort::Get().StartSplash();
    Analytics::Get().Track("ThinkingAcceptAgreenment", {{"Key_Accept", "点击接受隐私协议"}});
  }
  void OnRevokeClick() {
    // The panel is closed before the question is answered, so AskToRevoke is static and uses no
    // member.
    ClosePanel();
    AskToRevoke();
  }
  void OnCancelClick() { Revoke(); }
  void OnAgreenmentClick() { OpenWebPage(StartUpPort::Get().Setting(kPrivacyPage)); }
  void OnTermsOfServiceClick() { OpenWebPage(StartUpPort::Get().Setting(kTermsPage)); }

 private:
  static constexpr std::string_view kPrivacyPage = "privacyPolicyUrl", kTermsPage = "termsOfServiceUrl";

  // Goes on without the panel.
  static KXTask<> AskToRevoke() {
    const auto asking = Ask({.text = TextOf("ConfirmRevoke"), .okText = TextOf("Revoke")});
    const bool agreed = co_await asking;
    if (agreed) Revoke();
  }
  static void Revoke() {
    // Stored before Quit, since nothing after that call can be relied on to run. Without an App
    // only the flag changes.
    LoginAccount::SetIsShowUserAgreenment(true);
    if (App::Exists()) App::Current().Quit();
  }

  Field<Node> btnClose{"closeButton"};
  Field<Node> btnOK{"btnOK"};
  Field<Node> cancelButton{"cancelButton"};
  Field<Node> revokeButton{"revokeButton"};
  Field<Node> agreeButton{"agreeButton"};
  Field<Node> serviceButton{"serviceButton"};
  bool inSetting_ = false;
  bool answered_ = false;
};

const PanelClass<UIUserAgreenmentPanel, &UIUserAgreenmentPanel::OnOkBtnClicked,
                 &UIUserAgreenmentPanel::OnRevokeClick, &UIUserAgreenmentPanel::OnCancelClick,
                 &UIUserAgreenmentPanel::OnAgreenmentClick, &UIUserAgreenmentPanel::OnTermsOfServiceClick>
    kAgreementPanel(panels::UserAgreenmentPanel);

}  // namespace
}  // namespace game::login
