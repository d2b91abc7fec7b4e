#pragma once

#include <cstdint>
#include <string>

namespace game::MUtils {

// Plain up to 9999; beyond that in the language's thousands, millions or billions, with up to two decimals.
std::string FormatNumber(int64_t number);
inline std::string FormatNumberless(int64_t number) { return FormatNumber(number); }

// The written numeral.
std::string GetUPPERNum(int32_t whatday);

}  // namespace game::MUtils

namespace game::UIUtils {
inline std::string ToItemNum(int64_t count) { return MUtils::FormatNumber(count); }
}  // namespace game::UIUtils
