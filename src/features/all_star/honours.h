#pragma once

#include <cstdint>

namespace game::all_star {

// The size of the crowd that applauds the winners: what the server knows, and more for each second since the
// championship began, so that it is seen to grow.
int64_t FanCount(int64_t known, int64_t seconds);

}  // namespace game::all_star
