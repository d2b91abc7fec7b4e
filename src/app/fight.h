#pragma once

#include <cstdint>
#include <vector>

#include "engine/app_options.h"

namespace game {

struct FightOptions {
  int32_t wave = 0;  // 0: no fight was asked for
  uint64_t seed = 1;
  bool automatic = false;

  void AddTo(std::vector<AppOption>& options);
};

// Fights a wave with the sample team and without a login, and prints the report at its end. Without a window
// and a screenshot the automatic player fights at full speed, and the program ends: with 0 if the fight did.
void StartFight(const FightOptions& options);

}  // namespace game
