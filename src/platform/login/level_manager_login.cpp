/*
 * Drives the login as a state machine: SetLoginState enters a state, which opens a panel or sends
 * a request, records it, and then runs the operation that came with it. Questions to the login
 * centre pass through AskCentre and AskCentreAt, which encrypt the query and block input; the
 * check for the game server goes straight to Post. Post hands the reply to a Receive method, which
 * usually leads to the next state. The sign-in data, the request counter and the binding flag are
 * shared by these steps, so a new login has to clear them through ForgetSignIn first.
 */
#include "platform/login/level_manager_login.h"

#include "core/kx_debug.h"
#include "enums/game_flow.h"
#include "enums/login.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "panels/ChooseLoginTypePanel.h"
#include "panels/ChooseServerPanel.h"
#include "panels/FindPasswordpanel.h"
#include "panels/LoginAndRegistpanel.h"
#include "panels/ProtectNoticePanel.h"
#include "panels/UILoginBgPanel.h"
#include "panels/UILoginServerPanel.h"
#include "panels/UserAgreenmentPanel.h"
#include "platform/analytics.h"
#include "platform/login/login_urls.h"
#include "platform/login/start_up_port.h"
#include "platform/platform_manager.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr int32_t kRegistrationTab = 1;

// The steps of the login; each takes the place of the others.
constexpr std::string_view kLoginSteps[] = {panels::ChooseLoginTypePanel, panels::LoginAndRegistpanel,
                                            panels::FindPasswordpanel, panels::ProtectNoticePanel,
                                            panels::UILoginServerPanel};

// Panels outside kLoginSteps, such as the background, the server list and the user agreement, stay
// open. The wanted step is left out of the closing, so one that is already open is not closed
// first.
void ShowStep(std::string_view id, Args args = {}) {
  UIPanelManager& panels = UIPanelManagerLocal::Instance();
  for (const std::string_view other : kLoginSteps) {
    if (other != id && panels.IsPanelOpen(other)) panels.ClosePanel(other);
  }
  panels.OpenPanel(id, std::move(args));
}

}  // namespace

void LevelManagerLogin::StartLevel() {
  ForgetSignIn();
  Analytics::Get().SendAnalyticsEvt(PublisherEvent::LoginScreen);
  Open(panels::UILoginBgPanel);
  if (GameStateManager::Instance().GetPrevState() == GameState::GS_SPLASH) {
    Analytics::Get().SendAnalyticsEvt(PublisherEvent::FirstLoginScreen);
  }
  SetLoginState(LoginState::LS_LOGIN_START);
}

// Leaves isSwitchUser alone, because StartLevel calls this just before LoginStart reads that flag.
void LevelManagerLogin::ForgetSignIn() {
  userID.clear();
  userCode.clear();
  SetEverLogined({});
  chosen_before_login_ = nullptr;
  isBindAccountIng = false;
  refusals_ = 0;
  // Voids a request still under way. If number 5 is waiting, the counter moves to 6 and Post drops
  // the answer to 5.
  ++newest_request_;
}

void LevelManagerLogin::SetLoginState(LoginState ls, const Args& args) {
  KXDebug::LogLoad(Join("LevelManagerLogin from ", NameOf(state_), " to ", NameOf(ls)));
  // Enter can itself change the state. The inner change then finishes first and the outer state is
  // the one that stays recorded: a start that ends at the choice of login leaves LS_LOGIN_START in
  // state_. Refused enters state_ again, so it then repeats the whole start.
  Enter(ls, args.empty());
  state_ = ls;
  // Must follow the assignment, since RunOperation accepts an operation only in the state that it
  // belongs to.
  if (!args.empty()) RunOperation(args);
}

void LevelManagerLogin::Enter(LoginState ls, bool plain) {
  switch (ls) {
    using enum LoginState;
    case LS_LOGIN_START: return LoginStart();
    case LS_CHOOSE_LOGIN_TYPE: return ShowStep(panels::ChooseLoginTypePanel);
    case LS_LOGIN_SUCCESS: return ShowStep(panels::UILoginServerPanel);
    case LS_CHOOSE_SERVER: return Open(panels::ChooseServerPanel);
    case LS_USER_AGREENMENT: return Open(panels::UserAgreenmentPanel);
    case LS_NEW_LOGIN_REGIST:
      // An operation comes from a form that is already filled in, so the form is not opened again.
      if (!plain) return;
      // With an account and a password at hand the login goes out without a form. The handler of a
      // wrong password therefore passes an empty one to SetLoginInfo before it enters this state,
      // or the same refused login would be sent again.
      if (isGuest || loginAccount.empty() || loginPassword.empty()) {
        return ShowStep(panels::LoginAndRegistpanel);
      }
      return AccountLoginCenterServer(loginAccount, loginPassword);
    case LS_NEW_REGIST:
      if (plain) ShowStep(panels::LoginAndRegistpanel, {kRegistrationTab});
      return;
    case LS_FIND_PASSWORD:
      if (plain) ShowStep(panels::FindPasswordpanel);
      return;
    case LS_LOGIN_GAMESERVER: return LoginGameServer();
    default: return;
  }
}

void LevelManagerLogin::RunOperation(const Args& args) {
  using enum LoginCenterOpType;
  // `values` counts what must follow the operation in args[0]. A registration needs 3, so args
  // must hold at least 4 entries; with fewer it is silently ignored. SetLoginState calls this only
  // with args that are not empty, which makes args[0] valid.
  const auto is = [&](LoginCenterOpType operation, size_t values) {
    return args[0] == Value(operation) && args.size() > values;
  };
  const auto text = [&](size_t index) { return args[index].Text(); };
  if (state_ == LoginState::LS_NEW_LOGIN_REGIST || state_ == LoginState::LS_NEW_REGIST) {
    if (is(LOGIN_OP_USERREGISTER, 3)) RegistAccountNormal(text(1), text(2), text(3));
    if (is(LOGIN_OP_PHONEREGISTER, 3)) RegistAccountPhoneNew(text(1), text(2), text(3));
    if (is(LOGIN_OP_NORMALOGIN, 2)) AccountLoginCenterServer(text(1), text(2));
    if (is(LOING_OP_GETPHONECODE, 1)) RequestPhoneVarifyCode(text(1));
  } else if (state_ == LoginState::LS_FIND_PASSWORD) {
    if (is(LOGIN_OP_FINDPWD, 3)) SendFindPassword(text(1), text(2), text(3));
  } else if (state_ == LoginState::LS_LOING_CENTERSERVER) {
    if (is(LOGIN_OP_GUESTLOGIN, 0)) GuestLogin();
    if (is(LOGIN_OP_ACCOUTLOGIN, 0)) AccountLogin();
  }
}

void LevelManagerLogin::LoginStart() {
  Analytics::Get().SendGameLog(PublisherLog::BeginLogin, "开始登陆");
  // The exchange clears the flag at once, so one report of another account changes one start only.
  if (std::exchange(isSwitchUser, false)) {
    if (PlatformManager::Binding().LogInSwitchedUser()) return;
    return SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE);
  }
  if (PlatformManager::PlatformLoginDirectly()) return AccountLogin();
  // The platform is asked only if one of the flags is set. Even when it begins a social login, the
  // choice of login is shown.
  const bool social = (isFacebookLogin || isGoogleLogin) && PlatformManager::Binding().BeginSocialLogin();
  if (social || loginAccount.empty()) return SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE);
  isGuest ? GuestLogin() : AccountLogin();
}

void LevelManagerLogin::AccountLogin() { PlatformManager::LoginIn(); }

void LevelManagerLogin::GuestLogin() {
  // While the notice is due, nothing is sent and the login info stays as it was.
  if (IsShowProtectNotice()) return ShowStep(panels::ProtectNoticePanel);
  // A provisional name; GuestLoginSuccess replaces it once the centre has given an id.
  SetLoginInfo(true, "Guest", "");
  AskCentre(EURLTYPE::E_URL_GUESTLOGINCENTER, {}, &LevelManagerLogin::ReceiveLoginResult);
}

void LevelManagerLogin::ChangeAccount() {
  ForgetLogin();
  ForgetSignIn();
  SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE);
  PlatformManager::SwitchUserOrLogOut();
}

void LevelManagerLogin::EnterUserCenter() {
  if (!PlatformManager::Binding().OpenUserCenter()) ChangeAccount();
}

std::string LevelManagerLogin::AccountID() const {
  return PlatformManager::Binding().AccountID().value_or(loginAccount);
}

void LevelManagerLogin::ChooseServer(Shared<GameServerVO> server) {
  // Without a userID nobody has signed in yet. TakeSignIn later looks the pick up by its serverID
  // in the list and selects it again if it is there. The copy has to be made before `server` is
  // moved away.
  if (userID.empty()) chosen_before_login_ = server;
  SetSelectedServer(std::move(server));
}

void LevelManagerLogin::AccountLoginCenterServer(std::string account, std::string password) {
  // Otherwise the next LoginStart would try the social login before this account.
  isFacebookLogin = isGoogleLogin = false;
  SetLoginInfo(false, account, password);
  AskCentre(EURLTYPE::E_URL_NORMALLOGINCENTER, {account, password}, &LevelManagerLogin::ReceiveLoginResult);
}

void LevelManagerLogin::SDKLoginLoginServer(std::string loginMethod, std::string uin,
                                            std::string sessionStr) {
  SetLoginInfo(false, "", "");
  AskCentre(EURLTYPE::E_URL_SDKLOGINCENTER, {loginMethod, uin, sessionStr},
            &LevelManagerLogin::ReceiveLoginResult, PlatformManager::Binding().RequestBlockSeconds());
}

void LevelManagerLogin::SDKLoginAt(std::string url) {
  SetLoginInfo(false, "", "");
  AskCentreAt(std::move(url), &LevelManagerLogin::ReceiveLoginResult,
              PlatformManager::Binding().RequestBlockSeconds());
}

void LevelManagerLogin::RegistAccountNormal(std::string account, std::string password, std::string email) {
  // Kept for ReceiveNormalRegistResult, which takes the account name from here. The password
  // serves a guest who is binding: if the name is taken, the handler tries to log in with both.
  registering_ = account;
  registering_password_ = password;
  AskCentre(EURLTYPE::E_URL_NORMALREGISTER, {account, password, email},
            &LevelManagerLogin::ReceiveNormalRegistResult);
}

void LevelManagerLogin::RegistAccountPhoneNew(std::string phone, std::string password, std::string code) {
  registering_ = phone;
  registering_password_ = password;
  AskCentre(EURLTYPE::E_URL_NEWPHONEREGISTER, {phone, password, code},
            &LevelManagerLogin::ReceiveNormalRegistResult);
}

void LevelManagerLogin::RegistAccountPhone(std::string phone, std::string code) {
  registering_ = phone;
  // An empty password keeps ReceiveNormalRegistResult from trying that login, and no password from
  // an earlier attempt can slip into it.
  registering_password_.clear();
  AskCentre(EURLTYPE::E_RUL_PHONEREGISTER, {phone, code}, &LevelManagerLogin::ReceiveNormalRegistResult);
}

void LevelManagerLogin::RequestPhoneVarifyCode(std::string phone) {
  AskCentre(EURLTYPE::E_URL_PHONEVARIFYCODE, {phone}, &LevelManagerLogin::ReceivePhoneVarifyCode);
}

void LevelManagerLogin::SendFindPassword(std::string account, std::string email, std::string code) {
  // Stores the account without a password, so that after a successful recovery LS_NEW_LOGIN_REGIST
  // opens the form instead of logging in with the old one.
  SetLoginInfo(false, account, "");
  AskCentre(EURLTYPE::E_URL_FINDPASSWARD, {account, email, code},
            &LevelManagerLogin::ReceiveFindPasswordResult);
}

void LevelManagerLogin::RequestFindPasswordVarifyCode(std::string account, std::string email) {
  AskCentre(EURLTYPE::E_URL_FINDPWDVARIFYCODE, {account, email}, &LevelManagerLogin::ReceiveFindVarifyCode);
}

std::string LevelManagerLogin::GetUrl(EURLTYPE type, std::initializer_list<std::string> args) {
  return login_urls::Of(type, args);
}

void LevelManagerLogin::AskCentre(EURLTYPE type, std::initializer_list<std::string> args, Handler handler,
                                  float closeAuto) {
  AskCentreAt(GetUrl(type, args), handler, closeAuto);
}

void LevelManagerLogin::AskCentreAt(std::string url, Handler handler, float closeAuto) {
  const HttpFields form = StartUpPort::Get().EncryptQuery(url);
  ForceInputCtrl::ShowForceInputPanel(TextOf("Call_Platform_login"), closeAuto);
  Post(url, form, handler);
}

void LevelManagerLogin::LoginGameServer() {
  // A second press while input is blocked sends nothing.
  if (ForceInputCtrl::IsActive()) return;
  const std::string url = GetUrl(EURLTYPE::E_URL_GAMESERVER);
  // Without an address this counts as a lost answer, and the handler turns an empty reply into a
  // request for the maintenance notice.
  if (url.empty()) return ReceiveLoginGameResult("");
  ForceInputCtrl::ShowForceInputPanel(TextOf("Call_Platform_login"),
                                      PlatformManager::Binding().RequestBlockSeconds());
  Post(url, {}, &LevelManagerLogin::ReceiveLoginGameResult);
}

// Only the newest request counts, so a late answer never logs in whom the player has left.
void LevelManagerLogin::Post(const std::string& url, const HttpFields& form, Handler handler) {
  // The counter is shared by all requests sent here, so asking for a phone code also voids a login
  // still under way. RequestServerMaintenance does not pass through here and voids nothing. The
  // binding flag is taken at sending, because it may have changed by the time the answer comes;
  // the handlers read it from binds_. A null reply reaches them as an empty one.
  const auto answered = [this, handler, binds = isBindAccountIng,
                         request = ++newest_request_](const std::string* reply) {
    if (request != newest_request_) return;
    binds_ = binds;
    (this->*handler)(reply ? std::string_view(*reply) : "");
  };
  NetService::Current().PostWebForm(url, {this, answered}, true, form);
}

// Needs the userID that TakeSignIn has stored. Server "h1" with port 9000 and user 42 give
// "h1:9000/hr?uid=42"; the encoding keeps signs such as & in the id from splitting the query.
// Without a server the former address stays in use.
void LevelManagerLogin::SetGameServerUrl() {
  const auto server = GetEffectServerInfo();
  if (!server) return LogInfo("SetGameServerUrl is null");
  NetService::Current().SetUrl(Join(server->url, ":", server->port, "/hr?uid=", UrlEncode(userID)));
}

}  // namespace game
