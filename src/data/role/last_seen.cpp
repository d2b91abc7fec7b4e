/*
 * Words a span of time as days, hours or minutes, dropping the remainder; max_days caps only the
 * days.
 */
#include "data/role/last_seen.h"

#include <algorithm>

#include "core/durations.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {

// A span of 25 hours reads as 1 day, and 59 seconds as 0 minutes.
std::string LastSeenText(int64_t age, int64_t max_days) {
  if (age >= kDay) return TextOf("Club_Offline_{0}days_Before", std::min(age / kDay, max_days));
  return age >= kHour ? TextOf("Club_Offline_{0}hours_Before", age / kHour)
                      : TextOf("Club_Offline_{0}minutes_Before", age / 60'000);
}

std::string LastSeenInList(int64_t age) {
  return LastSeenText(age, StaticDataCenter::GetConstVO()->friendMaxLastLoginDay);
}

}  // namespace game
