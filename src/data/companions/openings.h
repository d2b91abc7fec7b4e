#pragma once

#include <vector>

#include "tables/rows/functions.h"

namespace game {

// What the player's companions will give from this role level on, as rows in the list of what opens next.
std::vector<NewFunctionTemplateVO> CompanionOpenings(int32_t level);

}  // namespace game
