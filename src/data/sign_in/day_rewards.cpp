/*
 * Holds the latest answers of two day-by-day activities and works out from them whether a reward
 * is waiting. Each handler stores its message for the login and then publishes, so listeners read
 * the new state. The growth tasks compare the current day with the task table, while the letter
 * relies on the status the server gives each day.
 */
#include "data/sign_in/day_rewards.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/activities/activity_record.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "protocol/answers.h"
#include "tables/rows/tasks.h"

namespace game {
namespace {

constexpr int32_t kDayNotReached = 0, kDayClaimable = 1;  // states of a letter's day

PerLogin<AchieveActivityDataCenter::Tasks> growth_tasks;
PerLogin<LetterDataCenter::Letter> anniversary_letter;

Shared<ActivityItemBean> FirstClaimable(const Shared<List<Shared<ActivityItemBean>>>& items) {
  return FirstWhere(ItemsOf(items), [](const auto& item) {
    return ActivityRewardState{item->rewardState} == ActivityRewardState::Finish;
  });
}

// ItemsOf is given null before the first answer and yields an empty list, so callers can loop
// without a check of their own.
const List<Shared<LetterRewardBean>>& LetterDays() {
  return ItemsOf(anniversary_letter->data ? anniversary_letter->data->LetterRewardBean : nullptr);
}

const AnswerHandlers kDayRewardHandlers{AchieveActivityDataCenter::ReceivedData,
                                        LetterDataCenter::ReceivedData, LetterDataCenter::ReceivedRewards};

}  // namespace

AchieveActivityDataCenter::Tasks& AchieveActivityDataCenter::State() { return *growth_tasks; }

void AchieveActivityDataCenter::ReceivedData(const Shared<GC_Show_GrowthTaskActivityDetail_Msg>& msg) {
  State().data = msg;
  Publish(EmDataType::AchieveActivitiData);
}

void AchieveActivityDataCenter::GetReward(int32_t rewardInstId) {
  // The request needs the activity's id, which is known only from the first answer; before that
  // nothing is sent.
  if (State().data) ActivityCGMessage::CG_Get_ActivityReward(State().data->activityId, rewardInstId, 1, true);
}

int32_t AchieveActivityDataCenter::HasCanGetReward() {
  const auto& detail = State().data;
  if (!detail) return -1;
  // A finished score reward settles it at once, with no day to compare.
  if (FirstClaimable(detail->activityScoreList)) return 1;
  const auto task = FirstClaimable(detail->activityTaskList);
  const auto row =
      task ? GrowupTaskTemplateVODataCenter::GetTemplateVO(IntOrZero(task->param), true) : nullptr;
  // A finished task counts once its day has come: with missionDays 3 the result is 1 on day 3 and
  // 0 on day 2. No finished task, or no table row for it, gives 0 as well.
  return row && detail->curDay >= row->missionDays;
}

LetterDataCenter::Letter& LetterDataCenter::State() { return *anniversary_letter; }

void LetterDataCenter::ReceivedData(const Shared<GC_Show_LetterInfo_Msg>& msg) {
  State().data = msg;
  Publish(EmDataType::LetterData);
}

void LetterDataCenter::ReceivedRewards(const Shared<GC_Letter_GetReward_Msg>& msg) {
  // Without the letter's own answer there is no message to put the new list into.
  if (!State().data) return;
  // The whole list is replaced inside the stored message; its other fields stay as they were.
  State().data->LetterRewardBean = msg->LetterRewardBean;
  Publish(EmDataType::LetterData);
}

int32_t LetterDataCenter::crtDay() {
  // Days already claimed count too, so statuses 2, 1, 0 and 0 give 2.
  return static_cast<int32_t>(
      std::ranges::count_if(LetterDays(), [](const auto& day) { return day->status != kDayNotReached; }));
}

int32_t LetterDataCenter::HasCanGetReward() {
  // Without this test an unanswered letter would give 0 from its empty list, the same as a letter
  // with nothing to claim.
  if (!State().data) return -1;
  return std::ranges::any_of(LetterDays(), [](const auto& day) { return day->status == kDayClaimable; });
}

}  // namespace game
