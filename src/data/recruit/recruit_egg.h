#pragma once

#include "protocol/activity.h"
#include "protocol/recruit.h"

namespace game {

enum class RecruitEggActivityStatus { NO_OPEN, NONE, ANNIVERSARY, DAILY, END };

// The hero egg activity, and when its pop-up opens.
class RecruitEggDataCenter {
 public:
  enum class TriggerType { NONE, LOGIN, SELF_CLICK, AUTO_GOTO };

  static Shared<ActivityList> Current();  // null while none is listed
  static RecruitEggActivityStatus GetActivityStatus();
  static void SetTrigger(TriggerType trigger);
  static bool TellsAtLogin();  // the player has just come, and has yet to hear of it
  static void TellAtLogin();   // by the pop-up
  // For the Playhouse, which shows the activity: whether it is running. Uses up the trigger, and opens the
  // pop-up if that calls for it.
  static bool CheckActivityPopStatus();
};

}  // namespace game
