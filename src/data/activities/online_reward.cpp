/*
 * Holds the online reward that the server last announced, for the length of a login. UpdateData
 * fills the state from the message and the reward table, then resets the city buttons and
 * publishes. A null trData is what tells timeLeft and IsRewardShown that nothing waits. A click
 * sends the claim but leaves the reward in place until UpdateData runs again.
 */
#include "data/activities/online_reward.h"

#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/items/rewards.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data/role/city_buttons.h"
#include "data_types/OnlineRewardData.h"
#include "enums/activities.h"
#include "protocol/answers.h"
#include "tables/rows/activities.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int64_t kClaimGap = 3000;  // milliseconds

PerLogin<OnlineRewardState> online_reward;

// Of "kind,id,count|...", where the count may be missing.
Shared<RewardData> FirstTimeReward(std::string_view rewards) {
  // From "1,20,5|2,30,1" this takes "1,20,5". Without a "|", find gives npos and the whole text is
  // used.
  const ProgressParts parts(rewards.substr(0, rewards.find('|')), ',');
  if (parts.size() < 2) return nullptr;
  return MakeRewardData({parts.Int(0), parts.Int(1), parts.Int(2)});
}

const AnswerHandlers kOnlineRewardHandlers{OnlineRewardDataCenter::UpdateData};

}  // namespace

const OnlineRewardState& OnlineRewardDataCenter::State() { return *online_reward; }

void OnlineRewardDataCenter::UpdateData(const Shared<GC_Online_TimeReward_Msg>& msg) {
  const int32_t id = msg->timeRewardId;
  // An id of 0 or below means no reward and is not logged; a positive id without a row is logged,
  // then handled the same way.
  const auto row = id > 0 ? timeRewardTemplateVODataCenter::GetTemplateVO(id, false) : nullptr;
  if (id > 0 && !row) LogInfo("timeReward is null by ID:", id, " in timeRewardTemplateVO");
  online_reward->trData = row;
  online_reward->rData = row ? FirstTimeReward(row->TimeReward) : nullptr;
  online_reward->reachTime = msg->remainingTime;
  ResetCityButtons();
  Publish(EmDataType::OnlineRewardData, {msg});
}

int64_t OnlineRewardDataCenter::timeLeft() { return State().trData ? State().reachTime.Left() : -1; }

void OnlineRewardDataCenter::OnBtnClick() {
  // The exchange sets the flag and returns its old value, so the first click passes and later ones
  // are dropped until the timer clears it, answer or not.
  if (std::exchange(online_reward->clickGap, true)) return;
  StartLoginTimer("OnlineRewardClickGap", kClaimGap, [] { online_reward->clickGap = false; });
  NewguideCGMessage::CG_Online_TimeReward(true);
  RolePort::Get().OnlineRewardClaimed();
}

bool OnlineRewardDataCenter::IsRewardShown() {
  const auto row = State().trData;
  return row && (row->ID != StaticDataCenter::GetConstVO()->advertisementDetermine ||
                 !ListedActivities::IsActivityOpen(ActivityType::AdvertRouletteActivity));
}

}  // namespace game
