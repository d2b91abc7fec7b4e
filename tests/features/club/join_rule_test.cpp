/*
 * Checks how a club's join rule steps through levels and types. A step past an end stops at that
 * end, and only a step from the end itself goes around.
 */
#include "features/club/join_rule.h"

#include <gtest/gtest.h>

namespace game::club {
namespace {

TEST(JoinRuleTest, LevelsStopAtAnEndAndThenGoAround) {
  constexpr int32_t kAnyone = 1, kOnApplication = 2, kNobody = 3;
  const JoinRule range{.limitMinLevel = 16, .limitMaxLevel = 50};
  struct Case {
    int32_t type, level, by, expected;
  };
  // From 45 a step of 10 would give 55 and stops at 50; from 50 the same step lands on 16. A rule
  // that admits nobody keeps its level.
  for (const Case& one : {Case{kAnyone, 16, 1, 17},
                          {kAnyone, 45, 10, 50},
                          {kAnyone, 50, 10, 16},
                          {kOnApplication, 20, -10, 16},
                          {kOnApplication, 16, -1, 50},
                          {kNobody, 20, 10, 20}}) {
    JoinRule rule = range;
    rule.limitType = one.type;
    rule.limitLevel = one.level;
    rule.StepLevel(one.by);
    EXPECT_EQ(rule.limitLevel, one.expected) << one.level << " by " << one.by;
  }
}

TEST(JoinRuleTest, TheTypesFollowEachOtherAround) {
  JoinRule rule;
  for (const int32_t expected : {2, 3, 1}) {
    rule.StepType(1);
    EXPECT_EQ(rule.limitType, expected);
  }
  rule.StepType(-1);
  EXPECT_EQ(rule.limitType, 3);
}

}  // namespace
}  // namespace game::club
