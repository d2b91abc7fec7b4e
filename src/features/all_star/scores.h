#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "data/pvp/fight.h"
#include "protocol/crossallstar.h"

// The World Championship's battle for scores: whoever has qualified fights five others, chosen by the server,
// and those with the best scores go on to the groups.
namespace game::all_star {

void ReplayForScores(const CrossWarLogBean& fight, WayBack back);

std::string ChangeText(int32_t before, int32_t after);  // of a score, as "+30"
int32_t ScoreRate(int32_t score, int32_t best);         // in percent of the best one

// The player first, if he is one of them, and then some of the others, the strongest ones at first.
constexpr size_t kOthers = 4;
std::vector<Shared<CrossArenaRankBean>> Contenders(std::vector<Shared<CrossArenaRankBean>> players,
                                                   int64_t own, size_t first);

}  // namespace game::all_star
