#include "shell/format_number.h"

#include <cmath>

#include "shell/texts.h"

namespace game::MUtils {

std::string FormatNumber(int64_t number) {
  struct Unit {
    double below, size;
    std::string_view key;
  };
  constexpr Unit kUnits[] = {{1e6, 1e3, "kilo"}, {1e9, 1e6, "million"}, {1e10, 1e9, "billion"}};
  const auto value = static_cast<double>(number);
  if (std::abs(value) < 1e4) return std::to_string(number);
  for (const Unit& unit : kUnits) {
    if (std::abs(value) < unit.below)
      return TextOf(unit.key, std::nearbyint(value / (unit.size / 100)) / 100);
  }
  return TextOf("billion", number / 1'000'000'000);
}

std::string GetUPPERNum(int32_t whatday) { return TextOf(Join("UPPER_NUM_", whatday)); }

}  // namespace game::MUtils
