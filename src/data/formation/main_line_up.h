#pragma once

#include <vector>

#include "protocol/arena.h"

namespace game {

// The line-up of the arena, which the whole client treats as the player's main one.
struct MainLineUp {
  static MainLineUp& Get();

  std::vector<Shared<ArenaEmbattleInfo>> slots;
  bool received = false;
};

}  // namespace game
