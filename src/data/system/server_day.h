#pragma once

#include <chrono>
#include <cstdint>

namespace game {

constexpr int32_t kSaturday = 6, kSunday = 7;
// The date of the game's day, which begins at five on the server's clock face.
std::chrono::local_days ServerDay();
int32_t ServerWeekday();  // of that day, Monday 1 to Sunday 7

// What the server's clock face shows, in milliseconds since midnight.
int64_t ServerTimeOfDay();

}  // namespace game
