#include "data/system/server_day.h"

#include "data/system/system_data_center.h"

namespace game {

std::chrono::local_days ServerDay() {
  constexpr std::chrono::hours kBegins(5);
  return std::chrono::floor<std::chrono::days>(SystemDataCenter::GetRemoteServerDateTime() - kBegins);
}

int32_t ServerWeekday() { return static_cast<int32_t>(std::chrono::weekday(ServerDay()).iso_encoding()); }

int64_t ServerTimeOfDay() {
  const auto now = SystemDataCenter::GetRemoteServerDateTime();
  return (now - std::chrono::floor<std::chrono::days>(now)).count();
}

}  // namespace game
