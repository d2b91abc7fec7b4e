#pragma once

#include <cstdint>
#include <string>

namespace game::MUtils {

// An amount where room is short: 9,320, but 12.3K, 3.2M or 1.5B. It never says more than there is.
std::string FormatNumber(int64_t number);

// The written numeral.
std::string GetUPPERNum(int32_t whatday);

}  // namespace game::MUtils
