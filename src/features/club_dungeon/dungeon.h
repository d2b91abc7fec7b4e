#pragma once

#include <vector>

#include "data/items/cost.h"
#include "widgets/texts/count_down_timer.h"

namespace game::club_dungeon {

void AskForDungeon();                          // how the battle stands, its castles and the heroes in them
Cost ChallengePrice();                         // of one more fight
std::vector<int64_t> CastleIds();              // of the level that the club fights at, for a Pager
void ShowBattleHours(UICountDownTimer& time);  // until the battle begins or ends

}  // namespace game::club_dungeon
