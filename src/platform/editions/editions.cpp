/*
 * Keeps a table with a row per SDK edition and builds the platform object for a requested code
 * from it. MakeEdition finds the row and passes it to the row's own factory or to EditionPlatform,
 * which keeps a reference to it. Requests then leave through the row's SdkCalls to the native
 * bridge, and answers come back as events to the row's receivers. Most of those events go straight
 * to the shared sdk handlers; the local reactions add what one SDK needs, mainly by moving the
 * game between its states and the title's login steps.
 */
#include <algorithm>

#include "core/kx_debug.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data_types/NurvoRateSuccess.h"
#include "engine/format.h"
#include "engine/text.h"
#include "enums/game_flow.h"
#include "enums/login.h"
#include "framework/panels/open_in.h"
#include "framework/ui_context.h"
#include "panels/UIGamePausePanel.h"
#include "panels/UIHelpPanel.h"
#include "platform/analytics.h"
#include "platform/editions/own_editions.h"
#include "platform/editions/sdk_calls.h"
#include "platform/editions/sdk_logins.h"
#include "platform/hall/qq_game_hall_sdk.h"
#include "platform/login/level_manager_login.h"
#include "platform/platform_manager.h"
#include "shell/download_manager.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/main_root.h"
#include "shell/texts.h"

// The editions: what each SDK reports, and what it is asked. An SDK whose methods nobody has named begins its
// logins and payments by itself. The number behind an event's reaction is the code by which the SDK says that
// it went well, if that isn't 0.
namespace game {
namespace {

using Codes = PlatformManager;
using Java = CSharpCallJavaBridge;
using Form = SdkReceiver::Form;

// Nothing is sent until the returned call is run. It holds its own copies of the bridge and the
// arguments, but the method name is only a view, so it must point to text that lasts, such as a
// literal. The comma operator makes the result true once the bridge has been called, whatever the
// SDK does with the request.
SdkCall Call(Java sdk, std::string_view method, Args args = {}) {
  return [=] { return sdk.CallMethodReturnVoid(method, args), true; };
}
// The SDK is asked anew at each use, so a value that it learns after the table was built is still
// seen. As in Call, the method name must outlive the function.
std::function<std::string()> Ask(Java sdk, std::string_view method) {
  return [=] { return sdk.CallMethodReturnString(method); };
}
// Writes a log line in place of a request. It returns false because nobody was asked, so a caller
// such as pxPlatformLogout knows that no report from the SDK will follow.
SdkCall Noted(std::string_view call) {
  return [=] { return KXDebug::LogT(Join("Call:", call)), false; };
}
// For an event that asks nothing of the game.
void OnlyLogged(const SdkReport& report) {
  KXDebug::LogT(Join(report.event, report.good ? " went well" : " failed"));
}

// Gives each platform class a plain function that fits the row's make pointer. The row is handed
// on by reference and must therefore be the one in the static table, not a temporary copy.
template <class T>
std::unique_ptr<BasePlatform> Make(const EditionRow& row) {
  return std::make_unique<T>(row);
}

// Another account is coming, of which the SDK says nothing yet.
void LeaveAccount() {
  GameStateManager& game = GameStateManager::Instance();
  LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  // The old account is forgotten first, in whatever state the game is, so that none of the ways
  // out below leaves it behind for the next login.
  PlatformManager::Account().Forget();
  // With no state running there is nothing to leave.
  if (game.GetCurState() == GameState::GS_NONE) return;
  // At the title it is enough to go back to the choice of a login; the scene isn't loaded again.
  if (game.IsIn(GameState::GS_LOGIN)) return login.SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE);
  // The flag is set before the return begins, so that it already stands when the title comes up.
  login.isSwitchUser = true;
  game.ReturnTOLogin(Leaving::ForAnotherAccount);
}

void OnTalvikPay(const SdkReport& report) {
  // Data without both members counts as a failed payment and ends here, before a result is
  // tracked. A readable report goes on to sdk::Paid whether it is good or bad; report.good decides
  // here only which text the analytics get.
  if (!sdk::HasMembers(report.data, {"pbid", "ssid"})) return sdk::PaymentFailed();
  Analytics::Get().Track("ThinkingPayResult", {{"Key_PayResult", report.good ? "支付成功" : "支付失败"}});
  sdk::Paid(report);
}

// Analytics hear of successful log-outs only, but the shared handler gets the failed ones too.
void OnTalvikLogout(const SdkReport& report) {
  if (report.good) Analytics::Get().SendAnalyticsEvt(PublisherEvent::SdkLoggedOut);
  sdk::LoggedOutForNext(report);
}

// This SDK's log-out begins the title anew, even for a player who is there already.
void OnQuickLogout(const SdkReport& report) {
  GameStateManager& game = GameStateManager::Instance();
  // Clearing the state makes the handler below find no title open. This has to happen before
  // LoggedOut runs. A failed log-out, or one that arrives while the game is loading, leaves the
  // state as it is, and the handler still gets the report.
  if (report.good && game.IsIn(GameState::GS_LOGIN) && !game.IsLoading())
    game.SetCurState(GameState::GS_NONE);
  sdk::LoggedOut(report);
}

void OnNurvoLogoutToChoice(const SdkReport& report) {
  // Read before LoggedOut, which may itself change the state; asked afterwards, the question could
  // no longer tell a player who was at the title from one who was just sent there.
  const bool at_title = GameStateManager::Instance().IsIn(GameState::GS_LOGIN);
  sdk::LoggedOut(report);
  if (!report.good) return;
  // Reached only after a good report: the SDK is told to log out as well, and then a title that
  // was already open goes back to the choice.
  kNurvo.CallMethodReturnVoid("Logout");
  if (at_title)  // otherwise it will begin with the choice
    LevelManagerLogin::GetInstance().SetLoginState(LoginState::LS_CHOOSE_LOGIN_TYPE);
}

// Shared by both of this SDK's phone editions; a failed rating is dropped without notice.
void OnNurvoRate(const SdkReport& report) {
  if (report.good) Publish(EmDataType::NurvoRateSuccess, {"Success"});
}

void OnMobPause(const SdkReport&) {
  // The pause panel belongs to play, so a pause request is ignored when no state is running,
  // during the splash and at the title.
  const GameState state = GameStateManager::Instance().GetCurState();
  if (state != GameState::GS_NONE && state != GameState::GS_LOGIN && state != GameState::GS_SPLASH)
    OpenIn(UIPanelManagerLocal::Instance(), panels::UIGamePausePanel);
}

void OnMobDeviceWarning(const SdkReport&) {
  Open(panels::UIHelpPanel, TextOf("DeviceConfiguration_LowWarning"));
}

// A moment after the title has opened.
bool ArdeskLogin() {
  constexpr int64_t kDelay = 1500;
  // The analytics event and the log line wait for the timer as well, so neither appears at the
  // moment when the login is asked for.
  StartLoginTimer("ArdeskLogin", kDelay, [] {
    Analytics::Get().SendAnalyticsEvt(PublisherEvent::SdkLogin);
    Noted("ArdeskLogin")();
  });
  // This doesn't count as a failed login: pxPlatformLogin looks at whether the call ran through,
  // not at the value it returned.
  return false;
}

void OnArdeskLogout(const SdkReport& report) {
  if (report.good) LeaveAccount();
}

// The SDK has logged out even if the switch has failed.
void OnFendrelSwitch(const SdkReport&) {
  // A player who is at the title already has no game to leave, so nothing happens there, and the
  // account on record isn't forgotten either.
  if (!GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) LeaveAccount();
}

// A function, because the edition has two receivers that react to the same events but read their
// reports in different forms; each takes its own copy of the list.
std::vector<SdkEvent> ArdeskEvents() {
  return {{"ArdeskInit", sdk::Ready},
          {"ArdeskLogin", sdk::Login(kArdeskLogin, [] { Analytics::Get().SendAnalyticsLogin(); })},
          {"ArdeskPay", sdk::Paid},
          {"ArdeskLogout", OnArdeskLogout}};
}

// Used by two rows, both of which build an AppStorePlatform, whose OnReceipt takes the receipts.
// The three failures do no more than lift the input blocker, since otherwise the player would stay
// locked out after a purchase that didn't go through. The names with empty lists are known
// receivers without a reaction.
std::vector<SdkReceiver> AppStoreReceivers() {
  const auto unblock = [](const SdkReport&) { ForceInputCtrl::HideForceInputPanel(); };
  return {{"OnSendBuyProductSendResult", {{"", AppStorePlatform::OnReceipt}}, Form::Plain},
          {"OnSendBuyProductSendFailed", {{"", unblock}}, Form::Plain},
          {"OnSendBuyProductSendFinishFailed", {{"", unblock}}, Form::Plain},
          {"OnAppStoreInitChargeFail", {{"", unblock}}, Form::Plain},
          // Of no interest.
          {"OnAppStoreInitChargeSuccess", {}, Form::Plain},
          {"OnAppStoreCallBack", {}, Form::Plain},
          {"OnSendBuyProductSendSuccess", {}, Form::Plain},
          {"OnSendBuyProductSendFinish", {}, Form::Plain}};
}

// The service number is padded to five digits. With version 1.2, game code 77 and service 42 the
// result is "1.2_Quick_77_00042"; a service id that is no number gives 00000 at the end.
std::string QuickBranch() {
  const auto service = ParseNumber<int32_t>(kQuick.CallMethodReturnString("getServiceId"));
  return Format("{0}_Quick_{1}_{2:D5}", Main::BundleVersion, kQuick.CallMethodReturnString("getGameCodeId"),
                service.value_or(0));
}

const std::vector<EditionRow>& Editions() {
  using enum SdkReceiver::Form;
  // Built once, on the first call, and never changed afterwards, because platform objects keep
  // references to the rows. Building it asks no SDK anything: Call, Ask and Noted only prepare
  // functions. A field that a row leaves out keeps its default from EditionRow, so a row that
  // names no buttons offers the guest's alone, and one without a login, such as PLATFORM_TESSARY,
  // does nothing when a login is requested. Codes must differ, since a search stops at the first
  // match.
  static const std::vector<EditionRow> kEditions = {
      {.code = Codes::PLATFORM_APPSTORE,
       .receivers = AppStoreReceivers(),
       .is_binding = false,
       .own_login = false,
       .buttons = {.guest = true, .account = true},
       .make = Make<AppStorePlatform>},
      {.code = Codes::PLATFORM_VANTOR,
       .own_login = false,
       .buttons = {.guest = true, .account = true},
       .start =
           [] {
             // The key is read when the SDK starts, not when the table is built, so the settings
             // have to be there by then.
             const std::string key = DownloadManager::Instance().Setting("vantorAppKey");
             return kVantor.CallMethodReturnVoid("initSDK", {"1", key, 0, ""}), true;
           },
       .pay = sdk::PayVantor,
       .price_unit = 100},
      {.code = Codes::PLATFORM_GOOGLEPLAY,
       .receivers = {{"OnGoogleCallback",
                      {{"GoogleLogin", sdk::Login(kGoogleLogin)},
                       {"GoogleLogout", sdk::LoggedOut},
                       {"GooglePay", GooglePlayPlatform::OnReceipt}}}},
       .own_login = false,
       .buttons = {.guest = true, .account = true, .google = true},
       .facebook = true,
       .social_login = Call(kGoogle, "GoogleLogin"),
       .logout = Call(kGoogle, "GoogleLogout"),
       .pay = sdk::PayGoogle,
       .make = Make<GooglePlayPlatform>},
      {.code = Codes::PLATFORM_QUICKSDK,
       .receivers = {{"OnQuickSDKCallback",
                      {{"InitSDK", sdk::Ready, 1},
                       {"Login", sdk::Login(kQuickLogin), 1},
                       {"Pay", sdk::Paid, 1},
                       {"Logout", OnQuickLogout, 1},
                       {"SwitchUser", sdk::Switch(kQuickLogin), 1}}}},
       .request_block = 3,
       .start = Call(kQuick, "initSDK", {"", ""}),
       .login = Call(kQuick, "login"),
       .logout = Call(kQuick, "logout"),
       .exit = Call(kQuick, "exit"),
       .centre = Call(kQuick, "openUserCenter"),
       .switch_user = Call(kQuick, "openSwitchAccount"),
       .pay = sdk::PayQuick,
       .price_unit = 100,
       .all_in_one = true,
       .server_id = Ask(kQuick, "getServiceId"),
       .channel = Ask(kQuick, "getServiceId"),
       .branch = QuickBranch},
      {.code = Codes::PLATFORM_QUICKSDK_IOS,
       .receivers = {{"OnInitResult", {{"", sdk::Ready}}, Coded},
                     {"OnQuickLoginResult", {{"", sdk::Login(kQuickPhoneLogin)}}, Coded},
                     {"OnQuickPayResult", {{"", sdk::Paid}}, Coded},
                     {"OnQuickLogoutResult", {{"", sdk::LoggedOut}}, Coded},
                     {"OnSwitchUserResult", {{"", sdk::Switch(kQuickPhoneLogin)}}, Coded}},
       .is_binding = false,
       .all_in_one = true,
       .branch = [] { return Join(Main::BundleVersion, "_Quick__00000"); }},
      {.code = Codes::PLATFORM_YIJIE,
       .receivers = {{"OnYiJieSDKCallback",
                      {{"InitSDK", sdk::Ready, 1},
                       {"Login", sdk::Login(kYiJieLogin), 1},
                       {"Pay", sdk::Paid, 1},
                       {"Logout", sdk::LoggedOutForNext, 1},
                       {"SwitchUser", sdk::Switch(kYiJieLogin), 1}}}},
       .start = Call(kYiJie, "initSDK", {"", ""}),
       .login = Call(kYiJie, "login"),
       .logout = Call(kYiJie, "logout"),
       .exit = Call(kYiJie, "exit"),
       .pay = sdk::PayYiJie,
       .branch = [] { return Join(Main::BundleVersion, "_YiJie_", sdk::IdOf(kYiJie, "getServiceId")); }},
      {.code = Codes::PLATFORM_FENDREL,
       .receivers = {{"OnFendrelCallback",
                      {{"UserLogin", sdk::Login(kFendrelLogin)},
                       {"FendrelPay", sdk::Paid},
                       {"SwitchUser", OnFendrelSwitch}}}},
       .facebook = true,
       .channel = [] { return std::string(); }},
      {.code = Codes::PLATFORM_PQRT_IOS,
       .receivers =
           [] {
             // Run on the spot while the table is built: this edition needs all of the App Store's
             // receivers and four of its own, and a braced list can't extend an existing vector.
             std::vector<SdkReceiver> all = AppStoreReceivers();
             all.push_back({"OnInitResult", {{"", sdk::Ready}}, Coded});
             all.push_back({"OnPQRTLoginResult", {{"", sdk::Login(kPqrtLogin)}}, Coded});
             all.push_back({"OnPQRTLogoutResult", {{"", sdk::LoggedOut}}, Coded});
             all.push_back({"OnSwitchUserResult", {{"", sdk::Switch(kPqrtLogin)}}, Coded});
             return all;
           }(),
       .is_binding = false,
       .make = Make<AppStorePlatform>},
      {.code = Codes::PLATFORM_TESSARY,
       .receivers = {{"OnTessaryCallback",
                      {{"TessaryInit", sdk::Ready},
                       {"TessaryLogin", sdk::Login(kTessaryLogin)},
                       {"TessaryPay", sdk::Paid},
                       {"TessaryLogout", sdk::LoggedOut}}}},
       .facebook = true},
      {.code = Codes::PLATFORM_QQGAME_SDK, .price_unit = 10, .make = Make<QQGameHallSDK>},
      {.code = Codes::PLATFORM_MOB,
       .receivers = {{"OnMobCallback",
                      {{"MobLogin", sdk::Login(kMobLogin)},
                       {"MobPay", sdk::Paid},
                       {"MobLogout", sdk::LoggedOut},
                       {"MobPauseGame", OnMobPause},
                       {"MobDeviceWarning", OnMobDeviceWarning}}}},
       .facebook = true},
      {.code = Codes::PLATFORM_NURVO,
       .receivers = {{"OnNurvoCallback",
                      {{"NurvoInit", OnlyLogged},  // the start itself asks for the agreement
                       {"NurvoExit", OnlyLogged},
                       {"NurvoExitWithoutUI", OnlyLogged},
                       {"NurvoLogin", sdk::Login(kNurvoLogin)},
                       {"NurvoLogout", sdk::LoggedOut},
                       {"NurvoLogout1", OnNurvoLogoutToChoice},
                       {"NurvoPay", sdk::Paid},
                       {"NurvoBindPhone", sdk::BoundPhone},
                       {"NurvoCheckBindStatus", sdk::BoundPhone}}}},
       .login = Call(kNurvo, "Login"),
       .logout = Call(kNurvo, "Logout"),
       .exit = Call(kNurvo, "Exit"),
       .role = sdk::TellNurvo,
       .pay = sdk::PayNurvo},
      {.code = Codes::PLATFORM_NURVOIOS,
       .receivers = {{"OnNurvoIOSCallback",
                      {{"NurvoIOSLogin", sdk::Login(kNurvoPhoneLogin)},
                       {"NurvoIOSPay", sdk::Paid},
                       {"NurvoIOSLogout", sdk::LoggedOut},
                       {"NurvoIOSMountPhone", sdk::BoundPhone},
                       {"NurvoIOSRate", OnNurvoRate}}}}},
      {.code = Codes::PLATFORM_NEWNURVOIOS,
       .receivers = {{"OnNewNurvoIOSCallback",
                      {{"NewNurvoIOSLogin", sdk::Login(kNewNurvoPhoneLogin)},
                       {"NewNurvoIOSPay", sdk::Paid},
                       {"NewNurvoIOSLogout", sdk::LoggedOut},
                       {"NewNurvoIOSMountPhone", sdk::BoundPhone},
                       {"NewNurvoIOSRate", OnNurvoRate}}}}},
      {.code = Codes::PLATFORM_TALVIK,
       .receivers = {{"OnTalvikGameSdkCallback",
                      {{"Init", sdk::Ready, 1},
                       {"Login", sdk::Login(kTalvikLogin, [] { KXDebug::LogT("logLoginEvent"); }), 1},
                       {"Pay", OnTalvikPay, 1},
                       {"Logout", OnTalvikLogout, 1},
                       {"SwitchAccount", sdk::Switch(kTalvikLogin), 1},
                       {"FaceBook_Share", TalvikPlatform::OnShare, 1},
                       {"FaceBook_GetFriendList", TalvikPlatform::OnFriends, 1},
                       {"FaceBook_Friend_Invitation", OnlyLogged, 1},
                       {"AccountBind", OnlyLogged, 1}},
                      Status}},
       .buttons = {},
       .login_block = 0,
       .request_block = 3,
       .accounts_are_ids = true,
       .start = Call(kTalvik, "Brenlow_Init"),
       .login = Call(kTalvik, "Brenlow_Login"),
       .logout = Call(kTalvik, "Brenlow_Logout"),
       .centre = Call(kTalvik, "Brenlow_GoCenter"),
       .switch_user = Call(kTalvik, "Brenlow_SwitchAccount"),
       .service_question = Call(kTalvik, "EnterServiceQuestion"),
       .role = sdk::TellTalvik,
       .friends =
           [](FriendPage page) {
             // The order must follow FriendPage, whose value is the index: Next is 2 and picks
             // "FaceBook_GetFriendList_next". A new page needs its entry at the same position, or
             // the index runs past the end. The views point to literals, so the call that is
             // returned may outlive this array.
             constexpr std::string_view kCalls[] = {
                 "FaceBook_GetFriendList", "FaceBook_GetFriendList_invitable", "FaceBook_GetFriendList_next",
                 "FaceBook_GetFriendList_previous"};
             return Call(kTalvik, kCalls[static_cast<size_t>(page)]);
           },
       .invite =
           [](const Args& invitation) { return Call(kTalvik, "FaceBook_Friend_Invitation", invitation); },
       .pay = sdk::PayTalvik,
       .all_in_one = true,
       .server_id = Ask(kTalvik, "getServiceId"),
       .service_code = Ask(kTalvik, "getServiceCode"),
       .channel = TalvikPlatform::Channel,
       .make = Make<TalvikPlatform>},
      {.code = Codes::PLATFORM_ARDESK,
       .receivers = {{"OnArdeskCallback", ArdeskEvents()},
                     {"OnArdeskAndroidCallback", ArdeskEvents(), Status}},
       .buttons = {.account = true},
       .start = Noted("ArdeskSDKInit"),
       .login = ArdeskLogin,
       .logout = Noted("ArdeskLogout"),
       .role = [](RoleInfoType) { Noted("UploadUserInfo")(); },
       .pay = [](const Purchase&) { return Noted("ArdeskPay")(); }},
      {.code = Codes::PLATFORM_BRENLOW,
       .receivers = {{"OnBrenlowGameCallback",
                      {{"BrenlowLogin", sdk::Login(kBrenlowLogin)},
                       {"BrenlowLogout", sdk::LoggedOut},
                       {"BrenlowCongzi", sdk::Paid},
                       {"BrenlowSwitchAccount", sdk::Switch(kBrenlowLogin, "token|uin|name")}}}},
       .buttons = {.account = true},
       .server_id = [] { return std::string(); }}};
  return kEditions;
}

}  // namespace

std::unique_ptr<BasePlatform> MakeEdition(int32_t code) {
  // The projection compares the wanted code with each row's code field.
  const auto row = std::ranges::find(Editions(), code, &EditionRow::code);
  // A code without a row is no error: null stands for the plain edition, and the caller must be
  // ready for it.
  if (row == Editions().end()) return nullptr;
  // PLATFORM_MOB, for example, names no factory and gets a plain EditionPlatform, while
  // PLATFORM_TALVIK gets a TalvikPlatform. Either way the object receives the row inside the
  // static table, so the reference it keeps stays valid.
  return row->make ? row->make(*row) : Make<EditionPlatform>(*row);
}

}  // namespace game
