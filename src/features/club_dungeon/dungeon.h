#pragma once

#include <string>
#include <vector>

#include "data/items/cost.h"
#include "widgets/texts/count_down_timer.h"

namespace game {
class Node;
struct ClubCastleInfo;
}  // namespace game

// The club's dungeon. Each of its levels has up to four castles, to which the members lend heroes by day. In
// the evening every member fights the waves of the castle in which his own hero stands. Once those are
// beaten, the castle has a boss, whom its members fight with the heroes that were lent there.
namespace game::club_dungeon {

void AskForDungeon();   // how the battle stands, its castles and the heroes in them
Cost ChallengePrice();  // of one more fight
std::string FightsLeft(const ClubCastleInfo& castle);
std::vector<int64_t> CastleIds();                    // of the level that the club fights at, for a Pager
void ShowBattleHours(UICountDownTimer& time);        // until the battle begins or ends
void ShowHouse(const Node& houses, int64_t castle);  // of those in the piece `CastleHouse`

}  // namespace game::club_dungeon
