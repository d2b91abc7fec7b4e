#pragma once

#include <string>

#include "engine/task.h"

namespace game::club {

// Each asks first.
KXTask<> QuitClub(std::string question);
KXTask<> DissolveClub(std::string question);

}  // namespace game::club
