#pragma once

#include <string_view>

#include "features/all_star/championship.h"

// The team that fights for the player in the World Championship.
namespace game::all_star {

// Why the player can't set the team that the server fights with: the key of a text, or nothing if he can.
struct TeamQuestion {
  Section section = {};
  Stage stage = {};
  bool takes_part = false;
  int32_t fight = 0;     // of the round
  bool unlocked = true;  // no fight is near
  bool fighting = false;
};
std::string_view TeamRefusal(const TeamQuestion& question);
// Opens the player's team for changes, or tells him why he can't change it now.
void SetTeam(Section section, Callback<> saved = {});

// The power of the team that fights for the player here, whether he has set one or not.
int64_t OwnPower();

}  // namespace game::all_star
