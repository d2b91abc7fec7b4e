#pragma once

#include <cstdint>

#include "engine/clock.h"

namespace game {

// The phone's reminders, each a row of notificationTemplateVO. A desktop only logs them.
struct NotificationManager {
  static constexpr int32_t NotificationTypeStrength = 1, NotificationTypeEveryDay = 2,
                           NotificationTypeSignIn = 4;

  // The player's switch, which is saved; always off on a server that a store reviews.
  static bool EableNotification();
  static void SetEnableNotification(bool on);
  static void ScheduleAnew();  // all that the player wants, in the language that is now chosen

  // In so many milliseconds; less than 1 cancels the reminder.
  static void SetHangUpFullNotify(int64_t leftTime);
  static void SetMineralNotify(int64_t leftTime);
  static void SetSignInNotify(int64_t leftTime);
  static void SetEveryNotify(int32_t id);  // at the row's fixed time

  static void CancelNotify(int32_t id);
  static void CancelAllNotify();

  // The wait from `now`, lengthened to the morning if it would end in the night.
  static int64_t AvoidNightTime(int64_t time, LocalTime now);
};

}  // namespace game
