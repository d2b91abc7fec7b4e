/*
 * Finds the date, weekday and remaining time of a game day that starts some hours after midnight
 * on the server's clock face. The start hour is subtracted before rounding down to a date, so
 * 04:00 on Monday is still Sunday.
 */
#include "data/system/server_day.h"

#include "core/deadline.h"
#include "data/system/system_data_center.h"
#include "shell/format_time.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {

// Questions may be silenced for the day before the tables are there.
static std::chrono::hours Begins() {
  constexpr int32_t kUsual = 5;
  const auto constants = StaticDataCenter::GetConstVO();
  return std::chrono::hours(constants ? constants->refreshTime : kUsual);
}

std::chrono::local_days ServerDay() { return ServerDayAt(ServerNow()); }
std::chrono::local_days ServerDayAt(int64_t server_time) {
  return std::chrono::floor<std::chrono::days>(ServerDateTime(server_time) - Begins());
}

std::chrono::milliseconds TimeToNextDay() {
  // The start hour goes back on to get a clock time: at 04:00 one hour is left, at 05:00 exactly
  // 24.
  return ServerDay() + std::chrono::days(1) + Begins() - ServerDateTime(ServerNow());
}

int32_t ServerWeekday() { return static_cast<int32_t>(std::chrono::weekday(ServerDay()).iso_encoding()); }

int64_t ServerTimeOfDay() {
  const auto now = SystemDataCenter::GetRemoteServerDateTime();
  return (now - std::chrono::floor<std::chrono::days>(now)).count();
}

}  // namespace game
