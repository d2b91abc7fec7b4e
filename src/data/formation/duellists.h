#pragma once

#include <cstdint>

namespace game {

// Of the heroes who meet other players in the modes without a team of their own. The role's power counts the
// campaign's places, of which there may be more.
int64_t DuellistsPower();

}  // namespace game
