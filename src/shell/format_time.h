#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/clock.h"

namespace game {

// A time stamp on the server's clock face.
LocalTime ServerDateTime(int64_t timeStamp);

// What is left of a time, or how long it lasts: "2d 03:04", and below one day "03:04:05", whichever form is
// asked for.
enum class TimeLeftForm {
  Clock,
  BegunDays,
  DaysHoursMinutes,
  DaysClock,
  AlwaysDaysClock,
  Words,
};
std::string TimeLeftText(int64_t milliseconds, TimeLeftForm form = TimeLeftForm::Clock);

namespace MUtils {

std::string ClockText(int64_t hours, int64_t minutes, int64_t seconds);  // as 01:02:03
std::string ClockText(int64_t seconds);                                  // as TimeLeftText
inline std::string GetHourMinuteSecondString(int64_t milliseconds) { return ClockText(milliseconds / 1000); }
inline std::string GetHourMinuteSecond(int32_t milliseconds) { return ClockText(milliseconds / 1000); }
inline std::string GetHourMinuteSecondByWipeOutThier(int64_t milliseconds) {
  return ClockText(milliseconds / 1000);
}
std::string GetTimeString(float seconds);
std::string GetHourMinSecond(int32_t seconds);     // starts again every day
std::string GetDayHourMinSecond(int32_t seconds);  // as 01day02:03:04

// As 62:03. An integer counts milliseconds, a float seconds.
std::string GetMinuteSecondString(int64_t milliseconds);
std::string GetMinuteSecondString(std::floating_point auto seconds) {
  return GetMinuteSecondString(static_cast<int64_t>(seconds) * 1000);
}

// With the language's words. GetHour leaves whole days out.
std::string GetDayHour(int32_t seconds);
std::string GetDay(int32_t seconds);
std::string GetHour(int32_t seconds);
std::string GetFormatTime(int64_t milliseconds);

// How long ago, in the largest whole unit. Below a minute GetTimePass is empty.
std::string GetTimeDescription(int64_t milliseconds);
std::string GetTimePass(int64_t milliseconds);
std::string GetTimeDesc(int32_t createtime);  // since this server time, in seconds

// A time stamp's date and time in the device's zone, as MomentText writes them.
std::string GetTime(int64_t timeStamp);
// The chosen parts of it in the server's zone. `customSplit` follows year and month in place of their words.
std::string GetTimeFormat(int64_t timeStamp, bool y = true, bool m = true, bool d = true, bool h = true,
                          bool mi = true, bool s = true, std::string_view customSplit = {});
// Here `customSplit1` follows the day.
std::string GetTimeFormats(int64_t timeStamp, bool y, bool m, bool d, bool h, bool mi, bool s,
                           std::string_view customSplit, std::string_view customSplit1);
// Here slashes and a blank stand for the words.
std::string GetTimeFormatWithXiegang(int64_t timeStamp, bool y = true, bool m = true, bool d = true,
                                     bool h = true, bool mi = true, bool s = true,
                                     std::string_view customSplit = {});

// "H:M" of the server's zone as the device's clock shows it; any other text is returned unchanged.
std::string ConvertTimeForCurrentTimeZone(std::string_view utcTime);
// Times within a sentence stay the server's.
inline std::string ConvertTimeStrToLocalTimeStr(std::string fullContent) { return fullContent; }

}  // namespace MUtils
}  // namespace game
