#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "protocol/levelupfund.h"
#include "protocol/towerupfund.h"

// Funds that are bought once and pay diamonds at milestones.
namespace game {

struct FundMilestone : Record {
  int32_t lv = 0;  // a role level, or a tower's level id
  int32_t rewardCount = 0;
  Shared<Record> fundRewardInfo;  // the server's record, once the milestone is paid

  // Unpaid ones first; to be compared with <.
  std::pair<bool, int32_t> Order() const { return {fundRewardInfo != nullptr, lv}; }
};
using FundMilestones = std::vector<Shared<FundMilestone>>;

struct FundState {
  int32_t IsActive = 0;           // 0: not bought
  FundMilestones growthFundList;  // in the table's order; empty until the fund has been shown
  int32_t towerId = 0;            // the level that the player has reached, but not passed
};

// Pays at role levels, on request.
class GrowthFundDataCenter {
 public:
  static const FundState& State();
  static const FundMilestones& GetGrowthFundList() { return State().growthFundList; }
  static void GrowthFundShow(const Shared<GC_Show_LevelUpFund_Msg>& msg);
  static void GrowthFundActive(const Shared<GC_Active_LevelUpFund_Msg>& msg);
  static void GrowthFundAward(const Shared<GC_Award_LevelUpFund_Msg>& msg);
  static void CheckDot();  // lit while a level that was reached has not been paid
};

// The tower funds pay by themselves.
class TowerUpFundDataCenter {
 public:
  static const FundState& State();
  static void TowerUpFundShow(const Shared<GC_Show_TowerUpFund_Msg>& msg);
  static void TowerFundActive(const Shared<GC_Active_TowerUpFund_Msg>& msg);
};

// The second fund of the same tower, which the server opens.
class NewTowerUpFundControl {
 public:
  struct Fund : FundState {
    Shared<GC_Active_TowerUpFundTwoOpen_Msg> openMsg;
  };
  static const Fund& State();
  static bool NewTowerFundIsOpen() { return State().openMsg && State().openMsg->openStatus == 1; }
  static void NewTowerUpFundShow(const Shared<GC_Show_TowerUpFundTwo_Msg>& msg);
  static void NewTowerFundActive(const Shared<GC_Active_TowerUpFundTwo_Msg>& msg);
};

// The fund of the twin towers, which two teams climb.
class DoubleTowerUpFundControl {
 public:
  struct Fund : FundState {
    Shared<GC_Show_TeamClimb_UpFund_Msg> FundMsg;
  };
  static const Fund& State();
  static void DoubleTowerUpFundShow(const Shared<GC_Show_TeamClimb_UpFund_Msg>& msg);
  static void DoubleTowerFundActive(const Shared<GC_Active_TeamClimb_UpFund_Msg>& msg);
};

}  // namespace game
