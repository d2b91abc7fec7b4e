#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

#include "protocol/allstar.h"

namespace game::all_star {

constexpr int32_t kBetOnMatch = 1;  // how requests name the kind of bet

// The four ways to bet on a match: what is staked, and on which of its players. A token, which is an item of
// its own, brings more than coins.
enum BetKind : int32_t { kWithCoins, kWithToken };
struct BetOption {
  int32_t kind;
  size_t side;
};
constexpr BetOption kBetWays[] = {{kWithCoins, 0}, {kWithToken, 0}, {kWithToken, 1}, {kWithCoins, 1}};

int32_t WayOf(const AllStarBetInfo& bet, int64_t first_player);  // its place in kBetWays
// The answer tells the power of the player who is backed first; without a bet that is the first one's.
int64_t PowerOf(const AllStarBetInfo& bet, int64_t first_player, size_t side);
std::string RoundText(int32_t round);  // "Quarter-finals"
enum BetResult : int32_t { kOpenBet, kRight, kWrong };
std::string OutcomeText(int32_t result);

}  // namespace game::all_star
