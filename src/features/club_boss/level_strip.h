#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace game::club_boss {

// The shown level between its neighbours; empty beyond the first and the last one.
std::array<std::string, 5> LevelStrip(int32_t shown, int32_t last);

}  // namespace game::club_boss
