#pragma once

#include <cstdint>

namespace game {

struct RewardTemplateVO;

// How many things a daily trial brings for a result: a score, or the health that is left of the escorted or
// of the boss, in ten-thousandths.
int64_t TrialReward(const RewardTemplateVO& reward, int32_t result);

}  // namespace game
