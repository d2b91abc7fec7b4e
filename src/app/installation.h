#pragma once

#include "engine/files.h"

namespace game {

// Throws GameError, in the player's language, if a package that was installed with the program is gone or was
// cut off. Files beside the packages may be edited.
void CheckInstallation(const Path& content);

}  // namespace game
