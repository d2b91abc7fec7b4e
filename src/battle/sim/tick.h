#pragma once

#include <cstdint>

namespace game::battle {

inline constexpr int32_t kTicksPerSecond = 30;
inline constexpr float kTickSeconds = 1.0f / kTicksPerSecond;

// The first tick at or after this many milliseconds.
constexpr int32_t TicksOfMilliseconds(int64_t milliseconds) {
  return static_cast<int32_t>((milliseconds * kTicksPerSecond + 999) / 1000);
}

}  // namespace game::battle
