#pragma once

#include <chrono>
#include <cstdint>

namespace game {

// Points in time of the calendar. They are types of their own, so that universal and local time never mix.
using UtcTime = std::chrono::sys_time<std::chrono::milliseconds>;
using LocalTime = std::chrono::local_time<std::chrono::milliseconds>;

UtcTime UtcNow();
// How far local time is ahead at that instant, daylight saving included.
std::chrono::minutes ZoneOffset(UtcTime at);
inline LocalTime ToLocal(UtcTime time) { return LocalTime(time.time_since_epoch() + ZoneOffset(time)); }

// Seconds since the device was started. Never steps back and goes on while the device sleeps.
double DeviceSeconds();

}  // namespace game
