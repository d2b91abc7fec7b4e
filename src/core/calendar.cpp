/*
 * Converts between time stamps, local dates and their texts, and keeps a steady clock whose source
 * can be exchanged. Running times build on SteadyMilliseconds(), which adds a shift to the source;
 * ClockFaceMilliseconds() adds a fixed distance to that, and the recorded stamps are taken from
 * it. Masked times and recorded stamps live in maps shared by all callers.
 */
#include "core/calendar.h"

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <map>

#include "engine/format.h"
#include "engine/text.h"

namespace game {
namespace {

namespace chrono = std::chrono;

int64_t DeviceMilliseconds() { return static_cast<int64_t>(DeviceSeconds() * 1000); }

int64_t (*steady_source)() = DeviceMilliseconds;
int64_t steady_shift = 0;

std::map<std::string, int64_t, std::less<>> recorded_stamps;
std::map<int32_t, std::string> masked_times;  // by their position

// Two digits of "+05:30", so many places behind its sign, as a number with that sign.
int32_t ZonePart(std::string_view zone, size_t behind_sign) {
  // In "-03:30" the hours stand 1 behind the sign and the minutes 4, which gives -3 and -30. Text
  // before the sign is passed over.
  size_t sign = zone.find('+');
  if (sign == zone.npos) sign = zone.find('-');
  if (sign == zone.npos || zone.size() < sign + behind_sign + 2) return 0;
  const int32_t value = ParseNumber<int32_t>(zone.substr(sign + behind_sign, 2)).value_or(0);
  return zone[sign] == '-' ? -value : value;
}

bool IsDaylightSaving(UtcTime at) {
  // Rounded down, so that an instant before 1970 also falls into the second that contains it.
  const std::time_t seconds = chrono::floor<chrono::seconds>(at).time_since_epoch().count();
  std::tm local = {};
  localtime_r(&seconds, &local);
  return local.tm_isdst > 0;
}

// Leaves the middle character to the caller, which cuts the text around a colon. Only digits are
// asked for, so "99:99" counts as well.
bool IsClockTime(std::string_view text) {
  const auto is_digit = [&](size_t i) { return text[i] >= '0' && text[i] <= '9'; };
  return text.size() == 5 && is_digit(0) && is_digit(1) && is_digit(3) && is_digit(4);
}

}  // namespace

void SetSteadyClock(int64_t (*clock)()) {
  // Must be read before the source changes. If it says 5000 and the new clock stands at 200, the
  // shift becomes 4800 and the time goes on from 5000.
  const int64_t now = MUtils::SteadyMilliseconds();
  steady_source = clock ? clock : DeviceMilliseconds;
  steady_shift = now - steady_source();
}

namespace MUtils {

int64_t SteadyMilliseconds() { return steady_source() + steady_shift; }

int64_t ClockFaceMilliseconds() {
  // Fixed at the first call. It stays valid when SetSteadyClock() changes the source, because the
  // steady time itself doesn't jump then.
  static const int64_t ahead = MillisecondsOf(ToLocal(UtcNow())) - SteadyMilliseconds();
  return SteadyMilliseconds() + ahead;
}

// Rounds to the nearest second, so 1700 ms give 2 and the result can be ahead of the clock by up
// to half a second.
int64_t UnixSeconds() { return chrono::round<chrono::seconds>(UtcNow().time_since_epoch()).count(); }

LocalTime LocalTimeOf(int64_t time_stamp) { return ToLocal(UtcTime(chrono::milliseconds(time_stamp))); }

std::string FormatLocalTime(int64_t time_stamp, std::string_view format) {
  return Format(Join("{0:", format, "}"), LocalTimeOf(time_stamp));
}

std::string WriteDateTime(LocalTime time) { return Format("{0:yyyy/MM/dd HH:mm:ss}", time); }

std::optional<LocalTime> ReadDateTime(std::string_view time) {
  int year = 0;
  unsigned month = 0, day = 0, hour = 0, minute = 0, second = 0;
  // All six numbers must be there. Missing zeros, as in "2024/1/05 08:00:00", get through here and
  // fail at the comparison below.
  if (std::sscanf(std::string(time).c_str(), "%4d/%2u/%2u %2u:%2u:%2u", &year, &month, &day, &hour, &minute,
                  &second) != 6)
    return std::nullopt;
  const LocalTime read = chrono::local_days(chrono::year(year) / chrono::month(month) / chrono::day(day)) +
                         chrono::hours(hour) + chrono::minutes(minute) + chrono::seconds(second);
  // What is no date, such as 30 February, is written back differently.
  if (WriteDateTime(read) != time) return std::nullopt;
  return read;
}

std::string ChineseTextOfTicks(int64_t ticks) {
  constexpr int64_t kTicksUntil1970 = 621'355'968'000'000'000, kTicksPerMillisecond = 10'000;
  // No zone is applied. 864,000,000,000 ticks more than kTicksUntil1970 are 86,400,000 ms, which
  // is the start of 2 January 1970.
  const chrono::milliseconds time(ticks / kTicksPerMillisecond - kTicksUntil1970 / kTicksPerMillisecond);
  return Format("{0:yyyy年MM月dd日HH:mm:ss}", LocalTime(time));
}

LocalTime AtTimeOfDay(LocalTime day, int32_t hours, int32_t minutes, int32_t seconds, int32_t milliseconds) {
  // Parts beyond their usual range carry over: 24 hours give midnight of the next day.
  return chrono::floor<chrono::days>(day) + chrono::hours(hours) + chrono::minutes(minutes) +
         chrono::seconds(seconds) + chrono::milliseconds(milliseconds);
}

std::string GetTimeZone(bool withDaylightSaving, UtcTime at) {
  int64_t minutes = ZoneOffset(at).count();
  // In summer a zone at 120 minutes thus gives "+01:00" instead of "+02:00".
  if (!withDaylightSaving && IsDaylightSaving(at)) minutes -= 60;
  // The sign is written apart from the hours, or -30 minutes would lose it with its 0 hours.
  return Format("{0}{1:00}:{2:00}", minutes < 0 ? "-" : "+", std::abs(minutes) / 60, std::abs(minutes) % 60);
}

int32_t GetTimeZoneHour(std::string_view timezone) { return ZonePart(timezone, 1); }
int32_t GetTimeZoneMinute(std::string_view timezone) { return ZonePart(timezone, 4); }

void MaskTimes(std::string& content) {
  // Each round removes the colon it found, so searching from the same place ends. "08:30:15" first
  // becomes "xxxxx:15" and then "xxxxxx15", since the second colon no longer has digits before it.
  for (size_t colon = content.find(':'); colon != content.npos; colon = content.find(':', colon)) {
    const std::string_view text = content;
    if (colon >= 2 && IsClockTime(text.substr(colon - 2, 5))) {
      // Stored before the replacement, because the view looks into `content`. The mask is as long
      // as the time, so later positions still fit the original text. An entry from an earlier call
      // at the same position stays.
      masked_times.emplace(static_cast<int32_t>(LengthOf(text.substr(0, colon - 2))),
                           text.substr(colon - 2, 5));
      content.replace(colon - 2, 5, "xxxxx");
    } else {
      content[colon] = 'x';
    }
  }
}

std::string MaskedTimeAt(int32_t position) {
  const auto found = masked_times.find(position);
  return found == masked_times.end() ? "" : found->second;
}

void RecordTimeStamp(std::string_view timerKey) {
  recorded_stamps[std::string(timerKey)] = ClockFaceMilliseconds();
}

int64_t RecordedTimeStamp(std::string_view timerKey) {
  const auto found = recorded_stamps.find(timerKey);
  return found == recorded_stamps.end() ? -1 : found->second;
}

void ForgetTimeStamp(std::string_view timerKey) { recorded_stamps.erase(std::string(timerKey)); }

void LogTimeSinceLastCall(std::string_view msg) {
  static double lastTime = 0;
  const double now = DeviceSeconds(), deltaTime = now - lastTime;
  // 0 marks the first call, which has nothing to compare with. All callers share `lastTime`,
  // whatever their message.
  if (lastTime != 0 && deltaTime > 0.01) LogInfo(msg, " TimeSpend:", deltaTime);
  lastTime = now;
}

}  // namespace MUtils
}  // namespace game
