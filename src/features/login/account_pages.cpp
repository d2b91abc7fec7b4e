/*
 * Runs the pages for signing in, registering by name or by e-mailed code, and recovering a
 * password. Each page gathers its inputs, has them checked, and passes the resulting text key to
 * `Submit`, which either shows the fault or moves the shared login state on with the operation and
 * its arguments. Replies come back through the form interface that a page fills while enabled. The
 * sign-in page also draws on the accounts remembered by `Login()`, which its drop-down lists and
 * edits.
 */
#include "features/login/account_pages.h"

#include "core/text_checks.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "enums/login.h"
#include "features/login/account_checks.h"
#include "features/login/title.h"
#include "framework/anim/arrival.h"
#include "platform/login/login_screens.h"
#include "shell/input_blocker.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/texts/written_text.h"

namespace game::login {

// Overrides call this first, so that the page is active and an old error gone before they fill in
// their inputs.
void AccountPage::OnOpenPanel() {
  node().SetActive(true);
  SetError("");
}

void AccountPage::OnInputChange() { SetError(""); }
void AccountPage::SetError(std::string_view text) { lblErrorNotice->SetText(text); }

// Covers inactive inputs too, so no text stays behind in a hidden part of the page.
void AccountPage::Wipe() {
  for (UIInput* input : node().GetComponentsInChildren<UIInput>(Inactive::Include)) input->SetValue("");
}

// `fault` is a text key, and empty means that the form may go. `state` and `args` are ignored when
// there is a fault.
void AccountPage::Submit(std::string_view fault, LoginState state, const Args& args) {
  fault.empty() ? Login().SetLoginState(state, args) : SetError(TextOf(fault));
}

namespace {

using enum LoginCenterOpType;

constexpr size_t kShownNameLength = 12;
constexpr double kResendSeconds = 60;

// Without the blank that keyboards and copies add to an e-mail address. Names may have blanks.
std::string AddressIn(const UIInput& input) {
  const std::string_view trimmed = TrimBlanks(input.Value());
  return MUtils::IsEmailAddress(trimmed) ? std::string(trimmed) : input.Value();
}

// A page that the login reaches as `Form` while it is shown.
template <class Form>
class FormPage : public AccountPage, public Form {
 public:
  // A page with its own `OnEnable` must call this one, or the login cannot reach it as `Form`.
  void OnEnable() override { slot_ = ScreenSlot<Form>::Fill(*this); }
  void OnDisable() override { slot_ = nullptr; }
  void ShowError(std::string_view text) override {
    SetError(text);
    ForceInputCtrl::Hide();  // the player can mend it at once
  }

 private:
  // What `Fill` returned, held for as long as the page is enabled.
  Shared<Record> slot_;
};

// An input with its caption and the button that empties it.
class FormLine : public Component {
 public:
  void OnEnable() override {
    // Without a key, the input keeps the default text it already has.
    if (const std::string& key = hint; !key.empty()) input->Set("defaultText", TextOf(key));
  }
  void OnClearClicked() { input->SetValue(""); }

 private:
  Field<UIInput> input{"input"};
  Field<std::string> hint{"hint"};  // a text key, seen while it is empty
};

// An account in the list of those that were used.
class UIItemChooseAccount : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const std::string& name = *Data<std::string>();
    // A name of 12 characters is shown whole; one of 13 becomes its first 12 and "...". Only the
    // label is cut: choosing and deleting use the full name in the data.
    const bool cut = LengthOf(name) > kShownNameLength;
    lblAccountName->SetText(cut ? Join(CutText(name, 0, kShownNameLength), "...") : name);
  }
  // Sent by name to the object that `SetCallBackFunction` was given, which is the drop-down's
  // node.
  void OnBtnDeleteClick() { handlers.handleObject->Send("OnDeleteOneItem", {*Data<std::string>()}); }

 private:
  Field<UILabel> lblAccountName{"lblAccountName"};
};

// The account's input, with the list of the accounts that were used on this device.
class UIDropDownChooseList : public Component {
 public:
  // A request to open is refused when there are no accounts, and the arrow is then hidden too. The
  // grid is filled only on opening, so calling this again with `true` also refreshes an open list.
  void Show(bool open) {
    const auto& accounts = Login().everLoginAccountLst;
    open &= !accounts.empty();
    arrow->SetActive(!accounts.empty());
    spriteArrow->SetSprite(open ? "marks/glyph_up" : "marks/glyph_down");
    downList->Show(open);
    if (!open) return;
    gridDownList->SetInfoList(accounts, prefabDownItem);
    gridDownList->SetCallBackFunction(&node(), "SelectedOneItem");
  }

  void OnArrowClicked() { Show(!downList->IsShown()); }
  void SelectedOneItem(Ref<UISuperGridItemCtrl> cell) {
    inputAccount->SetValue(*cell->Data<std::string>());
    Show(false);
  }
  // Takes its own copy of the name, which stays valid after the account has been removed from the
  // list.
  void OnDeleteOneItem(std::string account) {
    Login().RemoveAccount(account);
    // Only an input that shows the deleted account is changed; anything else the player typed is
    // left alone.
    if (inputAccount->Value() == account) inputAccount->SetValue(Login().GetLastAccount());
    // Rebuilds the list without the account. If that was the last one, `Show` closes the list
    // instead.
    Show(true);
  }

  Field<UIInput> inputAccount{"inputAccount"};

 private:
  Field<Node> arrow{"arrow"};
  Field<UISprite> spriteArrow{"spriteArrow"};
  Field<UIArrival> downList{"downList"};
  Field<UISuperGrid> gridDownList{"gridDownList"};
  Field<UIItemChooseAccount> prefabDownItem{"prefabDownItem"};
};

// Signs in with an account and its password.
class UINormalLoginpanel : public FormPage<SignInForm> {
 public:
  void OnOpenPanel() override {
    AccountPage::OnOpenPanel();
    const LoginAccount& login = Login();
    // The stored password is filled in only beside the account it belongs to. After a guest
    // session, the last used account is offered with an empty password.
    const bool remembered = !login.isGuest && !login.loginAccount.empty();
    popupListAccount->Show(false);
    popupListAccount->inputAccount->SetValue(remembered ? login.loginAccount : login.GetLastAccount());
    inputPassword->SetValue(remembered ? login.loginPassword : "");
  }

  void OnLoginClicked() {
    // Blanks around an address are dropped, but the password is taken exactly as typed.
    const std::string account = AddressIn(*popupListAccount->inputAccount),
                      &password = inputPassword->Value();
    Submit(SignInFault(account, password), LoginState::LS_NEW_LOGIN_REGIST,
           {LOGIN_OP_NORMALOGIN, account, password});
  }
  void OnForgetPasswordClicked() { Login().SetLoginState(LoginState::LS_FIND_PASSWORD); }

 private:
  Field<UIDropDownChooseList> popupListAccount{"popupListAccount"};
  Field<UIInput> inputPassword{"inputPassword"};
};

// Makes an account with a name of the player's choice.
class UINormalRegistpanel : public FormPage<RegistrationForm> {
 public:
  void OnRegistClicked() {
    // The chosen name is not trimmed; only the address goes through `AddressIn`.
    const std::string &account = inputAccount->Value(), &password = inputPassword->Value();
    const std::string email = AddressIn(*inputPhoneNumber);
    Submit(RegistrationFault(account, password, email, toggleAgreenment->Value()),
           LoginState::LS_NEW_LOGIN_REGIST, {LOGIN_OP_USERREGISTER, account, password, email});
  }

 private:
  Field<UIInput> inputAccount{"inputAccount"};
  Field<UIInput> inputPassword{"inputPassword"};
  Field<UIInput> inputPhoneNumber{"inputPhoneNumber"};  // an e-mail address, here and on the wire
  Field<UIToggle> toggleAgreenment{"toggleAgreenment"};
};

// Makes an account that is named by an e-mail address, with the code that is sent there. Where names speak of
// a phone, it is this address.
class UIPhoneRegistpanel : public FormPage<CodeRegistrationForm> {
 public:
  void OnEnable() override {
    FormPage::OnEnable();
    // An empty value differs from any count, so the next `OnUpdate` writes the button and its
    // label again.
    shown_seconds_ = {};  // in the language of now
  }
  // The wait starts here and not in `OnSendVarifyCodeClicked`, so a click alone does not block the
  // button.
  void PhonAuthen_Succ() override { resend_at_ = world().Clock().real_time + kResendSeconds; }
  // Time 0 has already passed, so the next update enables the button.
  void ResetSendVarifyCodeButton() override { resend_at_ = 0; }
  void OnUpdate() override {
    const double left = resend_at_ - world().Clock().real_time;
    // Cut to whole seconds: 59.9 left shows 59, and 0.4 shows 0 with the button still disabled.
    // Once the time is up the value is -1, which stands for ready.
    const int seconds = left > 0 ? static_cast<int>(left) : -1;
    // Stops here while the second is the same, so the button and label are not set on every frame.
    if (std::exchange(shown_seconds_, seconds) == seconds) return;
    btnSendMsg->SetIsEnabled(seconds < 0);
    lblSendMsg->SetText(seconds < 0 ? TextOf("Login_Regist_SendMsg")
                                    : TextOf("Login_Regist_SendMsgAgain", seconds));
  }

  void OnSendVarifyCodeClicked() {
    const std::string email = AddressIn(*inputPhoneNumber);
    // Only the address is checked, as the code is requested before the rest of the form need be
    // filled.
    Submit(CodeRequestFault(email), LoginState::LS_NEW_REGIST, {LOING_OP_GETPHONECODE, email});
  }
  void OnRegistClicked() {
    const std::string email = AddressIn(*inputPhoneNumber), &password = inputPassword->Value();
    const std::string code = CodeIn(*inputVarifyCode);
    // The check takes the code before the password, but the arguments of the operation have the
    // password first.
    Submit(CodeRegistrationFault(email, code, password, toggleAgreenment->Value()),
           LoginState::LS_NEW_LOGIN_REGIST, {LOGIN_OP_PHONEREGISTER, email, password, code});
  }

 private:
  Field<UIInput> inputPhoneNumber{"inputPhoneNumber"};
  Field<UIInput> inputPassword{"inputPassword"};
  Field<UIInput> inputVarifyCode{"inputVarifyCode"};
  Field<UIToggle> toggleAgreenment{"toggleAgreenment"};
  Field<UIButton3> btnSendMsg{"btnSendMsg"};
  Field<UILabel> lblSendMsg{"lblSendMsg"};
  double resend_at_ = 0;  // real time, so the wait goes on while the page is hidden
  // Empty until something has been written since the page was enabled; -1 when a code can be
  // requested.
  std::optional<int> shown_seconds_;
};

// Has a forgotten password sent to the account's e-mail address.
class RecoveryPage : public FormPage<RecoveryForm> {
 public:
  void OnOpenPanel() override {
    AccountPage::OnOpenPanel();
    // A guest's account is not offered, and the input keeps what it had.
    if (!Login().isGuest) inputAccount->SetValue(Login().loginAccount);
  }
  void OnFindPasswordClicked() {
    const std::string account = AddressIn(*inputAccount), email = AddressIn(*inputPhoneNumber);
    // The same state that the sign-in page sets to come here; with the operation and its arguments
    // it carries the request itself.
    Submit(RecoveryFault(account, email), LoginState::LS_FIND_PASSWORD,
           {LOGIN_OP_FINDPWD, account, email, ""});
  }

 private:
  Field<UIInput> inputAccount{"inputAccount"};
  Field<UIInput> inputPhoneNumber{"inputPhoneNumber"};
};

const ComponentClass<FormLine, &FormLine::OnClearClicked> kFormLine;
const ComponentClass<UIItemChooseAccount, &UIItemChooseAccount::OnBtnDeleteClick> kAccountCell;
// The last two methods are called by name, from the grid and from a cell, so they are listed along
// with the click handler.
const ComponentClass<UIDropDownChooseList, &UIDropDownChooseList::OnArrowClicked,
                     &UIDropDownChooseList::SelectedOneItem, &UIDropDownChooseList::OnDeleteOneItem>
    kDropDown;
// Each page lists the inherited `OnInputChange` as well, which lets an edit clear the error.
const ComponentClass<UINormalLoginpanel, &UINormalLoginpanel::OnLoginClicked,
                     &UINormalLoginpanel::OnForgetPasswordClicked, &AccountPage::OnInputChange>
    kSignInPage;
const ComponentClass<UINormalRegistpanel, &UINormalRegistpanel::OnRegistClicked, &AccountPage::OnInputChange>
    kRegistrationPage;
const ComponentClass<UIPhoneRegistpanel, &UIPhoneRegistpanel::OnRegistClicked,
                     &UIPhoneRegistpanel::OnSendVarifyCodeClicked, &AccountPage::OnInputChange>
    kCodePage;
const ComponentClass<RecoveryPage, &RecoveryPage::OnFindPasswordClicked, &AccountPage::OnInputChange>
    kRecoveryPage;

}  // namespace
}  // namespace game::login
