#pragma once

#include <cstdint>

namespace game {

inline constexpr int64_t kHour = 3'600'000, kDay = 24 * kHour;  // milliseconds

}  // namespace game
