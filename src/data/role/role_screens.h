#pragma once

#include <cstdint>
#include <string>

#include "core/deadline.h"
#include "engine/base/port.h"
#include "engine/base/ref.h"

// What the role's stores call on open screens, each through its ScreenSlot, and what they need of the
// edition.
namespace game {

enum class EmFunctionID : int32_t;
class Node;
struct Broadcast;
struct ChargeTemplateVO;

class MainCityScreen {
 public:
  enum class Dot { Instance, Activity, OperationActivity, Formation };
  virtual ~MainCityScreen() = default;
  virtual void OnOpenedFunctionDataReceived() {}
  virtual void RefreshTopBtn(EmFunctionID) {}
  virtual void ResetTopBtnGroup() {}
  virtual Ref<Node> BagButton() { return {}; }                       // where rewards fly
  virtual bool IsDotShown(Dot dot) { return dot == Dot::Instance; }  // has it at all, lit or not
};

// The buttons that lie over the city's scene.
class CitySceneScreen {
 public:
  virtual ~CitySceneScreen() = default;
  virtual bool IsOrnamentDotShown() { return false; }
};

class MoneyBarScreen {
 public:
  virtual ~MoneyBarScreen() = default;
  virtual void PlayYuanBaoEffect() {}
};

// The limit on play time.
class WallowScreen {
 public:
  virtual ~WallowScreen() = default;
  virtual void OnWallowRefreshTime(Deadline /*loginTime*/) {}
  virtual void OnRefreshWallowIcon() {}
};

class RenameScreen {
 public:
  virtual ~RenameScreen() = default;
  virtual void SetName(const std::string& /*proposed*/) {}
};

class GiftCodeScreen {
 public:
  virtual ~GiftCodeScreen() = default;
  virtual void CDKError(int32_t /*cdkCode*/) {}
};

class HornScreen {
 public:
  enum class Horn { Player, System, NewPlayer, Combine };
  virtual ~HornScreen() = default;
  virtual void AddTVNoticeToPool(Horn, const Shared<Broadcast>&) {}
};

// The login and the publisher, which follow the role.
class RolePort : public Port<RolePort> {
 public:
  virtual int32_t ServerId() { return 0; }
  virtual int32_t ServerNumber(int32_t /*serverId*/) { return 0; }  // as players see it; 0 if it is unknown
  virtual std::string AppId() { return {}; }

  virtual void RoleLoaded() {}
  virtual void FunctionsLoaded() {}
  virtual void RoleUpdated(int32_t /*oldLevel*/, bool /*vipChanged*/) {}
  virtual void Renamed(const std::string& /*name*/) {}
  virtual void HeroStarChanged(int32_t /*star*/) {}
  virtual void AccountBound() {}
  virtual void DownloadContentFor(int32_t /*roleLevel*/) {}
  virtual void EnteredGame(bool /*isNewUser*/) {}
  virtual void IdleRewardsRequested() {}
  virtual void OnlineRewardClaimed() {}

  virtual void SDKRecharge(const ChargeTemplateVO&) {}
  virtual void OnBuySuccess() {}
  virtual bool AsksForRating() { return false; }  // whether this edition asks players to rate it in its store
};

}  // namespace game
