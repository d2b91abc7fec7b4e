#pragma once

#include <cstdint>
#include <limits>
#include <string>

namespace game {

// How long ago a player was last here, in the largest whole unit. `age` counts milliseconds.
std::string LastSeenText(int64_t age, int64_t max_days = std::numeric_limits<int64_t>::max());
// The same, with no more days than lists of players tell.
std::string LastSeenInList(int64_t age);

}  // namespace game
