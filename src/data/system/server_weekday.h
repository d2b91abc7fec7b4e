#pragma once

#include <cstdint>

namespace game {

constexpr int32_t kSaturday = 6, kSunday = 7;
constexpr int32_t kDailyResetHour = 5;  // when modes begin their new day

// Today on the server's clock face, Monday 1 to Sunday 7, for a day that begins at that hour.
int32_t ServerWeekday(int32_t day_begins_at = 0);

}  // namespace game
