#pragma once

#include <string>
#include <string_view>

#include "engine/files.h"

namespace game {

// Asks the player, in his language, to install the game again.
std::string DamagedText(std::string_view what);

// Throws GameError with that text if a package that was installed with the program is gone or was cut off.
// Files beside the packages may be edited.
void CheckInstallation(const Path& content);

}  // namespace game
