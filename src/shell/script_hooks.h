#pragma once

#include <string>

#include "shell/script_entries.h"

namespace game::MUtils {

// "12.50kb/s". A negative count is how scripts start a timer: the result is then its key, with which
// MoudleApplication.OnTick is called after `inTime` seconds.
std::string FormatBytesSpeed(int64_t bytesCount, float inTime);

}  // namespace game::MUtils
