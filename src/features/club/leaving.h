#pragma once

#include <string>

#include "engine/scene/routine.h"

namespace game::club {

// Each asks first.
Routine QuitClub(std::string question);
Routine DissolveClub(std::string question);

}  // namespace game::club
