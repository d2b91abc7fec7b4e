#pragma once

#include "data/items/rewards.h"

namespace game::reward {

// What was earned meanwhile: gold, experience and stage notes in one sum each, and all else as it came.
struct IdleRewards {
  explicit IdleRewards(const Rewards& earned);
  Rewards sums, others;
};

}  // namespace game::reward
