/*
 * Checks how a task list from the server is joined with the task table, cleaned of repeats and
 * unknown ids, and ordered for display.
 */
#include <gmock/gmock.h>

#include "data/tasks/task_data_center.h"
#include "data_types/PLAYER_ALL_TASK.h"
#include "enums/tasks.h"
#include "support/stores.h"
#include "support/tables.h"

namespace game {
namespace {

struct TasksTest : testing::Test, Stores {};

TEST_F(TasksTest, ClaimableComeFirstAndOfARepeatedTaskTheLastCounts) {
  LoadTables({{"TaskTemplateVO", "taskID,priority\n1,5\n2,1\n3,5\n4,5\n"}});
  Receive<GC_Task_AllTaskList_Msg>([](auto& answer) {
    // The id, its state, and how far it has come.
    constexpr auto kUnderWay = static_cast<int>(ETaskState::RECEIVE);
    constexpr auto kClaimable = static_cast<int>(ETaskState::CANFINISH);
    // Task 2 comes twice and its later, claimable state wins. Task 99 has no row and is dropped.
    const std::tuple<int, int, int, int> tasks[] = {{1, kUnderWay, 1, 4},  {2, kUnderWay, 0, 1},
                                                    {2, kClaimable, 0, 1}, {3, kUnderWay, 3, 4},
                                                    {4, kUnderWay, 0, 0},  {99, kClaimable, 1, 1}};
    for (const auto& values : tasks) {
      auto& task = *answer.taskInfos_DatasList->emplace_back(MakeShared<TaskInfoData>());
      std::tie(task.taskId, task.taskState, task.count, task.maxCount) = values;
    }
  });
  std::vector<int32_t> ids;
  for (const auto& line : TaskDataCenter::GetAllTaskList()) ids.push_back(line->serverData->taskId);
  // After the claimable task, the others share priority 5 and go by the part completed: 3 of 4
  // stands before 1 of 4. A task with 0 of 0 ranks ahead of both, so a maximum of zero must not
  // upset the order.
  EXPECT_THAT(ids, testing::ElementsAre(2, 4, 3, 1));
  EXPECT_EQ(TaskDataCenter::GetOneStateList(ETaskState::RECEIVE).size(), 3u);
  EXPECT_FALSE(context.data.HasReceived(EmDataType::PLAYER_ALL_TASK));
}

}  // namespace
}  // namespace game
