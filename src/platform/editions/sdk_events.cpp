/*
 * Turns the texts that SDKs send back into reports and reacts to them. Receive reads a text by the
 * receiver's form, looks up the event, compares the code with that event's success code and runs
 * the reaction. The login reactions fill the one SdkAccount of PlatformManager and let it log in;
 * the others return to the title, confirm a purchase or show a notice.
 */
#include "platform/editions/sdk_events.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "core/kx_debug.h"
#include "core/split.h"
#include "engine/text.h"
#include "enums/game_flow.h"
#include "platform/login/level_manager_login.h"
#include "platform/payment/purchases.h"
#include "platform/platform_manager.h"
#include "protocol/verify_phone.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/notices.h"
#include "shell/texts.h"

namespace game {
namespace {

using nlohmann::json;

// A number and a text of the same digits read alike: 0 and "0" both give "0". An object comes back
// as JSON text, a missing or null member as an empty one. Broken UTF-8 is replaced, because dump
// would throw on it.
std::string TextIn(const json& message, std::string_view key) {
  const auto found = message.find(key);
  if (found == message.end() || found->is_null()) return {};
  return found->is_string() ? found->get<std::string>()
                            : found->dump(-1, ' ', false, json::error_handler_t::replace);
}

// Never through an exception, whose text would quote the message.
bool ReadJson(const std::string& text, std::string_view outcome, SdkReport& report) {
  // Broken text yields a discarded value, which isn't an object either, so one check covers both
  // cases.
  const json message = json::parse(text, nullptr, false);
  if (!message.is_object()) return false;
  report.event = TextIn(message, "callbackType");
  // A missing code must not turn into 0, which is the usual code of a success.
  report.code = ParseNumber<int32_t>(TextIn(message, outcome)).value_or(SdkReport::kUnreadable);
  report.data = TextIn(message, "data");
  return !report.event.empty();
}

// "0#abc" gives code 0 and data "abc". Without exactly one '#' the report keeps its unreadable
// code and still reaches the reaction, as a failure.
void ReadCoded(std::string_view text, SdkReport& report) {
  const auto parts = Split(text, '#', EmptyPieces::Kept);
  if (parts.size() != 2) return;
  report.code = ParseNumber<int32_t>(parts[0]).value_or(SdkReport::kUnreadable);
  report.data = parts[1];
}

bool AtTitle() {
  const GameState state = GameStateManager::Instance().GetCurState();
  return state == GameState::GS_LOGIN || state == GameState::GS_NONE;
}

void ReturnForNewAccount() {
  LevelManagerLogin::GetInstance().isSwitchUser = true;  // the login may begin within the return
  GameStateManager::Instance().ReturnTOLogin(Leaving::ForAnotherAccount);
}

}  // namespace

bool SdkReceiver::Receive(const std::string& text) const {
  SdkReport report;
  switch (form) {
    case Form::Json:
    case Form::Status:
      if (!ReadJson(text, form == Form::Json ? "code" : "status", report)) return false;
      break;
    case Form::Coded: ReadCoded(text, report); break;
    // This form has no code of its own; 0 matches the default success, so the report counts as
    // good.
    case Form::Plain: report.code = 0, report.data = text; break;
  }
  // Relies on Coded and Plain standing last in Form. They carry no event name, so their first
  // event is taken.
  const auto event =
      form >= Form::Coded ? events.begin() : std::ranges::find(events, report.event, &SdkEvent::type);
  KXDebug::LogT(Join(method, " ", report.event, " code=", report.code));
  // An event nobody listens to isn't an error: the text itself was readable.
  if (event == events.end()) return true;
  report.good = report.code == event->success;
  event->react(report);
  return true;
}

namespace sdk {

void Ready(const SdkReport& report) {
  if (report.good) PlatformManager::Binding().isInit = true;
}

// The reaction keeps a reference to the login, which therefore has to outlive it.
SdkReaction Login(const SdkLogin& login, void (*asked)()) {
  return [&login, asked](const SdkReport& report) {
    if (!report.good) return LoginFailed(report.code);
    SdkAccount& account = PlatformManager::Account();
    // Even a report of success fails here if it brings fewer values than the login names.
    if (!account.Take(login, report.data, login.values)) return LoginFailed(SdkReport::kUnreadable);
    account.LogIn();
    if (asked) asked();
  };
}

SdkReaction Switch(const SdkLogin& login, std::string_view names) {
  return [&login, names](const SdkReport& report) {
    // A switch that fails only unblocks the input; the present account stays as it was.
    if (!report.good) return ForceInputCtrl::HideForceInputPanel();
    SdkAccount& account = PlatformManager::Account();
    if (!account.Take(login, report.data, names.empty() ? login.values : names))
      return LoginFailed(SdkReport::kUnreadable);
    // Away from the title the new account is already stored, and the login waits until the game
    // has returned there.
    AtTitle() ? account.LogIn() : ReturnForNewAccount();
  };
}

void LoggedOut(const SdkReport& report) {
  ForceInputCtrl::HideForceInputPanel();
  if (report.good) GameStateManager::Instance().ReturnTOLogin(Leaving::ForAnotherAccount);
}

void LoggedOutForNext(const SdkReport& report) {
  LoggedOut(report);
  if (report.good) PlatformManager::Binding().pxPlatformLogin();
}

// Only an unreadable code brings up the notice; any other code without success just unblocks the
// input.
void Paid(const SdkReport& report) {
  if (report.code == SdkReport::kUnreadable) return PaymentFailed();
  ForceInputCtrl::HideForceInputPanel();
  if (report.good) Purchases::OnBuySuccess();
}

void BoundPhone(const SdkReport& report) {
  if (report.good) VerifyPhoneCGMessage::CG_Verify_Phone();
}

bool HasMembers(const std::string& data, std::initializer_list<const char*> names) {
  const json object = json::parse(data, nullptr, false);
  return object.is_object() && std::ranges::all_of(names, [&](auto name) { return object.contains(name); });
}

// With the event unknown, the place decides: at the title it is taken for a login, elsewhere for a
// payment.
void Unreadable() { AtTitle() ? LoginFailed(SdkReport::kUnreadable) : PaymentFailed(); }

// Where the title has no button to begin again, the notice does.
void LoginFailed(int32_t code) {
  ForceInputCtrl::HideForceInputPanel();
  KXDebug::LogLogin(Join("Failed login, code=", code));
  const BasePlatform& edition = PlatformManager::Binding();
  // Stuck means at the title of an edition with its own login but no account button. Only then
  // does the notice start the login again; an unreadable report elsewhere gets a notice that does
  // nothing more, and other failures stay silent.
  const bool is_stuck = AtTitle() && edition.HasOwnLogin() && !edition.Buttons().account;
  if (!is_stuck && code != SdkReport::kUnreadable) return;
  MUtils::ShowNoticeWithoutCancel(TextOf("Login_SdkFailed"),
                                  is_stuck ? Callback<>(PlatformManager::LoginIn) : Callback<>());
}

void PaymentFailed(std::string_view text_key) {
  ForceInputCtrl::HideForceInputPanel();
  MUtils::ShowNoticeWithoutCancel(TextOf(text_key));
}

}  // namespace sdk
}  // namespace game
