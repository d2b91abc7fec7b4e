#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

namespace game {

struct ChargeTemplateVO;
struct SdkReceiver;

enum class RoleInfoType : int32_t { Created = 1, Entered = 2, LevelUp = 3 };

// Which of the player's friends in the SDK's social network are asked for; they come a page at a time.
enum class FriendPage : int32_t { First, FirstInvitable, Next, Previous };

// The buttons that the title offers.
struct LoginButtons {
  bool guest = false;
  bool account = false;
  bool google = false;  // and Facebook, which stands beside it
};

struct OrderId {
  int64_t orderId = 0;
  std::string url;  // what the SDK gets
};

// The binding to a publisher's or store's SDK. As it stands it is the plain edition, which has none: players
// log in on the game's own account screen. An edition overrides what it does otherwise. Operations that
// return false have asked nobody.
class BasePlatform {
 public:
  virtual ~BasePlatform() = default;

  virtual void pxPlatformInit() {}
  virtual std::span<const SdkReceiver> Receivers() const { return {}; }
  bool isInit = false;  // the SDK has said so
  // Two phone editions reach their SDK past the binding, and the game treats them as if they had none.
  virtual bool IsBinding() const { return true; }

  // Without a login screen of its own, pxPlatformLogin is not called.
  virtual bool HasOwnLogin() const { return false; }
  virtual float LoginBlockSeconds() const { return 3; }    // 0: until the SDK answers
  virtual float RequestBlockSeconds() const { return 0; }  // of the SDK login's request and the login check
  virtual LoginButtons Buttons() const { return {.guest = true, .account = true}; }
  virtual bool PlatformLoginDirectly() const { return false; }  // without the title's choice of a way
  virtual bool IsNeedRegistUser() const { return true; }        // whether the title offers another account
  virtual void pxPlatformLogin() {}
  // These begin a login and tell whether there was one to begin: with a social network, and of whom the SDK
  // has switched to.
  virtual bool BeginSocialLogin() { return false; }
  virtual bool LogInSwitchedUser() { return false; }
  // From the script's name, the user's id and the token.
  virtual std::optional<std::string> PlatformCustomLoginUrl(std::span<const std::string>) { return {}; }
  virtual void OnLoginAccepted() {}  // by the login centre
  virtual std::optional<std::string> AccountID() const { return {}; }
  virtual std::string UIN() const { return {}; }  // the SDK's own id of the user

  virtual bool IsSupportSwitchAccount() const { return false; }
  virtual bool IsSupportLogout() const { return false; }
  virtual bool pxPlatformSwitchUser() { return false; }
  virtual bool pxPlatformLogout() { return false; }  // true: the SDK reports the log-out
  virtual void pxPlatformLogoff() {}                 // the game drops the player's data, whatever the reason
  virtual void pxPlatformExit() {}                   // the program ends

  virtual void pxSaveRoleInfo() {}
  virtual void UpdateRoleInfoToSDK(RoleInfoType) {}

  virtual void InitChargeData() {}  // a role has loaded
  virtual bool pxPlatformPayRMB(const std::string& /*orderID*/, const ChargeTemplateVO&) { return false; }
  virtual int64_t PriceUnit() const { return 1; }  // what the SDK's prices are multiples of, in hundredths
  virtual std::optional<OrderId> ParseOrderId(const std::string& response) const;
  virtual std::optional<std::string> PlatformCustomOrderIdUrl(const ChargeTemplateVO&) { return {}; }
  virtual bool BlocksWhileCharging() const { return true; }

  virtual bool IsAllInOneSDK() const { return false; }
  virtual std::string GetServerID() const { return "0"; }
  virtual std::string GetServiceCode() const { return {}; }
  virtual std::string GetADChannelID() const { return "0"; }
  virtual std::string GetBranchNum() const { return {}; }  // empty: the settings file's

  virtual bool IsSupportUserCenter() const { return false; }
  virtual bool OpenUserCenter() { return false; }
  virtual bool pxPlatformCenter() { return false; }  // the community's pages, which the game calls BBS
  virtual bool HasServiceQuestion() const { return false; }
  virtual void EnterServiceQuestion() {}
  virtual bool HasStrategyTips() const { return false; }  // a link beside the chat
  virtual bool OpenCustomerFeedback() { return false; }

  virtual bool AskForFriends(FriendPage) { return false; }
  virtual bool InviteFriend(const std::string& /*title*/, const std::string& /*text*/,
                            const std::string& /*user*/) {
    return false;
  }
};

}  // namespace game
