#pragma once

#include <cstdint>

namespace game {

// False, and the player is told, if this function is closed until the diamonds that are owed have been paid.
bool CheckNoDebt(int32_t function);

}  // namespace game
