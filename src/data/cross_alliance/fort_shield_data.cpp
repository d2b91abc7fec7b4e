/*
 * Keeps the times of the fort shield and derives its status from them, the server's clock and the
 * war's constants. SetStatus needs SetTime before it and an up-to-date activityStartTime in the
 * shared state.
 */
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
  const int64_t last = CrossAllianceDataCenter::State().activityStartTime + constants.holdFastRemainingTime;
  if (shieldState == kRaised) {
    shieldStatus = Opened;
  } else if (shieldState == kNotRaised) {
    shieldStatus = last < now ? ShieldIsClose : Openable;
  } else {
    // Cooling counts only if it finishes in time to raise the shield again. With last = 100 and a
    // cooling time of 30, a shield that ended at 60 is cooling at 70, while one that ended at 80
    // would be ready at 110, too late.
    const bool cools = now < CooledAt() && CooledAt() <= last;
    shieldStatus = cools ? ShieldCoolCD : ShieldTimesNotenough;
  }
  return *this;
}

int64_t FortShieldData::CooledAt() const {
  return lastShieldTime + CrossAllianceDataCenter::Constants().holdFastCoolTime;
}

int64_t FortShieldData::GetShieldMorale() const {
  return CrossAllianceDataCenter::Constants().holdFastMoraleReduce;
}

}  // namespace game
