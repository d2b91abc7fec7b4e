#pragma once

#include <string>
#include <tuple>
#include <vector>

#include "engine/base/signal.h"
#include "protocol/task.h"

namespace game {

enum class ETaskState : int32_t;
struct TaskTemplateVO;

// One line of a task screen.
struct UITaskInfoData : Record {
  std::tuple<int32_t, int32_t, int32_t, int32_t> Order() const;  // smallest first
  std::string GetTraceText() const;

  Shared<TaskInfoData> serverData;
  Ptr<const TaskTemplateVO> templetaData;
};

// The role's main tasks, as the server last listed them.
class TaskDataCenter {
 public:
  using Tasks = std::vector<Shared<TaskInfoData>>;

  static void SetTaskList(const Tasks& taskInfos);
  // Stores one task. With `bUpdate` its new state is announced first.
  static void AddToDictionary(ETaskState taskState, const Shared<TaskInfoData>& taskData, bool bUpdate);

  static const Tasks& GetOneStateList(ETaskState taskState);
  // Claimable first, then by priority and progress.
  static std::vector<Shared<UITaskInfoData>> GetAllTaskList();
};

}  // namespace game
