/*
 * Turns time stamps and durations into text. Durations go through TimeLeftText as a countdown or
 * through Ago as a single unit, and time stamps are shifted to a zone before they are worded. Most
 * inputs are milliseconds, but Ago, ClockText and createtime count in seconds.
 */
#include "shell/format_time.h"

#include <algorithm>

#include "core/calendar.h"
#include "core/durations.h"
#include "engine/base/math.h"
#include "shell/event_date.h"
#include "shell/server_clock.h"
#include "shell/text_view.h"
#include "shell/texts.h"

namespace game {

LocalTime ServerDateTime(int64_t timeStamp) {
  return LocalTime(std::chrono::milliseconds(timeStamp) + std::chrono::minutes(ServerZoneMinutes()));
}

std::string TimeLeftText(int64_t milliseconds) {
  // A time that has run out shows as zero, and part of a second is cut: 59,999 ms reads 00:00:59.
  const int64_t seconds = std::max<int64_t>(milliseconds, 0) / 1000;
  const int64_t hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  if (milliseconds < kDay) return MUtils::ClockText(hours, minutes, seconds % 60);
  // 183,840,000 ms are 183,840 s, or 51 whole hours: 2 days, 3 hours (51 % 24) and 4 minutes.
  // Seconds are left out.
  return Format(ViewOfText("Time_DaysLeft"), milliseconds / kDay, hours, minutes);
}

namespace MUtils {
namespace {

constexpr int64_t kMinuteSeconds = 60, kHourSeconds = 3600, kDaySeconds = 86400;

struct AgoKeys {
  std::string_view moment, minutes, hours, days;
};

// The checks must run from the largest unit down. The rest is cut, so 7,199 s count as 1 hour, and
// a negative age falls through to the moment text.
std::string Ago(int64_t seconds, const AgoKeys& keys) {
  if (seconds >= kDaySeconds) return TextOf(keys.days, seconds / kDaySeconds);
  if (seconds >= kHourSeconds) return TextOf(keys.hours, seconds / kHourSeconds);
  if (seconds >= kMinuteSeconds) return TextOf(keys.minutes, seconds / kMinuteSeconds);
  return TextOf(keys.moment);
}

}  // namespace

std::string ClockText(int64_t hours, int64_t minutes, int64_t seconds) {
  return Format("{0:00}:{1:00}:{2:00}", hours, minutes, seconds);
}

// From one day on this switches to the form with days, so 90,000 s read as 1 day and 1 hour.
std::string ClockText(int64_t seconds) { return TimeLeftText(seconds * 1000); }

std::string GetTimeDescription(int64_t milliseconds) {
  return Ago(milliseconds / 1000, {"MAIL_TIME_SECOND", "interfaceId74", "interfaceId75", "interfaceId76"});
}

std::string GetTimePass(int64_t milliseconds) {
  return Ago(milliseconds / 1000,
             {"", "Mineral_ReportTimeMin", "Mineral_ReportTimeHour", "Mineral_ReportTimeDay"});
}

std::string GetTimeDesc(int32_t createtime) {
  // The server's clock is in milliseconds and createtime in seconds, hence the division before
  // subtracting.
  return Ago(ServerNow() / 1000 - createtime,
             {"MAIL_TIME_SECOND", "MAIL_TIME_MINUTE", "MAIL_TIME_HOUR", "MAIL_TIME_DAY"});
}

std::string GetTime(int64_t timeStamp) { return MomentText(LocalTimeOf(timeStamp)); }

}  // namespace MUtils
}  // namespace game
