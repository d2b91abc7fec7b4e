#pragma once

#include <cstdint>

namespace game {

// Arms the loop that passes the server's broadcasts one at a time to the horns, the lines of news that run
// across the screen, and fetches more when it has none. It acts after `time` milliseconds, or for 0 after the
// usual pause.
void RequestLouder(int32_t time = 0);

}  // namespace game
