/*
 * Runs the panels that hold the account forms: two tabbed ones, for signing in and for binding a
 * guest, and one for a new password. Opening a tabbed panel selects a tab, whose index decides
 * which AccountPage opens while the others close; closing a panel wipes its forms. The binding
 * panel also holds up a flag in the shared login state for as long as it is open.
 */
#include "engine/ui/label.h"
#include "enums/login.h"
#include "features/login/account_pages.h"
#include "features/login/title.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BindAccountRegistpanel.h"
#include "panels/FindPasswordpanel.h"
#include "panels/LoginAndRegistpanel.h"
#include "widgets/buttons/tabs.h"

namespace game::login {
namespace {

// A page for each tab, in their order.
class AccountTabsPanel : public PanelOf<panels::LoginAndRegistpanel> {
 public:
  void OnOpen(int32_t tab) override {
    // Set before SelectTab, so that the selection made there already reaches the pages.
    uiTab->OnTabSelected = {this, &AccountTabsPanel::OnTabSelected};
    uiTab->SelectTab(tab);
  }
  void OnClose() override {
    for (AccountPage* page : Pages()) page->Wipe();
  }

 private:
  // Inactive pages must be included, because OnTabSelected switches off all but one: otherwise the
  // others could be neither reopened nor wiped. The order of the result ties a page to its tab.
  std::vector<AccountPage*> Pages() const {
    return node().GetComponentsInChildren<AccountPage>(Inactive::Include);
  }
  void OnTabSelected(int index) {
    int tab = 0;
    // With index 1 and three pages the second opens and the first and third close. An index beyond
    // the pages closes them all.
    for (AccountPage* page : Pages()) tab++ == index ? page->OnOpenPanel() : page->OnClosePanel();
  }

  Field<UITabCtrl> uiTab{"uiTab"};
};

class UILoginAndRegistpanel : public AccountTabsPanel {
 public:
  // Changes only the login state; ClosePanel is not called here.
  void CloseClick() override { Login().SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE); }
};

// While it is open, a registration binds the guest's role instead of logging in.
class UIBindAccountRegistpanel : public AccountTabsPanel {
 public:
  void OnOpen(int32_t tab) override {
    // Raised before the base class opens a page, so that the page finds it set in OnOpenPanel.
    Login().isBindAccountIng = true;
    AccountTabsPanel::OnOpen(tab);
  }
  void OnClose() override {
    Login().isBindAccountIng = false;
    AccountTabsPanel::OnClose();
  }
};

// Lets a player who has forgotten his password set a new one.
class UIFindPasswordpanel : public PanelOf<panels::FindPasswordpanel> {
 public:
  void OnOpen() override { page->OnOpenPanel(); }
  void OnClose() override { page->Wipe(); }
  void CloseClick() override { Login().SetLoginState(LoginState::LS_NEW_LOGIN_REGIST); }

 private:
  Field<AccountPage> page{"page"};
};

const PanelClass<UILoginAndRegistpanel> kAccountPanel(panels::LoginAndRegistpanel);
const PanelClass<UIBindAccountRegistpanel> kBindPanel(panels::BindAccountRegistpanel);
const PanelClass<UIFindPasswordpanel> kRecoveryPanel(panels::FindPasswordpanel);

const PanelSample kAccountSample(panels::LoginAndRegistpanel, {.before = [] {
                                   Login().everLoginAccountLst = {"lantern7", "wick@example.org"};
                                   OpenStage();
                                 }});
const PanelSample kRecoverySample(panels::FindPasswordpanel, {.before = OpenStage});

}  // namespace
}  // namespace game::login
