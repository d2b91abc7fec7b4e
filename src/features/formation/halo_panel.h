#pragma once

#include <cstdint>
#include <string>

#include "features/formation/public/halo.h"

namespace game::formation {

// A halo's bonus as the player reads it. Type 1 is a share, to which heroes of the dark camp add
// `dark_bonus`; any other is the plain value.
std::string HaloBonusText(int32_t type, int32_t value, int32_t dark_bonus);

}  // namespace game::formation
