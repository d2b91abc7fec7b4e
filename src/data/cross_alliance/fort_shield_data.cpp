#include "data/cross_alliance/fort_shield_data.h"

#include "core/deadline.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "tables/rows/cross_alliance.h"

namespace game {

static constexpr int32_t kNotRaised = 0, kRaised = 1;

FortShieldData& FortShieldData::ClearData() { return *this = {}; }

FortShieldData& FortShieldData::SetTime(int64_t shieldStartTime, int32_t shieldState,
                                        int64_t lastShieldTime) {
  return *this = {shieldStartTime, shieldState, lastShieldTime, shieldStatus};
}

FortShieldData& FortShieldData::SetStatus() {
  using enum FortShieldStatus;
  const auto& constants = CrossAllianceDataCenter::Constants();
  const int64_t now = ServerNow();
  const bool is_late =
      CrossAllianceDataCenter::State().activityStartTime + constants.holdFastRemainingTime < now;
  if (shieldState == kRaised) {
    shieldStatus = Opened;
  } else if (shieldState == kNotRaised) {
    shieldStatus = is_late ? ShieldIsClose : Openable;
  } else {
    shieldStatus = ShieldTimesNotenough;
  }
  return *this;
}

int64_t FortShieldData::GetShieldMorale() const {
  return CrossAllianceDataCenter::Constants().holdFastMoraleReduce;
}

}  // namespace game
