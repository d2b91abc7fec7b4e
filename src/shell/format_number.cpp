/*
 * Shortens large amounts to one decimal and a unit, and looks up written numerals.
 */
#include "shell/format_number.h"

#include <utility>

#include "shell/texts.h"

namespace game::MUtils {

std::string FormatNumber(int64_t number) {
  constexpr int64_t kShortFrom = 10'000;
  constexpr std::pair<int64_t, std::string_view> kUnits[] = {
      {1'000'000'000, "billion"}, {1'000'000, "million"}, {1'000, "kilo"}};
  if (number > -kShortFrom && number < kShortFrom) return Format("{0:N0}", number);
  for (const auto& [size, key] : kUnits) {
    // Units are tried from the largest. For 12,399 that is kilo: 12,399 / 100 is 123 in whole
    // numbers, shown as 12.3. Dividing by 10 only afterwards cuts the decimal instead of rounding
    // it.
    if (number / size != 0) return TextOf(key, static_cast<double>(number / (size / 10)) / 10);
  }
  return {};
}

std::string GetUPPERNum(int32_t whatday) { return TextOf(Join("UPPER_NUM_", whatday)); }

}  // namespace game::MUtils
