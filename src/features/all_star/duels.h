#pragma once

#include "protocol/allstar.h"
#include "protocol/crossallstar.h"
#include "widgets/players/duel_list.h"

// The fights and bets of both championships, as lists show them.
namespace game::all_star {

// The second player of a record of a fight.
template <class Log>
PlayerLook TargetOf(const Log& log) {
  return {
      .name = log.targetName, .image = log.targetImage, .level = log.targetLv, .power = log.targetFightPower};
}

// Both players of a bet.
template <class Bet>
std::array<PlayerLook, 2> PlayersOf(const Bet& bet) {
  return {
      PlayerLook{
          .name = bet.homeName, .image = bet.homeImage, .level = bet.homeLv, .power = bet.homeFightPower},
      PlayerLook{
          .name = bet.guestName, .image = bet.guestImage, .level = bet.guestLv, .power = bet.guesFightPower}};
}

std::string FightName(int32_t number);  // of a match; empty beyond the third

}  // namespace game::all_star
