#pragma once

#include <cstdint>
#include <string>

namespace game::MUtils {

// Milliseconds as hours, minutes and seconds; from one day on, as the days that have begun.
std::string GetFormatTime(int64_t time);

}  // namespace game::MUtils
