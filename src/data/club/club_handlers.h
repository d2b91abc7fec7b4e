#pragma once

#include "engine/base/value.h"

namespace game {

struct GC_Quit_Club_Msg;

// Leads through the club's hall to a panel above it, unless the server refuses or the player has no club.
void OpenOverHall(std::string_view panel, Args args = {});

// Tells the player once that the club has put him out, and then closes its screens.
void TellExpulsion();

namespace ClubGCHandler {
// Drops the club's data and closes its screens. Null when the server has put the player out.
void GC_Quit_Club(const Shared<GC_Quit_Club_Msg>& msg);
}  // namespace ClubGCHandler

}  // namespace game
