#pragma once

#include "features/results/public/suggestion_cell.h"

namespace game {
enum class BattleType : int32_t;
class Random;
}  // namespace game

// The advice after a defeat.
namespace game::results {

// Counts a defeat on the wave, and returns how many there have been. Duels count for the last wave fought.
int32_t CountDefeat(int32_t waveID);

// The three ways to grow stronger of that kind of battle, or a tip where all heroes are lent.
FailureInfo WaysToGrow(BattleType type);

// The advice after so many defeats: the three ways, then the tip of a rule that speaks
// up once for each wave, or some tips at random.
std::vector<FailureInfo> FailurePages(BattleType type, int32_t waveID, int32_t defeats, Random& random);

}  // namespace game::results
