#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/clock.h"

namespace game {

// Replaces the steady clock, in milliseconds, for runs whose frames are simulated; null is the device's.
// The time goes on from where it stands.
void SetSteadyClock(int64_t (*clock)());

enum class EmTimeType : int32_t { DAY, HOUR, MINUTE };

// Time stamps are milliseconds since 1970, universal time. The server's clock is in shell/server_clock.h.
namespace MUtils {

// The steady clock in milliseconds, from an arbitrary start: despite its name no calendar time.
int64_t GetUtcDateTimeJAVALong();
// Milliseconds since 1970 on the device's clock face. Read once and then advanced by the steady clock, so
// that a changed date or daylight saving does not move a running count-down.
int64_t GetLocalDateTimeJAVALong();
int64_t GetTimeStamp();  // now, in seconds since 1970

inline int64_t GetTimeByDateTime(LocalTime time) { return time.time_since_epoch().count(); }
LocalTime GetDateTimeByJAVALong(int64_t javaTime);  // in the device's zone at that instant
std::string GetTimeStringByJAVALong(int64_t javaTime, std::string_view format);
// "yyyy/MM/dd HH:mm:ss", written and read.
std::string GetTimeStringByCSHARP(LocalTime time);
std::optional<LocalTime> GetDateTimeByString(std::string_view time);
// `t` counts steps of 100 ns since the year 1.
std::string GetDateTimeString(int64_t t);

int64_t GetCurrentTimeZeroTime(int64_t curTime);  // the start of its universal day
LocalTime ChangeTime(LocalTime dateTime, int32_t hours, int32_t minutes, int32_t seconds,
                     int32_t milliseconds);
// Whole units between now and the time stamp, in either direction.
int32_t GetTimeDurationCompareNow(int64_t javaTime, EmTimeType type);

// The device's offset from universal time, as "+08:00".
std::string GetTimeZone(bool withDaylightSaving, UtcTime at = UtcNow());
// The parts of such a text, both with its sign; 0 for what is no offset.
int32_t GetTimeZoneHour(std::string_view timezone);
int32_t GetTimeZoneMinute(std::string_view timezone);

// Frees a text of colons, for whoever cuts it at them: each "hh:mm" becomes "xxxxx", any other colon "x".
// ChinaTimeStr returns the first time that was caught at a position, in UTF-16 units.
void CatchTimeStr(std::string& content);
std::string ChinaTimeStr(int32_t position);

// Named readings of GetLocalDateTimeJAVALong.
void RecordTimeStamp(std::string_view timerKey);
int64_t GetTimeStamp(std::string_view timerKey);  // -1 without one
void EaseTimeStamp(std::string_view timerKey);    // forgets it

// Logs the time since its last call, if that is more than 10 ms.
void PrintTimeSpend(std::string_view msg);

}  // namespace MUtils
}  // namespace game
