#pragma once

#include <cstdint>

namespace game {

// Whether the role may hold so many more heroes. If not, the player reads how many places are free, and is
// offered more.
bool CheckHeroRoom(int32_t heroes);

}  // namespace game
