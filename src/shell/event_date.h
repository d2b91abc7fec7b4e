#pragma once

#include <cstdint>
#include <string>

#include "shell/format_time.h"

namespace game {

// When something for a limited time begins or ends: month, day, hour and minute.
inline std::string EventDate(int64_t time) {
  return MUtils::GetTimeFormatWithXiegang(time, false, true, true, true, true, false);
}

}  // namespace game
