#include "data/recruit/recruit_egg.h"

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/UIRecruitEggPanel.h"

namespace game {
namespace {

constexpr std::string_view kEggActivityKinds[] = {"0", "1", "2", "3", "4"};
// At 0 the pop-up opens once more when the player next goes to the recruit by himself.
constexpr PreferEntry<int32_t> kEggPopUpSeen{"RecruitEggActivityPopFlag"};

PerLogin<RecruitEggDataCenter::Data> egg;

}  // namespace

RecruitEggDataCenter::Data& RecruitEggDataCenter::State() { return *egg; }

RecruitEggDataCenter::Activity RecruitEggDataCenter::Current() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::RecruitEggActivity);
  return activity ? activity->activityListData : nullptr;
}

RecruitEggActivityStatus RecruitEggDataCenter::GetActivityStatus(const Activity& activity) {
  using enum RecruitEggActivityStatus;
  egg->activityStartTime = egg->activityEndTime = 0;
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::RecruitEgg)) return NO_OPEN;
  if (!activity) return NONE;
  egg->activityStartTime = activity->startTime;
  egg->activityEndTime = activity->endTime;
  if (activity->endTime < ServerNow()) return END;
  if (activity->param == "0") return DAILY;
  return activity->param == "1" ? ANNIVERSARY : NONE;
}

bool RecruitEggDataCenter::CheckActivityPopStatus(const Activity& activity) {
  const RecruitEggActivityStatus status = GetActivityStatus(activity);
  if (!activity) return false;
  egg->activityStartTime = activity->startTime;
  egg->activityEndTime = activity->endTime;
  if (activity->endTime < ServerNow() || !Contains(kEggActivityKinds, activity->param)) return false;
  const TriggerType trigger = std::exchange(egg->curTriggerType, TriggerType::NONE);
  if (trigger == TriggerType::LOGIN && status == RecruitEggActivityStatus::DAILY &&
      SystemDataCenter::newDay()) {
    Open(panels::UIRecruitEggPanel, true);
    kEggPopUpSeen.Set(0);
  } else if (trigger == TriggerType::AUTO_GOTO) {
    kEggPopUpSeen.Set(1);
  } else if (trigger == TriggerType::SELF_CLICK && kEggPopUpSeen.Get() == 0) {
    kEggPopUpSeen.Set(1);
    Open(panels::UIRecruitEggPanel, false);
  }
  return true;
}

}  // namespace game
