#pragma once

#include "data/items/cost.h"

namespace game::club_dungeon {

void AskForDungeon();   // how the battle stands, its castles and the heroes in them
Cost ChallengePrice();  // of one more fight

}  // namespace game::club_dungeon
