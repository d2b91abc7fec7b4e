/*
 * Tells whether the egg activity is running and decides when its pop-up opens. The decision rests
 * on two things: a trigger that says how the player got here, which is used up once acted on, and
 * a saved preference that remembers whether the pop-up is still owed. The login path sets the
 * preference back to 0, and CheckActivityPopStatus sets it to 1 when the debt is settled.
 */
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

PerLogin<RecruitEggDataCenter::TriggerType> trigger;

}  // namespace

Shared<ActivityList> RecruitEggDataCenter::Current() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::RecruitEggActivity);
  return activity ? activity->activityListData : nullptr;
}

RecruitEggActivityStatus RecruitEggDataCenter::GetActivityStatus() {
  using enum RecruitEggActivityStatus;
  if (!RoleDataCenter::IsFunctionOpened(EmFunctionID::RecruitEgg)) return NO_OPEN;
  const auto activity = Current();
  if (!activity) return NONE;
  // Tested before the kind, so an activity that is over reports END whatever its param. At exactly
  // endTime it still counts as running.
  if (activity->endTime < ServerNow()) return END;
  if (activity->param == "0") return DAILY;
  // Kinds 2 to 4 report NONE here, though CheckActivityPopStatus accepts them as running.
  return activity->param == "1" ? ANNIVERSARY : NONE;
}

void RecruitEggDataCenter::SetTrigger(TriggerType by) { *trigger = by; }

bool RecruitEggDataCenter::TellsAtLogin() {
  return *trigger == TriggerType::LOGIN && GetActivityStatus() == RecruitEggActivityStatus::DAILY &&
         SystemDataCenter::newDay();
}

void RecruitEggDataCenter::TellAtLogin() {
  *trigger = TriggerType::NONE;
  // Makes the player's next click open the pop-up again, even if an earlier one had already done
  // so.
  kEggPopUpSeen.Set(0);
  Open(panels::UIRecruitEggPanel, true);
}

bool RecruitEggDataCenter::CheckActivityPopStatus() {
  const auto activity = Current();
  if (!activity || activity->endTime < ServerNow() || !Contains(kEggActivityKinds, activity->param))
    return false;
  // Reached only while the activity runs; otherwise the trigger is kept for a later call.
  const TriggerType by = std::exchange(*trigger, TriggerType::NONE);
  if (by == TriggerType::AUTO_GOTO) {
    // Being led here automatically counts as having seen it, so no pop-up opens now or at the next
    // click.
    kEggPopUpSeen.Set(1);
  } else if (by == TriggerType::SELF_CLICK && kEggPopUpSeen.Get() == 0) {
    // After this a second click finds 1 and opens nothing, until TellAtLogin writes 0 again.
    kEggPopUpSeen.Set(1);
    Open(panels::UIRecruitEggPanel, false);
  }
  return true;
}

}  // namespace game
