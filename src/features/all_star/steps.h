#pragma once

#include <cstdint>
#include <string>

#include "data/items/cost.h"
#include "protocol/allstar.h"
#include "widgets/players/duel_list.h"

// The server's championship in its older form of four steps: a ladder, a league of 32, and the knockout.
namespace game::all_star {

std::string RankText(int32_t rank);   // places beyond 1000 aren't told
Cost ChallengePrice(int32_t bought);  // of the next one; beyond the table the last price stays
DuelLine LineOfRound(const Shared<WarLogBean>& round);

}  // namespace game::all_star
