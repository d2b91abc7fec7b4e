#include "shell/format_time.h"

#include <algorithm>

#include "core/calendar.h"
#include "core/durations.h"
#include "engine/base/math.h"
#include "engine/text.h"
#include "shell/event_date.h"
#include "shell/server_clock.h"
#include "shell/text_view.h"
#include "shell/texts.h"

namespace game {

LocalTime ServerDateTime(int64_t timeStamp) {
  return LocalTime(std::chrono::milliseconds(timeStamp) + std::chrono::minutes(ServerZoneMinutes()));
}

std::string TimeLeftText(int64_t milliseconds, TimeLeftForm) {
  const int64_t seconds = std::max<int64_t>(milliseconds, 0) / 1000;
  const int64_t hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
  if (milliseconds < kDay) return MUtils::ClockText(hours, minutes, seconds % 60);
  return Format(ViewOfText("Time_DaysLeft"), milliseconds / kDay, hours, minutes);
}

namespace MUtils {
namespace {

constexpr int64_t kMinuteSeconds = 60, kHourSeconds = 3600, kDaySeconds = 86400;

struct AgoKeys {
  std::string_view moment, minutes, hours, days;
};

std::string Ago(int64_t seconds, const AgoKeys& keys) {
  if (seconds >= kDaySeconds) return TextOf(keys.days, seconds / kDaySeconds);
  if (seconds >= kHourSeconds) return TextOf(keys.hours, seconds / kHourSeconds);
  if (seconds >= kMinuteSeconds) return TextOf(keys.minutes, seconds / kMinuteSeconds);
  return TextOf(keys.moment);
}

struct DateParts {
  bool year, month, day, hour, minute, second;
};

std::string DateText(LocalTime time, DateParts parts, std::string_view after_year,
                     std::string_view after_month, std::string_view after_day) {
  std::string text;
  if (parts.year) text += Format("{0:yyyy}{1}", time, after_year);
  if (parts.month) text += Format("{0:MM}{1}", time, after_month);
  if (parts.day) text += Format("{0:dd}{1}", time, after_day);
  if (parts.hour) text += Format("{0:HH}", time);
  if (parts.minute) text += Format(":{0:mm}", time);
  if (parts.second) text += Format(":{0:ss}", time);
  return text;
}

}  // namespace

std::string ClockText(int64_t hours, int64_t minutes, int64_t seconds) {
  return Format("{0:00}:{1:00}:{2:00}", hours, minutes, seconds);
}

std::string ClockText(int64_t seconds) { return TimeLeftText(seconds * 1000); }
std::string GetTimeString(float seconds) { return ClockText(TruncTo<int32_t>(seconds)); }
std::string GetHourMinSecond(int32_t seconds) { return ClockText(seconds % kDaySeconds); }

std::string GetDayHourMinSecond(int32_t seconds) {
  return Format("{0:D2}day{1}", seconds / kDaySeconds, GetHourMinSecond(seconds));
}

std::string GetMinuteSecondString(int64_t milliseconds) {
  return Format("{0:00}:{1:00}", milliseconds / 60'000, milliseconds / 1000 % 60);
}

std::string GetDayHour(int32_t seconds) {
  return TextOf("TimeFormat_Day_Hour", seconds / kDaySeconds, seconds / kHourSeconds % 24);
}
std::string GetDay(int32_t seconds) { return TextOf("TimeFormat_Day", seconds / kDaySeconds); }
std::string GetHour(int32_t seconds) { return TextOf("TimeFormat_Hour", seconds / kHourSeconds % 24); }

std::string GetFormatTime(int64_t milliseconds) { return TimeLeftText(milliseconds); }

std::string GetTimeDescription(int64_t milliseconds) {
  return Ago(milliseconds / 1000, {"MAIL_TIME_SECOND", "interfaceId74", "interfaceId75", "interfaceId76"});
}

std::string GetTimePass(int64_t milliseconds) {
  return Ago(milliseconds / 1000,
             {"", "Mineral_ReportTimeMin", "Mineral_ReportTimeHour", "Mineral_ReportTimeDay"});
}

std::string GetTimeDesc(int32_t createtime) {
  return Ago(ServerNow() / 1000 - createtime,
             {"MAIL_TIME_SECOND", "MAIL_TIME_MINUTE", "MAIL_TIME_HOUR", "MAIL_TIME_DAY"});
}

std::string GetTime(int64_t timeStamp) { return MomentText(GetDateTimeByJAVALong(timeStamp)); }

std::string GetTimeFormat(int64_t timeStamp, bool y, bool m, bool d, bool h, bool mi, bool s,
                          std::string_view customSplit) {
  return GetTimeFormats(timeStamp, y, m, d, h, mi, s, customSplit, "");
}

std::string GetTimeFormats(int64_t timeStamp, bool y, bool m, bool d, bool h, bool mi, bool s,
                           std::string_view customSplit, std::string_view customSplit1) {
  const LocalTime time = ServerDateTime(timeStamp);
  if (customSplit.empty())
    return DateText(time, {y, m, d, h, mi, s}, TextOf("year"), TextOf("moon"), TextOf("day"));
  return DateText(time, {y, m, d, h, mi, s}, customSplit, customSplit, customSplit1);
}

std::string GetTimeFormatWithXiegang(int64_t timeStamp, bool y, bool m, bool d, bool h, bool mi, bool s,
                                     std::string_view customSplit) {
  if (customSplit.empty()) return GetTimeFormats(timeStamp, y, m, d, h, mi, s, "/", " ");
  return GetTimeFormats(timeStamp, y, m, d, h, mi, s, customSplit, "");
}

std::string ConvertTimeForCurrentTimeZone(std::string_view utcTime) {
  const size_t colon = utcTime.find(':');
  if (colon == utcTime.npos) return std::string(utcTime);
  const auto hours = ParseNumber<int32_t>(utcTime.substr(0, colon));
  const auto minutes = ParseNumber<int32_t>(utcTime.substr(colon + 1));
  if (!hours || !minutes) return std::string(utcTime);
  const std::chrono::minutes time(60 * int64_t{*hours} + *minutes - ServerZoneMinutes());
  return Format("{0:HH:mm}", LocalTime(time % std::chrono::days(1) + ZoneOffset(UtcNow())));
}

}  // namespace MUtils
}  // namespace game
