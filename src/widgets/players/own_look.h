#pragma once

#include "widgets/players/player_tag.h"

namespace game {

// The player as others see him, with the flag of his club.
PlayerLook OwnLook();

}  // namespace game
