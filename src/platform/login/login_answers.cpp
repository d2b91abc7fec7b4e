#include <algorithm>

#include "core/kx_debug.h"
#include "core/split.h"
#include "data/role/broadcasts.h"
#include "engine/text.h"
#include "enums/game_flow.h"
#include "enums/login.h"
#include "net/net_service.h"
#include "panels/MaintenanceNotice.h"
#include "platform/analytics.h"
#include "platform/editions/sdk_events.h"
#include "platform/login/game_notice.h"
#include "platform/login/level_manager_login.h"
#include "platform/login/login_screens.h"
#include "platform/login/login_urls.h"
#include "platform/platform_manager.h"
#include "protocol/role.h"
#include "protocol/system.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/lost_server.h"
#include "shell/notices.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/server_errors.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

// What the login does with the answers of the login centre and of the login check.
namespace game {
namespace {

using enum EmErrorNotice;

constexpr int32_t kNotANumber = -1;
constexpr float kLongestEntry = 10;  // seconds until the title can be used again
// The game's own login, and the SDK logins of all editions.
constexpr int32_t kLoginSuccesses[] = {0,     5000,  5100,  5200,  5300,  5400,  5500, 5600, 5700,
                                       5800,  5810,  5910,  9100,  9500,  9600,  9700, 9800, 9900,
                                       20000, 21000, 21006, 21800, 29001, 30000, 35000};

// "code&field&field..."
struct CentreAnswer {
  explicit CentreAnswer(std::string_view reply) : fields(Split(TrimBlanks(reply), '&', EmptyPieces::Kept)) {}

  int32_t Number(size_t index) const {
    return index < fields.size() ? ParseNumber<int32_t>(fields[index]).value_or(kNotANumber) : kNotANumber;
  }
  bool Is(EmErrorNotice code) const { return Within(code, code); }
  bool Within(EmErrorNotice first, EmErrorNotice last) const {
    return code >= static_cast<int32_t>(first) && code <= static_cast<int32_t>(last);
  }

  std::vector<std::string_view> fields;
  int32_t code = Number(0);
};

// Codes that only a broken client can get have no text of their own.
std::string TextOfCode(int32_t code) {
  const std::string_view name = NameOf(static_cast<EmErrorNotice>(code));
  return HasText(name) ? TextOf(name) : TextOf("Login_Refused", code);
}

// The answer to a login: code & id & login code & what has been played.
bool NamesAccount(std::span<const std::string_view> fields) {
  return fields.size() > 2 && !fields[1].empty();
}

// It has played on no server.
bool IsNewAccount(std::span<const std::string_view> fields) { return fields.size() > 3 && fields[3] == "0"; }

// False if that form is not shown.
template <class Form>
bool ShowErrorIn(std::string_view text) {
  const Ptr<Form> form = ScreenSlot<Form>::Get();
  if (form) form->ShowError(text);
  return static_cast<bool>(form);
}

// False for an empty page, or for one that a portal shows in place of the answer.
bool IsAnswer(std::string_view reply) { return CentreAnswer(reply).code != kNotANumber; }

bool IsFormShown() {
  return ScreenSlot<SignInForm>::Get() || ScreenSlot<RegistrationForm>::Get() ||
         ScreenSlot<CodeRegistrationForm>::Get() || ScreenSlot<RecoveryForm>::Get();
}

}  // namespace

void LevelManagerLogin::ReceiveLoginResult(std::string_view reply) {
  if (!IsAnswer(reply)) return NoAnswer();
  const CentreAnswer answer(reply);
  KXDebug::LogLoad(Join("ReceiveLoginResult resultStr = ", answer.code));
  if (std::ranges::count(kLoginSuccesses, answer.code)) {
    if (!binds_ && WasBound(answer.fields)) return SetLoginState(LoginState::LS_NEW_LOGIN_REGIST);
    if (LoginLoginServerOK(answer.fields)) {
      Analytics::Get().SendGameLog(PublisherLog::EndLogin, "完成登录");
      SavePlayerPrefs();
    }
    PlatformManager::OnLoginAccepted();
  } else if (answer.Is(LOGIN_PASSWORD_ERROR) ||
             answer.Within(LOGIN_USERNAME_CANNOT_NULL, LOGIN_SAFEMD5_ERROE)) {
    SetLoginInfo(false, loginAccount, "");
    if (ShowErrorIn<SignInForm>(TextOfCode(answer.code))) return;
    SetLoginState(LoginState::LS_NEW_LOGIN_REGIST);
    UIPopTipsManager::PopText(TextOfCode(answer.code));
  } else if (answer.Is(FINDPASSWORD_SUCC)) {
    SetLoginState(LoginState::LS_NEW_LOGIN_REGIST);
  } else {
    Refused(answer.code);
  }
}

// The game may have ended before it heard that the guest's role belongs to an account now.
bool LevelManagerLogin::WasBound(std::span<const std::string_view> fields) {
  const std::string account = BindingAccount();
  if (account.empty()) return false;
  SetBindingAccount("");
  if (!isGuest || !IsNewAccount(fields)) return false;
  SetLoginInfo(false, account, "");
  SavePlayerPrefs();
  UIPopTipsManager::PopText(Localization::GetStartupText("Login_bindAccountSuccess"));
  return true;
}

// A form stays as the player has filled it. A guest who is binding an account is in the city, where no login
// screen belongs. Where the choice signs in by itself, it would do so again and again.
void LevelManagerLogin::NoAnswer(std::string_view why) {
  const bool stays = binds_ || IsFormShown();
  // This brings a notice of its own.
  if (!stays && PlatformManager::Binding().HasOwnLogin()) return sdk::LoginFailed(SdkReport::kUnreadable);
  MUtils::ShowNoticeWithoutCancel(LostServerText(why));
  if (!stays) SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE);
}

void LevelManagerLogin::Refused(int32_t code) {
  if (binds_) return MUtils::ShowNoticeWithoutCancel(TextOfCode(code));
  SetLoginInfo(false, isGuest ? "" : loginAccount, "");
  // Entering the state again may log in again by itself, so a second refusal waits for the player.
  const Callback<> again(this, [this] { SetLoginState(state_); });
  const bool waits = ++refusals_ > 1;
  if (!waits) again();
  MUtils::ShowNoticeWithoutCancel(TextOfCode(code), waits ? again : Callback<>());
}

bool LevelManagerLogin::TakeSignIn(std::span<const std::string_view> fields) {
  if (!NamesAccount(fields)) return false;
  userID = fields[1];
  userCode = fields[2];
  refusals_ = 0;
  if (isGuest) GuestLoginSuccess();
  SetEverLogined(fields.subspan(3));
  if (const auto chosen = std::exchange(chosen_before_login_, nullptr)) {
    if (auto listed = GetGameServers(chosen->serverID)) SetSelectedServer(std::move(listed));
  }
  return true;
}

bool LevelManagerLogin::LoginLoginServerOK(std::span<const std::string_view> fields) {
  if (binds_ ? !NamesAccount(fields) : !TakeSignIn(fields)) {
    LogError("未收到登录成功的用户码：", fields[0]);
    NoAnswer("Login_LoginserverFeedBack_null");
    return false;
  }
  if (IsNewAccount(fields)) {
    Analytics::Get().Track("ThinkingRegisterAccount", {{"Key_RegisterAccount", "注册账号"}});
  }
  if (binds_) {
    SetBindingAccount(registering_);
    RoleCGMessage::CG_Role_Bind(ParseNumber<int64_t>(fields[1]).value_or(0), std::string(fields[2]));
    return true;
  }
  SetLoginState(LoginState::LS_LOGIN_SUCCESS);
  if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) {
    const auto id = ParseNumber<int32_t>(userID);
    constexpr int32_t kMostServers = 10000;  // the analytics know an account on each server by a number
    if (id && curSlectedGameServer)
      Analytics::Get().Login(Join(*id * kMostServers + curSlectedGameServer->serverID));
    GameNoticeRequest::OpenGameNotice(true);
  }
  return true;
}

void LevelManagerLogin::GuestLoginSuccess() {
  const std::string id = LengthOf(userID) < 7 ? userID : Join(CutText(userID, 0, 4), "..");
  SetLoginInfo(true, Localization::GetStartupText("Login_YouKe") + id, "");
}

void LevelManagerLogin::ReceiveNormalRegistResult(std::string_view reply) {
  if (!IsAnswer(reply)) return NoAnswer();
  const CentreAnswer answer(reply);
  KXDebug::LogLoad(Join("ReceiveNormalRegistResult resultStr = ", answer.code));
  const std::string text = TextOfCode(answer.code);
  if (answer.Is(LOGIN_SUCC) || answer.Is(PHONEREGISTERED_SUCC) || answer.Is(NEWPHONEREGISTERED_SUCC)) {
    // A guest stays one until the game server has moved the role, or the next start would not find it.
    if (!binds_) {
      SetLoginInfo(false, registering_, "");
      SavePlayerPrefs();
    }
    // A toast, since touches are blocked until the game notice has come.
    if (LoginLoginServerOK(answer.fields) && !binds_) UIPopTipsManager::PopText(text);
    registering_password_.clear();
  } else if (binds_ && !registering_password_.empty() &&
             (answer.Is(REGISTER_USENAME_USED) || answer.Is(NEWPHONEREGISTERED_BINDPHONE_USE) ||
              answer.Is(NEWPHONEREGISTERED_IDENTIFYCODE_ERROR))) {
    // Perhaps the guest has made this account before, and the game server has not moved the role to it.
    why_not_registered_ = text;
    AskCentre(EURLTYPE::E_URL_NORMALLOGINCENTER, {registering_, std::exchange(registering_password_, {})},
              &LevelManagerLogin::ReceiveTakenAccount);
  } else if (answer.Is(REGISTER_USENAME_USED) ||
             answer.Within(REGISTER_FAILED, REGISTER_BINDPHONE_NONUMBER)) {
    ShowErrorIn<RegistrationForm>(text);
  } else if (answer.Within(PHONEREGISTERED_BINDPHONE_CANNOT_NULL, PHONEREGISTERED_FAILED) ||
             answer.Within(NEWPHONEREGISTERED_BINDPHONE_CANNOT_NULL, NEWPHONEREGISTERED_FAILED)) {
    ShowErrorIn<CodeRegistrationForm>(text);
  } else {
    Refused(answer.code);
  }
}

void LevelManagerLogin::ReceiveTakenAccount(std::string_view reply) {
  binds_ = true;  // also once the form is closed
  if (!IsAnswer(reply)) return NoAnswer();
  const CentreAnswer answer(reply);
  if (answer.Is(LOGIN_SUCC) && IsNewAccount(answer.fields)) {
    LoginLoginServerOK(answer.fields);
  } else if (!ShowErrorIn<RegistrationForm>(why_not_registered_)) {
    ShowErrorIn<CodeRegistrationForm>(why_not_registered_);
  }
}

// The game server has given the guest's id to the account, so the login goes on as it is.
void LevelManagerLogin::AccountBound() {
  isBindAccountIng = false;
  const std::string account = BindingAccount();
  if (account.empty()) return;
  if (isGuest) SetLoginInfo(false, account, "");
  SavePlayerPrefs();
  SetBindingAccount("");
}

void LevelManagerLogin::ReceivePhoneVarifyCode(std::string_view reply) {
  if (!IsAnswer(reply)) return NoAnswer();
  const CentreAnswer answer(reply);
  const auto form = ScreenSlot<CodeRegistrationForm>::Get();
  if (!form) return;
  const bool sent = answer.Is(REGISTERFETCHIDENTIFYCODE_SUCC);
  sent ? form->PhonAuthen_Succ() : form->ResetSendVarifyCodeButton();
  form->ShowError(sent ? TextOf("Send_VarifyCode_OK") : TextOfCode(answer.code));
}

void LevelManagerLogin::ReceiveFindPasswordResult(std::string_view reply) {
  if (!IsAnswer(reply)) return NoAnswer();
  const CentreAnswer answer(reply);
  if (!answer.Is(FINDPASSWORD_SUCC)) {
    ShowErrorIn<RecoveryForm>(TextOfCode(answer.code));
    return;
  }
  MUtils::ShowNoticeWithoutCancel(TextOf("Password_FindBack_OK"));
  SavePlayerPrefs();
  SetLoginState(LoginState::LS_NEW_LOGIN_REGIST);
}

void LevelManagerLogin::ReceiveFindVarifyCode(std::string_view reply) {
  if (!IsAnswer(reply)) return NoAnswer();
  const CentreAnswer answer(reply);
  if (answer.Is(FINDPASSWORDFETCHIDENTIFYCODE_SUCC)) {
    MUtils::ShowNoticeWithoutCancel(TextOf("Send_VarifyCode_OK"));
  } else {
    ShowErrorIn<RecoveryForm>(TextOfCode(answer.code));
  }
}

// code & & & guest & login id [& compress & scramble]
void LevelManagerLogin::ReceiveLoginGameResult(std::string_view reply) {
  ForceInputCtrl::HideForceInputPanel();
  const CentreAnswer answer(reply);
  const auto login_id = answer.fields.size() > 4 ? ParseNumber<int32_t>(answer.fields[4]) : std::nullopt;
  const bool unreadable = answer.code == kNotANumber || (answer.Is(LOGIN_SUCC) && !login_id);
  // Somebody else has answered, so nothing is known of the server.
  if (unreadable && !reply.empty()) return MUtils::ShowNoticeWithoutCancel(TextOf("Connect_server_Fail"));
  if (unreadable || answer.Is(PLATFORM_WHITE)) return RequestServerMaintenance();
  if (answer.Is(PLATFORM_FAIL)) {
    // The login code is of no use any more, so the login begins again.
    const auto again = [this] {
      GameStateManager& states = GameStateManager::Instance();
      states.IsIn(GameState::GS_LOGIN) ? SetLoginState(LoginState::LS_LOGIN_START)
                                       : states.ReturnTOLogin(Leaving::CutOff);
    };
    return MUtils::ShowNoticeWithoutCancel(TextOfCode(answer.code), Callback<>(this, again));
  }
  if (!answer.Is(LOGIN_SUCC)) {
    KXDebug::LogLoad(Join("AUTHEN_FAIL ", answer.code));
    return MUtils::ShowNoticeWithoutCancel(TextOfCode(answer.code));
  }
  NetService& net = NetService::Current();
  isGuest = answer.Number(3) == 1;
  net.uniqueId = *login_id;
  if (answer.fields.size() > 6) {
    net.NET_MESSAGE_COMPRESS = answer.Number(5) == 1;
    net.NET_MESSAGE_ENCODE = answer.Number(6) == 1;
  }
  Analytics::Get().SendAnalyticsEvt(PublisherEvent::LoginChecked);
  SetGameServerUrl();
  everOpendBindAccountPanel = false;
  // The title would look idle until the player's data has come.
  if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN))
    ForceInputCtrl::ShowForceInputPanel(TextOf("Call_Platform_login"), kLongestEntry);
  SystemCGMessage::CG_Key(true);
  RequestLouder(StaticDataCenter::GetConstVO()->hornloginrequesttime);
}

void LevelManagerLogin::RequestServerMaintenance(Callback<const std::string&> show) {
  if (!show) show = [](const std::string& text) { Open(panels::MaintenanceNotice, text); };
  const auto answered = [show](const std::string* reply) {
    const int32_t code = reply ? CentreAnswer(*reply).code : kNotANumber;
    if (code == kNotANumber) return Toast("severTips1");
    if (!MUtils::ShowLoginCentreError(code)) show(*reply);
  };
  NetService::Current().PostWebForm(login_urls::MaintenanceNotice(), {this, answered});
}

}  // namespace game
