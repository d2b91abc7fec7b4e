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

// Dates of the device and its steady clock; the server's clock is in core/deadline.h. Time stamps are
// milliseconds since 1970, universal time.
namespace MUtils {

// The steady clock, which counts from an arbitrary start and never jumps.
int64_t SteadyMilliseconds();
// Milliseconds since 1970 as the device's clock shows them, in local time. Read once and then advanced by the
// steady clock, so that a changed date or daylight saving does not move a running count-down.
int64_t ClockFaceMilliseconds();
int64_t UnixSeconds();  // now, in seconds since 1970

inline int64_t MillisecondsOf(LocalTime time) { return time.time_since_epoch().count(); }
LocalTime LocalTimeOf(int64_t time_stamp);  // in the device's zone at that instant
std::string FormatLocalTime(int64_t time_stamp, std::string_view format);
// "yyyy/MM/dd HH:mm:ss", written and read.
std::string WriteDateTime(LocalTime time);
std::optional<LocalTime> ReadDateTime(std::string_view time);
// Such as "2024年01月01日08:30:00". `ticks` are steps of 100 ns since the year 1.
std::string ChineseTextOfTicks(int64_t ticks);

// The same day at another time.
LocalTime AtTimeOfDay(LocalTime day, int32_t hours, int32_t minutes, int32_t seconds, int32_t milliseconds);

// The device's offset from universal time, as "+08:00".
std::string GetTimeZone(bool withDaylightSaving, UtcTime at = UtcNow());
// The parts of such a text, both with its sign; 0 for what is no offset.
int32_t GetTimeZoneHour(std::string_view timezone);
int32_t GetTimeZoneMinute(std::string_view timezone);

// For a text that is going to be cut at its colons: each "hh:mm" becomes "xxxxx", any other colon "x".
void MaskTimes(std::string& content);
// The time that MaskTimes first replaced at this position, which counts UTF-16 units; empty if none.
std::string MaskedTimeAt(int32_t position);

// Keeps what ClockFaceMilliseconds() says now, under a name.
void RecordTimeStamp(std::string_view timerKey);
int64_t RecordedTimeStamp(std::string_view timerKey);  // -1 without one
void ForgetTimeStamp(std::string_view timerKey);

// Logs the time since its last call, if that is more than 10 ms.
void LogTimeSinceLastCall(std::string_view msg);

}  // namespace MUtils
}  // namespace game
