/*
 * Shifts the server's clock face back before taking the weekday: with 5, Monday at 04:00 gives 7.
 */
#include "data/system/server_weekday.h"

#include "data/system/system_data_center.h"

namespace game {

int32_t ServerWeekday(int32_t day_begins_at) {
  const LocalTime time = SystemDataCenter::GetRemoteServerDateTime() - std::chrono::hours(day_begins_at);
  return static_cast<int32_t>(
      std::chrono::weekday(std::chrono::floor<std::chrono::days>(time)).iso_encoding());
}

}  // namespace game
