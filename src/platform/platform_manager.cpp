/*
 * Sends the game's calls for login, logout, payment and community pages to one binding object, and
 * the phone's messages back to it. CreatePlatform hooks up Receive and makes the binding from the
 * platform code, so it has to come before calls that need the SDK. Binding() falls back on the
 * plain member while no binding is held, which spares callers a null check;
 * GetCurrentPlatformController returns null instead.
 */
#include "platform/platform_manager.h"

#include <algorithm>

#include "core/android_intraction.h"
#include "core/kx_debug.h"
#include "engine/platform_bridge.h"
#include "engine/text.h"
#include "enums/login.h"
#include "platform/analytics.h"
#include "platform/editions/edition_platform.h"
#include "platform/login/level_manager_login.h"
#include "platform/set_up_info.h"
#include "shell/input_blocker.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/web_page.h"

namespace game {

std::optional<OrderId> BasePlatform::ParseOrderId(const std::string& response) const {
  // The number and the untouched text are kept together; a response that does not parse as a
  // number gives nullopt.
  const auto id = ParseNumber<int64_t>(response);
  return id ? std::optional(OrderId{*id, response}) : std::nullopt;
}

void PlatformManager::CreatePlatform() {
  PlatformManager& self = Current();
  PlatformBridge::Current().received = {&self, &PlatformManager::Receive};
  self.platform_type_ = AndroidIntraction::getPlatformType(self.platform_type_);
  KXDebug::LogT(Join("AndroidIntraction.getPlatformType() ", self.platform_type_));
  // A binding put in earlier through SetPlatform stays. If MakeEdition returns null, Binding()
  // goes on giving the plain one.
  if (!self.active_platform_) self.active_platform_ = MakeEdition(self.platform_type_);
}

void PlatformManager::InitPlatform() {
  Guarded("SDK", [] { Binding().pxPlatformInit(); });
}

Ptr<BasePlatform> PlatformManager::GetCurrentPlatformController() {
  BasePlatform* active = Current().active_platform_.get();
  return active && active->IsBinding() ? active : nullptr;
}

void PlatformManager::Receive(const std::string& method, const std::string& text) {
  // The binding's own receivers are searched first, so its entry wins over a common one of the
  // same name. Text that the receiver cannot read still ends the search.
  for (const auto receivers : {Binding().Receivers(), CommonReceivers()}) {
    const auto receiver = std::ranges::find(receivers, method, &SdkReceiver::method);
    if (receiver == receivers.end()) continue;
    if (!receiver->Receive(text)) sdk::Unreadable();
    return;
  }
  LogWarning("nobody receives ", method);
}

BasePlatform& PlatformManager::Binding() {
  PlatformManager& self = Current();
  return self.active_platform_ ? *self.active_platform_ : self.plain_;
}

void PlatformManager::LoginIn() {
  BasePlatform& binding = Binding();
  if (!binding.HasOwnLogin()) {
    return LevelManagerLogin::GetInstance().SetLoginState(LoginState::LS_NEW_LOGIN_REGIST);
  }
  // The input panel goes up before the SDK is called, so the player cannot tap on while its login
  // opens.
  if (binding.IsBinding())
    ForceInputCtrl::ShowForceInputPanel(TextOf("Call_Platform_login"), binding.LoginBlockSeconds());
  binding.pxPlatformLogin();
}

void PlatformManager::SwitchUserOrLogOut() {
  // Switching goes before logging out when the binding supports both; with neither, nothing
  // happens.
  if (IsSupportSwitchAccount()) {
    Binding().pxPlatformSwitchUser();
  } else if (IsSupportLogout()) {
    Binding().pxPlatformLogout();
  }
}

bool PlatformManager::LogOut() {
  if (!GetCurrentPlatformController()) return false;
  Analytics::Get().Logout();
  return Binding().pxPlatformLogout();
}

bool PlatformManager::Recharge(const std::string& orderID, const ChargeTemplateVO& chargeTemp) {
  // Stays false when the call fails before it can assign, so a failure and a refusal both lead to
  // the notice.
  bool handed_over = false;
  Guarded("payment", [&] { handed_over = Binding().pxPlatformPayRMB(orderID, chargeTemp); });
  ForceInputCtrl::HideForceInputPanel();
  if (!handed_over) MUtils::ShowNoticeWithoutCancel(TextOf("Pay_Unavailable"));
  Analytics::Get().SaveRevenue(chargeTemp);
  return handed_over;
}

void PlatformManager::ShowForceInputWhenStartCharge() {
  if (Binding().BlocksWhileCharging()) ForceInputCtrl::ShowForceInputPanel(TextOf("Call_Platform_Charge"));
}

void PlatformManager::OpenBBS() {
  // The page is the fallback for a binding that opens no centre of its own.
  if (!Binding().pxPlatformCenter()) OpenWebPage(SetUpInfoManager::Instance()->GetBBSAddress());
}

}  // namespace game
