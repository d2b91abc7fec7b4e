#include "platform/platform_manager.h"

#include <map>

#include "core/kx_debug.h"
#include "engine/device.h"
#include "engine/platform_bridge.h"
#include "engine/text.h"
#include "platform/analytics.h"
#include "platform/login/level_manager_login.h"
#include "platform/login/start_up_port.h"
#include "platform/set_up_info.h"
#include "shell/input_blocker.h"
#include "shell/texts.h"

namespace game {
namespace {

auto& Editions() {
  static std::map<int32_t, std::unique_ptr<BasePlatform> (*)()> editions;
  return editions;
}

}  // namespace

std::optional<OrderId> BasePlatform::ParseOrderId(const std::string& response) const {
  const auto id = ParseNumber<int32_t>(response);
  return id ? std::optional(OrderId{*id, response}) : std::nullopt;
}

Edition::Edition(int32_t platformType, std::unique_ptr<BasePlatform> (*make)()) {
  Editions().emplace(platformType, make);
}

void PlatformManager::CreatePlatform() {
  PlatformManager& self = Current();
  self.platform_type_ =
      PlatformBridge::Current().Call("AndroidIntraction", "getPlatformType", {}).Or(self.platform_type_);
  KXDebug::LogT(Join("AndroidIntraction.getPlatformType() ", self.platform_type_));
  const auto edition = Editions().find(self.platform_type_);
  if (!self.active_platform_ && edition != Editions().end()) self.active_platform_ = edition->second();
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
  ForceInputCtrl::ShowForceInputPanel(true, TextOf("Call_Platform_login"), false,
                                      binding.LoginBlockSeconds());
  binding.pxPlatformLogin();
}

void PlatformManager::SwitchUserOrLogOut() {
  if (IsSupportSwitchAccount()) {
    Binding().pxPlatformSwitchUser();
  } else if (IsSupportLogout()) {
    Binding().pxPlatformLogout();
  }
}

bool PlatformManager::LogOut() {
  if (!GetCurrentPlatformController()) return false;
  Binding().pxPlatformLogout();
  Analytics::Get().Logout();
  return true;
}

void PlatformManager::Recharge(const std::string& orderID, const ChargeTemplateVO& chargeTemp) {
  Guarded("payment", [&] { Binding().pxPlatformPayRMB(orderID, chargeTemp); });
  ForceInputCtrl::HideForceInputPanel();
}

void PlatformManager::ShowForceInputWhenStartCharge() {
  if (Binding().BlocksWhileCharging())
    ForceInputCtrl::ShowForceInputPanel(true, TextOf("Call_Platform_Charge"));
}

bool PlatformManager::bUsePlatformOrAppStore() {
  return GetCurrentPlatformController() || platformType() == PLATFORM_APPSTORE;
}

void PlatformManager::OpenBBS() {
  if (GetCurrentPlatformController()) return Binding().pxPlatformCenter();
  waibviewManager::OpenwaibviewCall(StartUpPort::Get().Setting("BBSAddress"), 20, 20, 20, 70);
}

}  // namespace game
