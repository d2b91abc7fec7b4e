#pragma once

#include "features/all_star/championship.h"

namespace game::all_star {

// The rankings by popularity, as the server numbers them.
enum class CrowdRanking : int32_t { None, Qualifying, Scores, Groups };
CrowdRanking RankingOf(Stage stage);
void CheerFor(int64_t player, std::string_view name);  // asks how often

}  // namespace game::all_star
