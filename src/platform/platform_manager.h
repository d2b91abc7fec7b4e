#pragma once

#include <memory>

#include "engine/base/ref.h"
#include "engine/base/shared.h"
#include "engine/base/singular.h"
#include "platform/base_platform.h"
#include "platform/editions/sdk_login.h"

namespace game {

// Stands between the game and the edition's binding. A code without a binding is the plain edition.
class PlatformManager : public Object, public Singular<PlatformManager> {
 public:
  static constexpr int32_t PLATFORM_NOPLATFORM = 0, PLATFORM_APPSTORE = 8, PLATFORM_VANTOR = 23,
                           PLATFORM_GOOGLEPLAY = 25, PLATFORM_QUICKSDK = 31, PLATFORM_QUICKSDK_IOS = 35,
                           PLATFORM_YIJIE = 36, PLATFORM_FENDREL = 37, PLATFORM_PQRT_IOS = 38,
                           PLATFORM_TESSARY = 39, PLATFORM_QQGAME_SDK = 40, PLATFORM_MOB = 41,
                           PLATFORM_NURVO = 42, PLATFORM_NURVOIOS = 43, PLATFORM_NEWNURVOIOS = 44,
                           PLATFORM_TALVIK = 68, PLATFORM_HOBRIN_ANDROID = 70, PLATFORM_ARDESK = 72,
                           PLATFORM_BRENLOW = 76;

  // Asks the system for the platform code; the first binding that is made stays.
  static void CreatePlatform();
  void SetPlatform(std::unique_ptr<BasePlatform> binding) { active_platform_ = std::move(binding); }
  static int32_t platformType() { return Current().platform_type_; }
  static Ptr<BasePlatform> GetCurrentPlatformController();  // null in the plain edition
  // The edition's binding, or the plain one.
  static BasePlatform& Binding();
  static void InitPlatform();  // once, when the settings are there
  static SdkAccount& Account() { return Current().account_; }

  static void LoginIn();
  static bool PlatformLoginDirectly() { return Binding().PlatformLoginDirectly(); }
  static bool IsNeedRegistUser() { return Binding().IsNeedRegistUser(); }
  static void OnLoginAccepted() { Binding().OnLoginAccepted(); }
  static void SwitchUserOrLogOut();
  static bool LogOut();  // false if no SDK will report it
  static void OnPlayerDataDropped() { Binding().pxPlatformLogoff(); }
  static void Exit() { Binding().pxPlatformExit(); }
  static std::string GetSDKUin() { return Binding().UIN(); }

  static void UpdateRoleInfoToSDK(RoleInfoType type) { Binding().UpdateRoleInfoToSDK(type); }
  static void SaveRoleInfo() { Binding().pxSaveRoleInfo(); }

  // Whether the SDK has taken the order. If not, the player is told.
  static bool Recharge(const std::string& orderID, const ChargeTemplateVO& chargeTemp);
  static std::optional<OrderId> ParseOrderId(const std::string& response) {
    return Binding().ParseOrderId(response);
  }
  static void ShowForceInputWhenStartCharge();
  static void InitChargeData() { Binding().InitChargeData(); }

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
  // A method that the phone's side calls by name.
  void Receive(const std::string& method, const std::string& text);

  int32_t platform_type_ = PLATFORM_NOPLATFORM;
  std::unique_ptr<BasePlatform> active_platform_;
  BasePlatform plain_;
  SdkAccount account_;
};

}  // namespace game
