#include "core/calendar.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <limits>
#include <map>

#include "core/durations.h"
#include "engine/format.h"
#include "engine/text.h"

namespace game {
namespace {

namespace chrono = std::chrono;

int64_t DeviceMilliseconds() { return static_cast<int64_t>(DeviceSeconds() * 1000); }

int64_t (*steady_source)() = DeviceMilliseconds;
int64_t steady_shift = 0;

std::map<std::string, int64_t, std::less<>> globalTimerDic;
std::map<int32_t, std::string> caught_times;

// Two digits behind the sign of "+05:30", with that sign.
int32_t ZonePart(std::string_view zone, size_t behind_sign) {
  size_t sign = zone.find('+');
  if (sign == zone.npos) sign = zone.find('-');
  if (sign == zone.npos || zone.size() < sign + behind_sign + 2) return 0;
  const int32_t value = ParseNumber<int32_t>(zone.substr(sign + behind_sign, 2)).value_or(0);
  return zone[sign] == '-' ? -value : value;
}

bool IsDaylightSaving(UtcTime at) {
  const std::time_t seconds = chrono::floor<chrono::seconds>(at).time_since_epoch().count();
  std::tm local = {};
  localtime_r(&seconds, &local);
  return local.tm_isdst > 0;
}

bool IsClockTime(std::string_view text) {
  const auto is_digit = [&](size_t i) { return text[i] >= '0' && text[i] <= '9'; };
  return text.size() == 5 && is_digit(0) && is_digit(1) && is_digit(3) && is_digit(4);
}

}  // namespace

void SetSteadyClock(int64_t (*clock)()) {
  const int64_t now = MUtils::GetUtcDateTimeJAVALong();
  steady_source = clock ? clock : DeviceMilliseconds;
  steady_shift = now - steady_source();
}

namespace MUtils {

int64_t GetUtcDateTimeJAVALong() { return steady_source() + steady_shift; }

int64_t GetLocalDateTimeJAVALong() {
  static const int64_t ahead = GetTimeByDateTime(ToLocal(UtcNow())) - GetUtcDateTimeJAVALong();
  return GetUtcDateTimeJAVALong() + ahead;
}

int64_t GetTimeStamp() { return chrono::round<chrono::seconds>(UtcNow().time_since_epoch()).count(); }

LocalTime GetDateTimeByJAVALong(int64_t javaTime) { return ToLocal(UtcTime(chrono::milliseconds(javaTime))); }

std::string GetTimeStringByJAVALong(int64_t javaTime, std::string_view format) {
  return Format(Join("{0:", format, "}"), GetDateTimeByJAVALong(javaTime));
}

std::string GetTimeStringByCSHARP(LocalTime time) { return Format("{0:yyyy/MM/dd HH:mm:ss}", time); }

std::optional<LocalTime> GetDateTimeByString(std::string_view time) {
  int year = 0;
  unsigned month = 0, day = 0, hour = 0, minute = 0, second = 0;
  if (std::sscanf(std::string(time).c_str(), "%4d/%2u/%2u %2u:%2u:%2u", &year, &month, &day, &hour, &minute,
                  &second) != 6)
    return std::nullopt;
  const LocalTime read = chrono::local_days(chrono::year(year) / chrono::month(month) / chrono::day(day)) +
                         chrono::hours(hour) + chrono::minutes(minute) + chrono::seconds(second);
  // What is no date, such as 30 February, is written back differently.
  if (GetTimeStringByCSHARP(read) != time) return std::nullopt;
  return read;
}

std::string GetDateTimeString(int64_t t) {
  constexpr int64_t kEpochTick = 621'355'968'000'000'000, kTicksPerMillisecond = 10'000;
  const chrono::milliseconds time(t / kTicksPerMillisecond - kEpochTick / kTicksPerMillisecond);
  return Format("{0:yyyy年MM月dd日HH:mm:ss}", LocalTime(time));
}

int64_t GetCurrentTimeZeroTime(int64_t curTime) {
  return chrono::milliseconds(chrono::floor<chrono::days>(chrono::milliseconds(curTime))).count();
}

LocalTime ChangeTime(LocalTime dateTime, int32_t hours, int32_t minutes, int32_t seconds,
                     int32_t milliseconds) {
  return chrono::floor<chrono::days>(dateTime) + chrono::hours(hours) + chrono::minutes(minutes) +
         chrono::seconds(seconds) + chrono::milliseconds(milliseconds);
}

int32_t GetTimeDurationCompareNow(int64_t javaTime, EmTimeType type) {
  const int64_t unit = type == EmTimeType::DAY ? kDay : type == EmTimeType::HOUR ? kHour : 60'000;
  const int64_t count = std::abs((UtcNow().time_since_epoch().count() - javaTime) / unit);
  return static_cast<int32_t>(std::min<int64_t>(count, std::numeric_limits<int32_t>::max()));
}

std::string GetTimeZone(bool withDaylightSaving, UtcTime at) {
  int64_t minutes = ZoneOffset(at).count();
  if (!withDaylightSaving && IsDaylightSaving(at)) minutes -= 60;
  return Format("{0}{1:00}:{2:00}", minutes < 0 ? "-" : "+", std::abs(minutes) / 60, std::abs(minutes) % 60);
}

int32_t GetTimeZoneHour(std::string_view timezone) { return ZonePart(timezone, 1); }
int32_t GetTimeZoneMinute(std::string_view timezone) { return ZonePart(timezone, 4); }

void CatchTimeStr(std::string& content) {
  for (size_t colon = content.find(':'); colon != content.npos; colon = content.find(':', colon)) {
    const std::string_view text = content;
    if (colon >= 2 && IsClockTime(text.substr(colon - 2, 5))) {
      caught_times.emplace(static_cast<int32_t>(LengthOf(text.substr(0, colon - 2))),
                           text.substr(colon - 2, 5));
      content.replace(colon - 2, 5, "xxxxx");
    } else {
      content[colon] = 'x';
    }
  }
}

std::string ChinaTimeStr(int32_t position) {
  const auto found = caught_times.find(position);
  return found == caught_times.end() ? "" : found->second;
}

void RecordTimeStamp(std::string_view timerKey) {
  globalTimerDic[std::string(timerKey)] = GetLocalDateTimeJAVALong();
}

int64_t GetTimeStamp(std::string_view timerKey) {
  const auto found = globalTimerDic.find(timerKey);
  return found == globalTimerDic.end() ? -1 : found->second;
}

void EaseTimeStamp(std::string_view timerKey) { globalTimerDic.erase(std::string(timerKey)); }

void PrintTimeSpend(std::string_view msg) {
  static double lastTime = 0;
  const double now = DeviceSeconds(), deltaTime = now - lastTime;
  if (lastTime != 0 && deltaTime > 0.01) LogInfo(msg, " TimeSpend:", deltaTime);
  lastTime = now;
}

}  // namespace MUtils
}  // namespace game
