#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace game::battle {

template <class T>
constexpr T Saturate(int64_t value) {
  return static_cast<T>(
      std::clamp<int64_t>(value, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
}

// Adds to a counter of 16 or 32 bits, which stops at its limits.
template <class T>
constexpr void CountUp(T& counter, int64_t amount = 1) {
  counter = Saturate<T>(counter + amount);
}

}  // namespace game::battle
