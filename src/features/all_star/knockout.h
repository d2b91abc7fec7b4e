#pragma once

#include <vector>

#include "data/all_star/all_star_data_center.h"
#include "widgets/players/bracket.h"

// The knockout of the player's own server: sixteen players in four rounds.
namespace game::all_star {

using Knockout = GC_AllStar_ChampionGame_Msg;

constexpr int32_t kSemiFinals = 3, kFinalRound = 4;

enum class KnockoutPage : int32_t { LastFour, UpperHalf, LowerHalf };

int32_t RoundOf(int32_t group);                               // of a match by its number, from 1
Shared<AllstarBattleInfo> FinalOf(const Knockout& knockout);  // null until its round
// Results of the present round are secret until all of its fights are over.
bool IsDecided(const Knockout& knockout, const AllstarBattleInfo& match);
bool TakesBets(const Knockout& knockout, const AllstarBattleInfo& match);
bool IsFighting(const Knockout& knockout, const AllstarBattleInfo& match);
// Whether the player has lost, or never took part.
bool IsOut(const Knockout& knockout, int64_t player);
// Whether the player's open bet is on one of the two; he has one for each match.
bool HasBet(const GC_AllStar_BetLog_Msg& bets, const AllstarBattleInfo& match);
// Where a player looks first: for his own matches, and in the end for the last four.
KnockoutPage HomePage(const Knockout& knockout, int64_t player);
bool MaySetTeam(int32_t step);  // in the warm-up, and before each round

std::vector<BracketRound> RoundsOf(const Knockout& knockout, KnockoutPage page);

}  // namespace game::all_star
