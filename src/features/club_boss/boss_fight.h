#pragma once

#include <cstdint>
#include <string>

#include "data/pvp/fight.h"
#include "engine/base/shared.h"

namespace game {
struct ClubBossBean;
}  // namespace game

namespace game::club_boss {

// A boss as the club stands with it, by its step of the ladder; null before the server has told of it.
Shared<ClubBossBean> BossAt(int32_t step);
// The lowest club level that may fight it; 0 if the club's own is enough, or if none is.
int32_t ClubLevelFor(int32_t step);
bool IsBeyondClub(int32_t step);
// Whether the club has beaten all that its level allows, which the player is told then. The bosses have to be
// known.
bool TellIfNoneIsLeft();

// How many fights are left today, of how many: "2/3".
std::string FightsLeft();
bool MayFight(int32_t step);
// Lets the player choose a team, fights, and leads back to the panel. Tells why if it can't be fought now.
void FightBoss(int32_t step, WayBack back);

}  // namespace game::club_boss
