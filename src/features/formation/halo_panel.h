#pragma once

#include <cstdint>
#include <string>

#include "features/formation/public/halo.h"

namespace game::formation {

// A halo's bonus: type 1 is a share, shown in whole percent with the dark bonus; any other is the plain
// value.
std::string HaloBonusText(int32_t type, int32_t value, int32_t dark_bonus);

}  // namespace game::formation
