#pragma once

#include <cstdint>

namespace game {

// How urgent a request is; any number between works too.
enum class LoadPriority : int32_t {
  LowLoad = -10,
  Default = 0,
  MiddlePrior = 10,
  HighPrior = 15,
  HighestPrior = 20,
};

}  // namespace game
