/*
 * Turns a trial's result into a number of items: how many steps of `rewardValues` it makes up,
 * times the items for each step.
 */
#include "tables/rules/trials.h"

#include "tables/rows/daily_trials.h"
#include "tables/rules/shares.h"

namespace game {

int64_t TrialReward(const RewardTemplateVO& reward, int32_t result) {
  constexpr int32_t kByHealthLeft = 3, kByHealthTaken = 4;
  const int32_t each = reward.rewardValues;
  if (each <= 0) return 0;
  // Health left rounds up, so with steps of 1000 a rest of 1 still pays once; the other two round
  // down.
  const int32_t times = reward.rewardType == kByHealthLeft    ? (result + each - 1) / each
                        : reward.rewardType == kByHealthTaken ? (kWholeShare - result) / each
                                                              : result / each;
  return int64_t{times} * reward.itemNum;
}

}  // namespace game
