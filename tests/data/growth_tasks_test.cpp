/*
 * Checks when a growth task lights the reward dot, sending the answer for one task at a time
 * against a table that holds the day of each.
 */
#include <gmock/gmock.h>

#include "data/growth_tasks/growth_task_data_center.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

struct GrowthTasksTest : testing::Test, Stores {
  GrowthTasksTest() {
    LoadTables({{"GrowupTaskTemplateVO", "id,missionDays\n1,1\n2,3\n"}});
    LoadRole();
  }
};

TEST_F(GrowthTasksTest, AGrowthTaskCountsForTheDotFromItsDay) {
  EXPECT_EQ(AchieveActivityDataCenter::RewardDotState(), -1) << "nothing has come yet";
  // Each task can be collected, so the day alone decides: on day 2, row 1 of day 1 counts, row 2
  // of day 3 does not yet, and "x" names no row.
  for (const auto& [row, lit] : {std::pair("1", 1), {"2", 0}, {"x", 0}}) {
    const auto task = MakeShared<ActivityItemBean>();
    task->param = row;
    task->rewardState = 1;  // it can be collected
    Receive<GC_Show_GrowthTaskActivityDetail_Msg>([&](auto& answer) {
      answer.curDay = 2;
      answer.activityTaskList = ListOf({task});
    });
    EXPECT_EQ(AchieveActivityDataCenter::RewardDotState(), lit) << row;
  }
}

}  // namespace
}  // namespace game
