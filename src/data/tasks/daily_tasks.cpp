/*
 * Keeps the daily and weekly tasks of one login, with their points and opened chests, and derives
 * task and chest states from them. A list answer rebuilds the tasks from the table and then lays
 * the server's progress over them; later answers change single tasks or the points. After each
 * change the handlers publish the answer for the screens and have the red dots checked again. The
 * achievement dot alone draws on TaskDataCenter, which in turn calls DispatchAllTaskRedPoint when
 * its list changes.
 */
#include "data/tasks/daily_tasks.h"

#include <algorithm>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/dots/dots.h"
#include "data/items/holding.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data/tasks/task_data_center.h"
#include "data_types/DailyTaskIntegral.h"
#include "data_types/DailyTaskList.h"
#include "data_types/DailyTaskReward.h"
#include "data_types/DailyTaskUpdate.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "enums/tasks.h"
#include "protocol/answers.h"
#include "tables/by_column.h"
#include "tables/rows/tasks.h"

namespace game {
namespace {

using DailyStatus = DailyTaskData::DailyTaskStatus;

constexpr int32_t kBattlePassTask = 1;  // a displayType

PerLogin<DailyTaskDatacenter::Tasks> daily_tasks;

// Reads `tmpl` without a check, which holds because ReciveDailyTaskList sets it for every task
// that it adds.
bool CanClaimDaily(TaskType type, bool with_battle_pass) {
  return std::ranges::any_of(daily_tasks->dailyTaskDataList, [&](const Shared<DailyTaskData>& task) {
    return TaskType{task->tmpl->missionType} == type && task->GetTaskStatus() == DailyStatus::finished &&
           (with_battle_pass || task->tmpl->displayType != kBattlePassTask);
  });
}

// Battle pass tasks light the daily and weekly dots only while that activity is open. A chest that
// can be opened lights the daily dot even if no task can be claimed.
void CheckTaskDots() {
  const bool pass = ListedActivities::IsActivityOpen(ActivityType::NEWBATTLEPASSACTIVITY);
  const bool chest = std::ranges::any_of(dailychestTemplateVODataCenter::All(), [](const auto& row) {
    return DailyTaskDatacenter::GetBoxStatus(row.id) == DailyTaskDatacenter::BoxStatus::CanOpen;
  });
  SetDot(EmRedPointType::DailyTaskCanDo, chest || CanClaimDaily(TaskType::TT_Daily, pass));
  SetDot(EmRedPointType::WeeklyTaskCanDo, CanClaimDaily(TaskType::TT_Weekly, pass));
  SetDot(EmRedPointType::AchievementTaskCanDo,
         DailyTaskDatacenter::IsHaveCanReceiveTask(TaskType::TT_Achievement));
}

// An id that isn't in the list is ignored, for instance a task that the role's level has not
// opened.
void SetTaskProgress(int32_t id, int32_t count, int32_t isgain) {
  for (const auto& task : daily_tasks->dailyTaskDataList) {
    if (task->taskDailyData->taskId != id) continue;
    task->taskDailyData->count = count;
    task->taskDailyData->isgain = isgain;
  }
}

void SetTaskPoints(int32_t integral, std::string_view boxes, const Value& answer) {
  daily_tasks->integral = integral;
  daily_tasks->boxList.clear();
  // The opened chests come as text separated by commas. Empty pieces, pieces that are no number
  // and id 0 are dropped, so "3,,5" gives 3 and 5.
  for (const std::string_view box : Split(boxes, ',', EmptyPieces::Dropped)) {
    if (const int32_t id = ParseNumber<int32_t>(box).value_or(0)) daily_tasks->boxList.push_back(id);
  }
  Publish(EmDataType::DailyTaskIntegral, {answer});
  DispatchAllTaskRedPoint();
}

void GC_TaskDaily_Reward(const Shared<GC_TaskDaily_Reward_Msg>& msg) {
  // Taking the task out while marking it means that a second answer, with no new claim in between,
  // marks nothing.
  if (const auto task = std::exchange(daily_tasks->curRewardTask, nullptr)) task->taskDailyData->isgain = 1;
  Publish(EmDataType::DailyTaskReward, {msg});
  DispatchAllTaskRedPoint();
}

const AnswerHandlers kDailyTaskHandlers{DailyTaskDatacenter::ReciveDailyTaskList,
                                        DailyTaskDatacenter::DailyTaskIntegration,
                                        DailyTaskDatacenter::UpdateDailyTaskInfo, GC_TaskDaily_Reward};

// Lets the points be counted like an item. There is only one sum of points, so the id is ignored.
const Registered<Holding> kTaskPoints{
    {EItemType::Integral, kAsCell, [](int32_t) -> int64_t { return DailyTaskDatacenter::State().integral; }}};

const Registered<RoleFollower> kTaskDotsFollowRole{
    {.loaded = DispatchAllTaskRedPoint, .updated = [](const RoleInfoBean&) { DispatchAllTaskRedPoint(); }}};

}  // namespace

// The claimed mark is tested first, as a claimed task has usually reached its count too. With
// `times` 5, a count of 4 is unfinished and 5 is finished.
DailyStatus DailyTaskData::GetTaskStatus() const {
  if (taskDailyData->isgain) return DailyStatus::gained;
  return taskDailyData->count < tmpl->times ? DailyStatus::unfinish : DailyStatus::finished;
}

DailyTaskDatacenter::Tasks& DailyTaskDatacenter::State() { return *daily_tasks; }

const std::vector<Shared<DailyTaskData>>& DailyTaskDatacenter::GetDailyTaskList() {
  // Sorts the stored list itself, so the result refers to shared state and changes with the next
  // list answer. The status is negated to turn the enum's order round: finished is -2, unfinished
  // -1 and gained 0.
  std::ranges::stable_sort(daily_tasks->dailyTaskDataList, {}, [](const Shared<DailyTaskData>& task) {
    return std::pair(-static_cast<int>(task->GetTaskStatus()), task->tmpl->showserial);
  });
  return daily_tasks->dailyTaskDataList;
}

// Unlike the dots, this counts battle pass tasks whether or not the activity is open. Achievements
// are main tasks in the state CANFINISH that have a row in the task table.
bool DailyTaskDatacenter::IsHaveCanReceiveTask(TaskType type) {
  if (type != TaskType::TT_Achievement) return CanClaimDaily(type, true);
  return std::ranges::any_of(TaskDataCenter::GetOneStateList(ETaskState::CANFINISH), [](const auto& task) {
    return TaskTemplateVODataCenter::CheckHasID(task->taskId);
  });
}

// Opened chests are tested before the points, or they would show as openable again. A chest with
// `code` 100 can be opened from exactly 100 points.
DailyTaskDatacenter::BoxStatus DailyTaskDatacenter::GetBoxStatus(int32_t boxId) {
  const auto chest = dailychestTemplateVODataCenter::GetTemplateVO(boxId, true);
  if (std::ranges::count(daily_tasks->boxList, boxId)) return BoxStatus::Opened;
  return chest && daily_tasks->integral >= chest->code ? BoxStatus::CanOpen : BoxStatus::NotEnough;
}

Ptr<const dailyrewardTemplateVO> DailyTaskDatacenter::GetDailyReward(int32_t taskId, int32_t level) {
  return FirstBy<&dailyrewardTemplateVO::taskId, &dailyrewardTemplateVO::lv>(taskId, level);
}

void DailyTaskDatacenter::ReciveDailyTaskList(const Shared<GC_DailyTask_List_Msg>& msg) {
  daily_tasks->dailyTaskDataList.clear();
  for (const dailytaskTemplateVO& row : dailytaskTemplateVODataCenter::All()) {
    // The level is read only here, so tasks opened by a level-up enter with the next list.
    if (RoleDataCenter::GetLevel() < row.openlv) continue;
    DailyTaskData& task = *daily_tasks->dailyTaskDataList.emplace_back(MakeShared<DailyTaskData>());
    // Points at the table's own row, which is why the loop takes rows by reference.
    task.tmpl = &row;
    task.taskDailyData = MakeShared<TaskDailyData>();
    task.taskDailyData->taskId = row.id;
  }
  // Must follow the loop above, since progress is only written to tasks already in the list.
  for (const auto& sent : ItemsOf(msg->taskDailys_DatasList))
    SetTaskProgress(sent->taskId, sent->count, sent->isgain);
  Publish(EmDataType::DailyTaskList, {msg});
  SetTaskPoints(msg->integral, msg->boxids, msg);
}

void DailyTaskDatacenter::DailyTaskIntegration(const Shared<GC_DailyTask_Integration_Msg>& msg) {
  SetTaskPoints(msg->integral, msg->boxids, msg);
}

void DailyTaskDatacenter::UpdateDailyTaskInfo(const Shared<GC_DailyTask_Info_Msg>& msg) {
  // A refused request leaves the task as it was, but the answer is still published.
  if (msg->feedback == kSuccess) SetTaskProgress(msg->taskId, msg->count, msg->isgain);
  Publish(EmDataType::DailyTaskUpdate, {msg});
  DispatchAllTaskRedPoint();
}

void DispatchAllTaskRedPoint() { TouchDots(CheckTaskDots); }

}  // namespace game
