#pragma once

#include <cstdint>
#include <vector>

#include "engine/app_options.h"

namespace game {

struct FightOptions {
  int32_t wave = 0;  // 0: no fight was asked for
  uint64_t seed = 1;

  void AddTo(std::vector<AppOption>& options);
};

// Lets the automatic player fight a wave with the sample team at full speed, and prints the report.
// Returns the program's exit code: 0 for a fight that ended, won or lost.
int PlayHeadlessFight(const FightOptions& options);

}  // namespace game
