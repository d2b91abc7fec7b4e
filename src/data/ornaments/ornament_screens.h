#pragma once

#include "protocol/ornament.h"

// What the ornament answers tell open screens, each through its ScreenSlot.
namespace game {

class OrnamentGrowthScreen {
 public:
  virtual ~OrnamentGrowthScreen() = default;
  virtual void StrengthSuccess() {}
  virtual void OrnamentRefineRaised(const Shared<OrnamentsInfo>& /*oldData*/,
                                    const Shared<OrnamentsInfo>& /*newData*/) {}
};

// The list of players to raid.
class OrnamentRivalsScreen {
 public:
  virtual ~OrnamentRivalsScreen() = default;
  virtual void UpdateGridUI(const Shared<GC_Grab_RoleInfoList_Msg>& /*msg*/) {}
};

// The page that raids by itself until a set of chips is complete.
class AutoGrabScreen {
 public:
  static constexpr int32_t kWaitsForRivals = 2, kWaitsForResult = 3;
  virtual ~AutoGrabScreen() = default;
  virtual int32_t autoStep() = 0;
  virtual void SetAutoGrabRoleInfoList(const Shared<GC_Grab_RoleInfoList_Msg>& msg) = 0;
  virtual void SetAutoGrabResult(const Shared<GC_Grab_Result_Msg>& msg) = 0;
};

}  // namespace game
