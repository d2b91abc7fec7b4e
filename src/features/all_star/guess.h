#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "protocol/allstar.h"

namespace game::all_star {

// What is staked, and on which player of a match.
enum BetKind : int32_t { kWithCoins, kWithClover };
struct BetOption {
  int32_t kind;
  size_t side;
};
constexpr BetOption kBetWays[] = {{kWithCoins, 0}, {kWithClover, 0}, {kWithClover, 1}, {kWithCoins, 1}};

int32_t WayOf(const AllStarBetInfo& bet, int64_t first_player);
// The answer tells the power of the player who is backed first; without a bet that is the first one's.
int64_t PowerOf(const AllStarBetInfo& bet, int64_t first_player, size_t side);
std::string RoundText(int32_t round);
enum BetResult : int32_t { kOpenBet, kRight, kWrong };
std::string OutcomeText(int32_t result);

}  // namespace game::all_star
