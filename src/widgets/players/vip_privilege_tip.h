#pragma once

#include <optional>
#include <string>

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

class UILabel;

enum class EmVipPriVilege : int32_t {
  None = -1,
  StrengthEnergyBuyTimes,
  DailyInstanceChallengeTimes,
  DailyInstanceChallengeBuyTimes,
  MesteryShopRefreshTimes,
  NormalInsanceResetTimes,
  EliteInstanceResetTimes,
  EliteInstanceBuyTimes,
  ImpressPlayTimes,
  NightmareInstanceResetTimes,
  NightmareInstanceBuyTimes,
  ArmyBossRestTimes,
  HornBuyTimes,
  BLackMarketRefreshTimes
};

struct VipGain {
  int32_t level = 0, increase = 0;
};
// The first VIP level above `vipLv` that raises the allowance.
std::optional<VipGain> NextVipGain(EmVipPriVilege privilege, int32_t vipLv);

// Under a limited action: at which VIP level it may be done more often. A tap leads to the gem shop.
class VipPrivilegeTipCtrl : public Component, public PointerTarget {
 public:
  Field<UILabel> tipTextLabel{"tipTextLabel"};
  Field<std::string> tipTextTemplateID{"tipTextTemplateID"};  // {0} the level, {1} the increase
  Field<int> vipPrivilege{"vipPrivilege", -1};                // an EmVipPriVilege

  void SetCtrl();
  void Show(const std::optional<VipGain>& gain);  // of an allowance that is no privilege
  void OnClick() override;
};

}  // namespace game
