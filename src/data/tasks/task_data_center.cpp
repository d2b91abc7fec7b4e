/*
 * Holds the main tasks of one login in two forms: a mirror keyed by task id, which GetAllTaskList
 * turns into sorted screen lines, and lists by state, which GetOneStateList hands out. SetTaskList
 * rebuilds both from a server list and then tells the listeners and the red dots. AddToDictionary
 * puts a single task into the list of its state and can first send the events for that state.
 */
#include "data/tasks/task_data_center.h"

#include <limits>
#include <map>

#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/tasks/daily_tasks.h"
#include "data_types/PLAYER_ALL_TASK.h"
#include "enums/game_flow.h"
#include "enums/task_codes.h"
#include "enums/tasks.h"
#include "protocol/answers.h"
#include "shell/data_hub.h"
#include "shell/event_sender.h"
#include "shell/texts.h"
#include "tables/rows/tasks.h"

namespace game {
namespace {

struct TaskState {
  Mirror<TaskInfoData, &TaskInfoData::taskId> tasks;
  std::map<ETaskState, TaskDataCenter::Tasks> by_state;
  int32_t upId = 0;  // the task that was announced last
};
PerLogin<TaskState> task_state;

// Remembers the id on each call, whatever the state. RECEIVE and then CANFINISH for task 7 send
// ReciveTask once and then CanComleteTask. If task 8 comes straight as CANFINISH, it sends both
// events, ReciveTask first.
void AnnounceTask(ETaskState state, int32_t id) {
  const bool again = std::exchange(task_state->upId, id) == id;
  if (state == ETaskState::FINISH) EventSender::SendEvent(EventTypeDefine::CompleteTask, id);
  if (state == ETaskState::RECEIVE) EventSender::SendEvent(EventTypeDefine::ReciveTask, id);
  if (state != ETaskState::CANFINISH) return;
  // A task may be fulfilled when it comes. Then it is also announced as received, unless it is about stages.
  const auto row = TaskTemplateVODataCenter::GetTemplateVO(id, true);
  const TaskTypeDefine condition{row ? row->conditions : 0};
  if (!again && condition != TaskTypeDefine::FINISH_MISSION &&
      condition != TaskTypeDefine::FINISH_MISSION_ALL) {
    EventSender::SendEvent(EventTypeDefine::ReciveTask, id);
  }
  EventSender::SendEvent(EventTypeDefine::CanComleteTask, id);
}

// A sort key, smallest first. False sorts before true, so claimable tasks lead. `~` turns the
// priority round without the overflow that a minus could have: 5 becomes -6 and 2 becomes -3, so 5
// comes first. Progress is negated likewise, so 3/4 comes before 1/4. A `maxCount` of 0 counts as
// infinite progress, which avoids 0/0, a NaN that would break the sort.
auto TaskScreenOrder(const Shared<UITaskInfoData>& line) {
  const TaskInfoData& task = *line->serverData;
  const float progress = task.maxCount == 0
                             ? std::numeric_limits<float>::infinity()
                             : static_cast<float>(task.count) / static_cast<float>(task.maxCount);
  return std::tuple(ETaskState{task.taskState} != ETaskState::CANFINISH, ~line->templetaData->priority,
                    -progress);
}

void GC_Task_AllTaskList(const Shared<GC_Task_AllTaskList_Msg>& msg) {
  TaskDataCenter::SetTaskList(ItemsOf(msg->taskInfos_DatasList));
}

const AnswerHandlers kTaskHandlers{GC_Task_AllTaskList};

}  // namespace

// Negated fields put the higher state and the higher `taskNewState` first; the id settles ties.
// Both pointers must be set.
std::tuple<int32_t, int32_t, int32_t, int32_t> UITaskInfoData::Order() const {
  return {-serverData->taskState, templetaData->type, -serverData->taskNewState, serverData->taskId};
}

std::string UITaskInfoData::GetTraceText() const {
  if (!templetaData) return {};
  // The `level` column serves as a text key here. With a count of 3 and a `value2` of 10, "
  // (3/10)" follows the text; state 0 leaves it out.
  const std::string text = Localization::Get(std::to_string(templetaData->level));
  if (!serverData || serverData->taskState == 0) return text;
  return text + Format(" ({0}/{1})", serverData->count, templetaData->value2);
}

// `taskInfos` must not be a list obtained from GetOneStateList, because those are cleared before
// it is read.
void TaskDataCenter::SetTaskList(const Tasks& taskInfos) {
  TaskState& state = *task_state;
  state.tasks.Replace({});
  state.by_state.clear();
  for (const auto& task : taskInfos) {
    if (state.tasks.Find(task->taskId)) LogWarning("task ", task->taskId, " is listed twice");
    state.tasks.Upsert(task);
  }
  // Filled from the mirror and not from `taskInfos`, so a task listed twice gets in once.
  for (const auto& task : state.tasks) state.by_state[ETaskState{task->taskState}].push_back(task);
  EventSender::SendEvent(EventTypeDefine::OnTaskDataReceive, 0);
  DynamicDataCenter::Current().ReceiveSubData(EmDataType::PLAYER_ALL_TASK);
  // Comes after the lists are rebuilt, since the achievement dot reads the CANFINISH list.
  DispatchAllTaskRedPoint();
}

void TaskDataCenter::AddToDictionary(ETaskState taskState, const Shared<TaskInfoData>& taskData,
                                     bool bUpdate) {
  if (bUpdate) AnnounceTask(taskState, taskData->taskId);
  Tasks& tasks = task_state->by_state[taskState];
  const size_t before = tasks.size();
  Upsert(tasks, taskData, &TaskInfoData::taskId);
  // An unchanged size means that the id was already in this list and its entry was replaced.
  if (tasks.size() == before)
    LogWarning("!!!!!!!!!! ERROR !!!!!! TaskData have a same key ", taskData->taskId);
}

// A state without tasks gets an empty list, so there is always something to refer to. The
// reference ends with the next SetTaskList, which clears the map.
const TaskDataCenter::Tasks& TaskDataCenter::GetOneStateList(ETaskState taskState) {
  return task_state->by_state[taskState];
}

std::vector<Shared<UITaskInfoData>> TaskDataCenter::GetAllTaskList() {
  std::vector<Shared<UITaskInfoData>> lines;
  for (const auto& task : task_state->tasks) {
    const auto row = TaskTemplateVODataCenter::GetTemplateVO(task->taskId, false);
    // Skipping these lets TaskScreenOrder use the row without a check.
    if (!row) {
      LogInfo("ID: ", task->taskId, "does not exist in TaskTemplate.");
      continue;
    }
    UITaskInfoData& line = *lines.emplace_back(MakeShared<UITaskInfoData>());
    line.serverData = task;
    line.templetaData = row;
  }
  std::ranges::stable_sort(lines, {}, TaskScreenOrder);
  return lines;
}

}  // namespace game
