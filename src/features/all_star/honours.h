#pragma once

#include <cstdint>

namespace game::all_star {

// The crowd grows with the time since the championship began.
int64_t FanCount(int64_t known, int64_t seconds);

}  // namespace game::all_star
