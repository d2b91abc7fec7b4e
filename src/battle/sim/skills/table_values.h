#pragma once

#include <charconv>
#include <cstdint>
#include <string_view>

#include "battle/sim/tick.h"

namespace game::battle {

// What a change of -100 % or more leaves of a speed or an interval.
inline constexpr float kSmallestFactor = 0.01f;

// Whether a clock that counts in ticks has come to a table time. The margin absorbs float rounding, which
// would otherwise delay 500 ms to the sixteenth tick.
inline bool HasReached(float seconds, float due) { return seconds + 0.001f >= due; }
inline float SecondsOf(int32_t ticks) { return static_cast<float>(ticks) * kTickSeconds; }

// Calls `visit` with each number of a text like "101|102", without allocating. Other entries are skipped.
template <class Visit>
void ForEachId(std::string_view text, Visit visit, char separator = '|') {
  while (!text.empty()) {
    std::string_view entry = text.substr(0, text.find(separator));
    text.remove_prefix(entry.size() + (entry.size() < text.size()));
    while (entry.starts_with(' ')) entry.remove_prefix(1);
    int32_t id = 0;
    if (std::from_chars(entry.data(), entry.data() + entry.size(), id).ec == std::errc()) visit(id);
  }
}

inline int32_t CountId(std::string_view text, int32_t id, char separator = '|') {
  int32_t count = 0;
  const auto tally = [&](int32_t entry) { count += entry == id; };
  ForEachId(text, tally, separator);
  return count;
}

}  // namespace game::battle
