#pragma once

#include <vector>

#include "protocol/common.h"

namespace game {

// Of another player's line-up; the earlier of equals, null without heroes.
inline Shared<ArenaHeroInfo> StrongestHeroOf(const std::vector<Shared<ArenaHeroInfo>>& heroes) {
  Shared<ArenaHeroInfo> strongest;
  for (const auto& hero : heroes) {
    if (!strongest || hero->fightPower > strongest->fightPower) strongest = hero;
  }
  return strongest;
}

}  // namespace game
