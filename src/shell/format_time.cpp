#include "shell/format_time.h"

#include <algorithm>
#include <limits>

#include "core/calendar.h"
#include "core/durations.h"
#include "engine/base/math.h"
#include "engine/text.h"
#include "shell/server_clock.h"
#include "shell/texts.h"

namespace game {

LocalTime ServerDateTime(int64_t timeStamp) {
  return LocalTime(std::chrono::milliseconds(timeStamp) + std::chrono::minutes(ServerZoneMinutes()));
}

std::string TimeLeftText(int64_t milliseconds, TimeLeftForm form) {
  struct Row {
    int64_t days_from;             // milliseconds
    std::string_view days, clock;  // {0} days, then hours, minutes and seconds
  };
  constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
  static constexpr Row kRows[] = {{kNever, "", ""},
                                  {kDay + 1, "ActivityDayLanguage", ""},
                                  {kDay, "Id_General_Day", " {0:00}:{1:00}"},
                                  {kDay, "Id_General_Day", " {0:00}:{1:00}:{2:00}"},
                                  {0, "Id_General_Day", " {0:00}:{1:00}:{2:00}"}};
  if (form == TimeLeftForm::Words) return MUtils::GetFormatTime(milliseconds);
  const Row& row = kRows[static_cast<size_t>(form)];
  const int64_t left = std::max<int64_t>(milliseconds, 0), seconds = left / 1000;
  if (left < row.days_from) return MUtils::ClockText(seconds);
  const int64_t days = left / kDay + (form == TimeLeftForm::BegunDays);
  return Join(days, form == TimeLeftForm::BegunDays ? " " : "", TextOf(row.days)) +
         Format(row.clock, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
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

std::string ClockText(int64_t seconds) { return ClockText(seconds / 3600, seconds / 60 % 60, seconds % 60); }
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

std::string GetFormatTime(int64_t milliseconds) {
  const int64_t seconds = milliseconds / 1000;
  if (seconds >= kDaySeconds)
    return Join((seconds + kDaySeconds - 1) / kDaySeconds, TextOf("Id_General_Day"));
  return Format("{0:00}{1}{2:00}{3}{4:00}{5}", seconds / 3600, TextOf("club_accuse  value6"),
                seconds / 60 % 60, TextOf("club_accuse  value7"), seconds % 60,
                TextOf("club_accuse  value8"));
}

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

std::string GetTime(int64_t timeStamp) {
  return DateText(GetDateTimeByJAVALong(timeStamp), {true, true, true, true, true, true},
                  TextOf("Id_General_Year"), TextOf("Id_General_Month"), TextOf("UPPER_NUM_7"));
}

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
