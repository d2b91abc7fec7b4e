#pragma once

#include <cstdint>
#include <string_view>

namespace game {

// Of the heroes who meet other players in the modes without a team of their own. The role's power counts the
// campaign's places, of which there may be more.
int64_t DuellistsPower();
// Of a mode's own team, for which the above stand in until the player has set it.
int64_t DuellistsPower(std::string_view team);

}  // namespace game
