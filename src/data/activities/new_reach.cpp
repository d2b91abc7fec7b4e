/*
 * Turns each detail message into a tree of records (activity, targets, reward slots) and keeps it
 * for the login. ReceiveReachActivityDetailMsg replaces the current tree, files it by type if the
 * activity is listed, renews that entry's dot and then publishes. The records hold pointers into
 * the message rather than copies, so their getters read its fields directly.
 */
#include "data/activities/new_reach.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/activities/activity_dots.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/progress_texts.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/NewReachActivityDetail.h"
#include "enums/activities.h"
#include "enums/red_points.h"
#include "framework/dots/red_points.h"
#include "protocol/answers.h"

namespace game {
namespace {

PerLogin<NewReachActivityControl::Activities> reach_activities;

const AnswerHandlers kNewReachHandlers{NewReachActivityControl::ReceiveReachActivityDetailMsg};

}  // namespace

const List<Shared<RewardData>>& NewReachActivityOneRewardData::GetRewardList() const {
  return ItemsOf(OneRewardData->itemRewardList);
}

// A slot counts as filled only when its reward has both a kind and a count of at least 1; a null
// reward or a zero in either leaves it open.
bool NewReachActivityOneRewardData::HaveReward() const {
  const Shared<RewardData> reward = GetReward();
  return reward && reward->rewardKind >= 1 && reward->rewardCount >= 1;
}

// GetProgressText takes an ActivityItemBean, so a temporary one carries over the text and the
// state; its other fields keep their defaults.
std::string NewReachActivityItemData::GetTitle() const {
  ActivityItemBean item;
  item.progress = AnItemData->progress;
  item.rewardState = GetRewardState();
  return ProgressTexts::GetProgressText(item);
}

NewReachActivityItemData::Slots NewReachActivityItemData::GetOptionalRewardList() const {
  return Where(RewardList, [](const auto& slot) { return !slot->IsFixedReward(); });
}

// Fixed slots are checked as well as chosen ones. A target without slots counts as complete.
bool NewReachActivityItemData::IsSelectComplete() const {
  return std::ranges::all_of(RewardList, [](const auto& slot) { return slot->HaveReward(); });
}

NewReachActivityData::NewReachActivityData(const Shared<GC_Show_UpStandardActivityDetail_Msg>& msg)
    : ActivityID(msg->activityId),
      StartTime(msg->startTime),
      EndTime(msg->endTime),
      CurrentDay(msg->curDay),
      ActivityPollNum(msg->lunXunNum),
      ActivityPollMaxNum(msg->lunXunCount) {
  for (const auto& target : ItemsOf(msg->activityOptionalItem)) {
    NewReachActivityItemData& item = *ItemList.emplace_back(MakeShared<NewReachActivityItemData>());
    item.detail = msg;
    item.AnItemData = target;
    for (const auto& pool : ItemsOf(target->optionalItemLibList)) {
      const auto slot = MakeShared<NewReachActivityOneRewardData>();
      slot->target = target;
      slot->OneRewardData = pool;
      // Taken before the push, so the first slot gets 0 and its GetIndex gives 1. Fixed slots
      // count too: an optional slot behind one fixed slot has pos 1, though it comes first in
      // GetOptionalRewardList.
      slot->pos = static_cast<int32_t>(item.RewardList.size());
      item.RewardList.push_back(slot);
    }
  }
}

int64_t NewReachActivityData::TimeLeft() const { return EndTime - ServerNow(); }

NewReachActivityControl::Activities& NewReachActivityControl::State() { return *reach_activities; }

void NewReachActivityControl::ReceiveReachActivityDetailMsg(
    const Shared<GC_Show_UpStandardActivityDetail_Msg>& msg) {
  // Replaced even if the activity is not listed; in that case ActivityDic and the dots stay as
  // they were, but the message is still published.
  State().CurrentActivityData = MakeShared<NewReachActivityData>(msg);
  const auto listed = FirstWhere(ListedActivities::GetAllOperationActiveityList(), [&](const auto& each) {
    return each->activityListData->activityId == msg->activityId;
  });
  if (listed) {
    constexpr int32_t kReached = 1;  // a rewardState
    const auto& targets = State().CurrentActivityData->ItemList;
    State().ActivityDic[listed->activityListData->type] = State().CurrentActivityData;
    // Worked out afresh from all targets, so the dot goes out with the first detail in which no
    // target is in state 1.
    SetActivityDot(listed->Type(), std::ranges::any_of(targets, [](const auto& target) {
                     return target->GetRewardState() == kReached;
                   }));
  }
  Publish(EmDataType::NewReachActivityDetail, {msg});
}

// Uses find, since operator[] would add an empty entry for a type that was merely asked about.
Shared<NewReachActivityData> NewReachActivityControl::GetActivityData(int32_t activityType) {
  const auto found = State().ActivityDic.find(activityType);
  return found == State().ActivityDic.end() ? nullptr : found->second;
}

void NewReachActivityControl::SwitchOffNewDots() {
  using enum ActivityType;
  // Each type has a dot of its own, so a new activity of this family has to be added here for its
  // dot to be cleared.
  for (const ActivityType type :
       {NewRecruitReach, NewDiamondReach, NewSeerReach, NewDialReach, NewRuriReach, NewFeteReach})
    SetDot(DotKey(EmRedPointType::NewReachActivityOnce, static_cast<int64_t>(type)), 0);
}

}  // namespace game
