#pragma once

#include "engine/base/shared.h"

namespace game {

struct GC_Quit_Club_Msg;

namespace ClubGCHandler {
// Drops the club's data and closes its screens. Null when the server has put the player out.
void GC_Quit_Club(const Shared<GC_Quit_Club_Msg>& msg);
}  // namespace ClubGCHandler

}  // namespace game
