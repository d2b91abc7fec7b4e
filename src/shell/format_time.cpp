#include "shell/format_time.h"

#include "shell/texts.h"

namespace game::MUtils {

std::string GetFormatTime(int64_t time) {
  constexpr int64_t kDay = 86400;
  const int64_t seconds = time / 1000;
  if (seconds >= kDay) return Join((seconds + kDay - 1) / kDay, TextOf("Id_General_Day"));
  return Format("{0:00}{1}{2:00}{3}{4:00}{5}", seconds / 3600, TextOf("club_accuse  value6"),
                seconds / 60 % 60, TextOf("club_accuse  value7"), seconds % 60,
                TextOf("club_accuse  value8"));
}

std::string ClockText(int64_t hours, int64_t minutes, int64_t seconds) {
  return Format("{0:00}:{1:00}:{2:00}", hours, minutes, seconds);
}

std::string ClockText(int64_t seconds) { return ClockText(seconds / 3600, seconds / 60 % 60, seconds % 60); }

}  // namespace game::MUtils
