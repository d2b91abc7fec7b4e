#pragma once

#include <cstdint>
#include <string>

#include "engine/clock.h"

namespace game {

// A time stamp on the server's clock face.
LocalTime ServerDateTime(int64_t timeStamp);

// What is left of a time, or how long it lasts: "2d 03:04", and below one day "03:04:05".
std::string TimeLeftText(int64_t milliseconds);

namespace MUtils {

std::string ClockText(int64_t hours, int64_t minutes, int64_t seconds);  // as 01:02:03
std::string ClockText(int64_t seconds);                                  // as TimeLeftText

// How long ago, in the largest whole unit. Below a minute GetTimePass is empty.
std::string GetTimeDescription(int64_t milliseconds);
std::string GetTimePass(int64_t milliseconds);
std::string GetTimeDesc(int32_t createtime);  // since this server time, in seconds

// A time stamp's date and time in the device's zone, as MomentText writes them.
std::string GetTime(int64_t timeStamp);

}  // namespace MUtils
}  // namespace game
