#pragma once

#include <cstdint>
#include <string>

namespace game::MUtils {

// Milliseconds as hours, minutes and seconds; from one day on, as the days that have begun.
std::string GetFormatTime(int64_t time);

// As 01:02:03; the hours may pass 24.
std::string ClockText(int64_t hours, int64_t minutes, int64_t seconds);
std::string ClockText(int64_t seconds);

}  // namespace game::MUtils
