#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/base/shared.h"
#include "engine/base/singular.h"
#include "platform/base_platform.h"

namespace game {

// Registers the binding of a platform code, beside its class:
//   const Edition kStore(25, [] { return std::unique_ptr<BasePlatform>(new StorePlatform); });
class Edition {
 public:
  Edition(int32_t platformType, std::unique_ptr<BasePlatform> (*make)());
};

// Stands between the game and the edition's binding. A code without a binding is the plain edition.
class PlatformManager : public Singular<PlatformManager> {
 public:
  static constexpr int32_t PLATFORM_NOPLATFORM = 0;
  static constexpr int32_t PLATFORM_APPSTORE = 8;
  static constexpr int32_t PLATFORM_HOBRIN_ANDROID = 70;

  // Asks the system for the platform code; the first binding that is made stays.
  static void CreatePlatform();
  static int32_t platformType() { return Current().platform_type_; }
  static Ptr<BasePlatform> GetCurrentPlatformController() { return Current().active_platform_.get(); }
  // The edition's binding, or the plain one.
  static BasePlatform& Binding();
  static void InitPlatform() { Binding().pxPlatformInit(); }

  static void LoginIn();
  static bool PlatformLoginDirectly() { return Binding().PlatformLoginDirectly(); }
  static bool IsNeedRegistUser() { return Binding().IsNeedRegistUser(); }
  static bool IsSupporQuickerUserLogin() { return Binding().IsSupporQuickerUserLogin(); }
  static void OnLoginCenterServer() { Binding().OnLoginCenterServer(); }
  static void SwitchUserOrLogOut();
  static bool LogOut();  // false without a binding
  static void LogOff() { Binding().pxPlatformLogoff(); }
  static bool ShowExitDialog() { return Binding().ShowExitDialog(); }
  static void Exit() { Binding().pxPlatformExit(); }
  static std::string GetSDKUin() { return Binding().UIN(); }
  static std::string GetIDFA() { return {}; }

  static void UpdateRoleInfoToSDK(RoleInfoType type) { Binding().UpdateRoleInfoToSDK(type); }
  static void SaveRoleInfo() { Binding().pxSaveRoleInfo(); }

  static void Recharge(const std::string& orderID, const ChargeTemplateVO& chargeTemp);
  static std::optional<OrderId> ParseOrderId(const std::string& response) {
    return Binding().ParseOrderId(response);
  }
  static void ShowForceInputWhenStartCharge();
  static void InitChargeData() { Binding().InitChargeData(); }
  static bool bUsePlatformOrAppStore();

  static bool IsAllInOneSDK() { return Binding().IsAllInOneSDK(); }
  static bool IsSupportSwitchAccount() { return Binding().IsSupportSwitchAccount(); }
  static bool IsSupportUserCenter() { return Binding().IsSupportUserCenter(); }
  static bool IsSupportLogout() { return Binding().IsSupportLogout(); }
  static std::string GetServerID() { return Binding().GetServerID(); }
  static std::string GetServiceCode() { return Binding().GetServiceCode(); }
  static std::string GetADChannelID() { return Binding().GetADChannelID(); }
  static std::string GetBranchNum_byPlatform() { return Binding().GetBranchNum(); }

  static void OpenBBS();
  static void EnterServiceQuestion() { Binding().EnterServiceQuestion(); }
  static bool OpenCustomerFeedback() { return Binding().OpenCustomerFeedback(); }

 private:
  int32_t platform_type_ = PLATFORM_NOPLATFORM;
  std::unique_ptr<BasePlatform> active_platform_;
  BasePlatform plain_;
};

}  // namespace game
