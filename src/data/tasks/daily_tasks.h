#pragma once

#include <vector>

#include "protocol/task.h"

namespace game {

enum class TaskType : int32_t;
struct dailytaskTemplateVO;
struct dailyrewardTemplateVO;

struct DailyTaskData : Record {
  enum class DailyTaskStatus { gained, unfinish, finished };
  DailyTaskStatus GetTaskStatus() const;

  Ptr<const dailytaskTemplateVO> tmpl;
  Shared<TaskDailyData> taskDailyData;
};

// Daily and weekly tasks, the points that they earn, and the chests that points open.
class DailyTaskDatacenter {
 public:
  struct Tasks {
    std::vector<Shared<DailyTaskData>> dailyTaskDataList;
    int32_t integral = 0;
    std::vector<int32_t> boxList;         // opened chests
    Shared<DailyTaskData> curRewardTask;  // set by the screen before it claims
  };
  static Tasks& State();

  // Claimable, under way, taken; then in the table's order of display.
  static const std::vector<Shared<DailyTaskData>>& GetDailyTaskList();
  static bool IsHaveCanReceiveTask(TaskType type);
  enum class BoxStatus { Opened = 1, CanOpen, NotEnough };  // an unknown chest is the last
  static BoxStatus GetBoxStatus(int32_t boxId);
  static Ptr<const dailyrewardTemplateVO> GetDailyReward(int32_t taskId, int32_t level);

  static void ReciveDailyTaskList(const Shared<GC_DailyTask_List_Msg>& msg);
  static void DailyTaskIntegration(const Shared<GC_DailyTask_Integration_Msg>& msg);
  static void UpdateDailyTaskInfo(const Shared<GC_DailyTask_Info_Msg>& msg);
};

void DispatchAllTaskRedPoint();

}  // namespace game
