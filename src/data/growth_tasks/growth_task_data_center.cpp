/*
 * Keeps the latest growth task answer of the login and derives from it the state of the reward
 * dot. An answer replaces the previous one whole and is then published; until the first one
 * arrives, collecting does nothing.
 */
#include "data/growth_tasks/growth_task_data_center.h"

#include "core/lifetime.h"
#include "data/activities/activity_record.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/AchieveActivitiData.h"
#include "enums/activities.h"
#include "protocol/answers.h"
#include "tables/rows/growth_tasks.h"

namespace game {
namespace {

PerLogin<AchieveActivityDataCenter::Tasks> growth_tasks;

Shared<ActivityItemBean> FirstClaimable(const Shared<List<Shared<ActivityItemBean>>>& items) {
  return FirstWhere(ItemsOf(items), [](const auto& item) {
    return ActivityRewardState{item->rewardState} == ActivityRewardState::Finish;
  });
}

const AnswerHandlers kGrowthTaskHandlers{AchieveActivityDataCenter::ReceivedData};

}  // namespace

AchieveActivityDataCenter::Tasks& AchieveActivityDataCenter::State() { return *growth_tasks; }

void AchieveActivityDataCenter::ReceivedData(const Shared<GC_Show_GrowthTaskActivityDetail_Msg>& msg) {
  State().data = msg;
  Publish(EmDataType::AchieveActivitiData);
}

void AchieveActivityDataCenter::CollectReward(int32_t rewardInstId) {
  constexpr int32_t kOnce = 1;
  // The request needs the activity's id, which is known only from an answer.
  if (State().data)
    ActivityCGMessage::CG_Get_ActivityReward(State().data->activityId, rewardInstId, kOnce, true);
}

int32_t AchieveActivityDataCenter::RewardDotState() {
  const auto& detail = State().data;
  if (!detail) return -1;
  // Score rewards come first and have no day to wait for.
  if (FirstClaimable(detail->activityScoreList)) return 1;
  // Only the first finished task is tested. With curDay 2 and missionDays 3 the result is 0, from
  // day 3 on it is 1; without a task or its row it is 0.
  const auto task = FirstClaimable(detail->activityTaskList);
  const auto row =
      task ? GrowupTaskTemplateVODataCenter::GetTemplateVO(IntOrZero(task->param), true) : nullptr;
  return row && detail->curDay >= row->missionDays;  // a later day's task cannot be collected yet
}

}  // namespace game
