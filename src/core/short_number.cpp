#include "core/short_number.h"

#include "engine/format.h"

namespace game {

std::string ShortNumber(int64_t number) {
  constexpr int64_t kPlain = 10000;
  constexpr std::pair<int64_t, std::string_view> kUnits[] = {
      {1000000000, "{0:0.#}B"}, {1000000, "{0:0.#}M"}, {1000, "{0:0.#}K"}};
  if (number < kPlain) return Format("{0:N0}", number);
  const auto* unit = kUnits;
  while (number < unit->first) ++unit;
  // Cut, not rounded: nobody has more than it says.
  return Format(unit->second, static_cast<double>(number / (unit->first / 10)) / 10);
}

}  // namespace game
