/*
 * Checks how a trial's result turns into a number of items, depending on the kind of reward.
 */
#include "tables/rules/trials.h"

#include <gtest/gtest.h>

#include "tables/rows/daily_trials.h"

namespace game {
namespace {

TEST(TrialRulesTest, AResultBringsWhatItsKindCounts) {
  const auto brings = [](int32_t kind, int32_t result) {
    return TrialReward({.rewardType = kind, .rewardValues = 100, .itemNum = 10}, result);
  };
  EXPECT_EQ(brings(1, 399), 30) << "a score";
  EXPECT_EQ(brings(3, 7500), 750) << "the health of the escorted";
  EXPECT_EQ(brings(3, 7550), 760) << "a part counts as a whole one";
  // 2450 of 10000 is lost, which makes 24 whole hundreds of 10 items each.
  EXPECT_EQ(brings(4, 7550), 240) << "what the boss has lost";
  EXPECT_EQ(TrialReward({.rewardType = 1, .itemNum = 10}, 399), 0) << "a bad row";
}

}  // namespace
}  // namespace game
