/*
 * Builds five level texts around the shown level: with 1 shown of 10, the first two stay empty and
 * the others are 1, 2, 3.
 */
#include "features/club_boss/level_strip.h"

#include "shell/texts.h"

namespace game::club_boss {

std::array<std::string, 5> LevelStrip(int32_t shown, int32_t last) {
  std::array<std::string, 5> strip;
  constexpr int32_t kMiddle = 2;
  for (int32_t i = 0; i < std::ssize(strip); ++i) {
    const int32_t level = shown - kMiddle + i;
    if (level >= 1 && level <= last) strip[i] = TextOf(i == kMiddle ? "Level_Short" : "Level_Cell", level);
  }
  return strip;
}

}  // namespace game::club_boss
