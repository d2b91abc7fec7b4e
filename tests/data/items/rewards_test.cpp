/*
 * Reads a reward list from text, merges entries of the same kind and id, and converts it to
 * RewardData.
 */
#include "data/items/rewards.h"

#include <gmock/gmock.h>

#include <limits>

#include "support/log.h"

namespace game {
namespace {

TEST(RewardLists, AreReadFromTextWithoutTheirBrokenEntriesAndMerged) {
  LoggedLines log;
  const Rewards rewards = Rewards::Parse("1,0,2000000000;8,1001,3;8,x,1;8,5;1,0,2000000000;").Merged();
  EXPECT_THAT(rewards, testing::ElementsAre(Amount(1, 0, 4'000'000'000), Amount(8, 1001, 3)));
  // The broken entries are "8,x,1" and "8,5"; the empty piece after the last semicolon is not
  // logged.
  EXPECT_EQ(log.Take().size(), 2u);
  // The merged 4,000,000,000 does not fit an int32_t count and is capped at its maximum.
  EXPECT_EQ(Rewards(rewards.ToRewardData())[0].count, std::numeric_limits<int32_t>::max());
}

}  // namespace
}  // namespace game
