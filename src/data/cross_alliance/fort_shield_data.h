#pragma once

#include <cstdint>

namespace game {

enum class FortShieldStatus : int32_t {
  ShieldIsClose = -3,         // too late in the war
  ShieldCoolCD = -2,          // it has fallen, and can be raised again after a while
  ShieldTimesNotenough = -1,  // it was raised already, and won't be again in this war
  Openable = 1,
  Opened = 2,
  Opendisable = 3,  // not known yet
};

// The shield over the player's forts. Its status is that of the last answer: time does not change it.
struct FortShieldData {
  FortShieldData& ClearData();
  FortShieldData& SetTime(int64_t shieldStartTime, int32_t shieldState, int64_t lastShieldTime);
  FortShieldData& SetStatus();
  FortShieldStatus GetShieldStatus() const { return shieldStatus; }
  int64_t CooledAt() const;         // when it can be raised again
  int64_t GetShieldMorale() const;  // what it takes off the penalty for low morale

  int64_t shieldStartTime = 0;
  int32_t shieldState = 0;     // 0 not raised, 1 raised, otherwise ended
  int64_t lastShieldTime = 0;  // when the last one ended
  FortShieldStatus shieldStatus = FortShieldStatus::Opendisable;
};

}  // namespace game
