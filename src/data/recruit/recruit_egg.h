#pragma once

#include <cstdint>

#include "protocol/activity.h"
#include "protocol/recruit.h"

namespace game {

enum class RecruitEggActivityStatus { NO_OPEN, NONE, ANNIVERSARY, DAILY, END };

// The hero egg activity, and when its pop-up opens.
class RecruitEggDataCenter {
 public:
  enum class TriggerType { NONE, LOGIN, SELF_CLICK, AUTO_GOTO };
  struct Data {
    int64_t activityStartTime = 0, activityEndTime = 0;
    TriggerType curTriggerType = TriggerType::NONE;
  };
  using Activity = Shared<ActivityList>;  // null while none is listed

  static Data& State();
  static void SetTrigger(TriggerType trigger) { State().curTriggerType = trigger; }
  static RecruitEggActivityStatus GetActivityStatus(const Activity& activity = Current());
  // Whether the activity is running. Uses up curTriggerType, and opens the pop-up if that calls for it.
  static bool CheckActivityPopStatus(const Activity& activity = Current());

 private:
  static Activity Current();
};

}  // namespace game
