/*
 * Schedules and cancels the phone's reminders through the platform bridge, with texts and times
 * taken from table rows. The timed setters pass through RemindIn, which remembers the deadline,
 * moves some reminders out of the night and hands over to ScheduleReminder. The remembered
 * deadlines let ScheduleAnew restore the reminders after the player turns them on again. The daily
 * ones are not remembered, as their rows hold all that is needed.
 */
#include "data/system/notification_manager.h"

#include <map>

#include "core/calendar.h"
#include "core/deadline.h"
#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/role/role_data_center.h"
#include "data/role/store_review.h"
#include "engine/platform_bridge.h"
#include "shell/game_settings.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/system.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// When the stores want which reminder, also while the player wants none.
PerLogin<std::map<int32_t, Deadline>> wanted_reminders;

// These are row ids in the table and also the keys of wanted_reminders.
constexpr int32_t kHangUpReminder = 1, kMineralReminder = 2, kSignInReminder = 3;

Ptr<const notificationTemplateVO> ReminderRow(int32_t id) {
  if (notificationTemplateVODataCenter::All().empty()) return nullptr;  // not loaded yet
  return notificationTemplateVODataCenter::GetTemplateVO(id, true);
}

// The bridge takes its arguments by position: id, title, content and type, then whatever the
// method adds, which is the round and the time for SetNotification.
void CallNotificationUtil(std::string_view method, const notificationTemplateVO& row, const Args& more = {}) {
  Args args = {row.Id, Localization::Get(row.titleid), Localization::Get(row.contentid), row.type};
  args.insert(args.end(), more.begin(), more.end());
  if (PlatformBridge::Exists())
    PlatformBridge::Current().Call("com.korvane.trov.NotificationUtil", method, args);
}

void CancelReminder(const notificationTemplateVO& row) { CallNotificationUtil("CancelNotifycation", row); }

int64_t HourOfDay(LocalTime time) {
  return (time - std::chrono::floor<std::chrono::days>(time)) / std::chrono::hours(1);
}

// Who has logged in during these hours needs no reminder.
bool IsInCancelRange(const notificationTemplateVO& row) {
  // Two zeros mean that the row has no such hours; otherwise midnight logins would match.
  if (row.pushMinTime == 0 && row.pushMaxTime == 0) return false;
  const int64_t hour = HourOfDay(MUtils::LocalTimeOf(RoleDataCenter::State().loginTime));
  // Both ends count as whole hours: with 8 and 10, a login at 10:59 is still in the range.
  return hour >= row.pushMinTime && hour <= row.pushMaxTime;
}

void ScheduleReminder(const notificationTemplateVO& row, int64_t time) {
  // Cancelling comes first, so a reminder that is switched off or not needed also loses its
  // earlier schedule.
  CancelReminder(row);
  if (NotificationManager::EableNotification() && !IsInCancelRange(row))
    CallNotificationUtil("SetNotification", row, {row.round, time});
}

void RemindIn(int32_t id, std::string_view operation, int64_t leftTime) {
  // The deadline is stored before any of the checks below, so that a wish made while reminders are
  // off is still known to ScheduleAnew.
  KXDebug::LogT(Join("NotificationManager ", operation, " leftTime : ", leftTime));
  (*wanted_reminders)[id] = Deadline::In(leftTime);
  // The hang-up reminder stops here when reminders are off. The others go on to ScheduleReminder,
  // which then cancels without setting.
  if (id == kHangUpReminder && !NotificationManager::EableNotification()) return;
  if (leftTime < 1) return NotificationManager::CancelNotify(id);
  const auto row = ReminderRow(id);
  if (!row) return;
  const bool avoids_night = row->type == NotificationManager::NotificationTypeStrength;
  ScheduleReminder(
      *row, avoids_night ? NotificationManager::AvoidNightTime(leftTime, ToLocal(UtcNow())) : leftTime);
}

}  // namespace

bool NotificationManager::EableNotification() {
  return GameSettingData::GetPushMessageStatus() == PushMessageStatus::ENABLE && !IsIOSAuditServer();
}

void NotificationManager::SetEnableNotification(bool on) {
  GameSettingData::SetPushMessageType(on ? PushMessageStatus::ENABLE : PushMessageStatus::DISABLE);
  // The setting must be saved first, because ScheduleAnew goes through EableNotification, which
  // reads it.
  on ? ScheduleAnew() : CancelAllNotify();
}

void NotificationManager::ScheduleAnew() {
  // The loop runs over a copy, since RemindIn writes to the map itself.
  for (const auto& [id, due] : std::map(*wanted_reminders)) {
    if (!due.Passed()) RemindIn(id, "ScheduleAnew", due.Left());
  }
  for (const notificationTemplateVO& row : notificationTemplateVODataCenter::All()) {
    if (row.type == NotificationTypeEveryDay) SetEveryNotify(row.Id);
  }
}

void NotificationManager::SetHangUpFullNotify(int64_t leftTime) {
  RemindIn(kHangUpReminder, "SetHangUpFullNotify", leftTime);
}
void NotificationManager::SetMineralNotify(int64_t leftTime) {
  RemindIn(kMineralReminder, "SetMineralNotify", leftTime);
}
void NotificationManager::SetSignInNotify(int64_t leftTime) {
  RemindIn(kSignInReminder, "SetSignInNotify", leftTime);
}

void NotificationManager::SetEveryNotify(int32_t id) {
  const auto row = EableNotification() ? ReminderRow(id) : nullptr;
  if (!row) return;
  KXDebug::LogT(Join("NotificationManager SetEveryNotify FixTime:", id));
  // The row's parameter is passed on as it stands, without the shift out of the night.
  ScheduleReminder(*row, row->parameter);
}

void NotificationManager::CancelNotify(int32_t id) {
  if (const auto row = ReminderRow(id)) CancelReminder(*row);
}

void NotificationManager::CancelAllNotify() {
  for (const notificationTemplateVO& row : notificationTemplateVODataCenter::All()) CancelReminder(row);
}

// Say the night runs from 22 to 8 and it is 20:00. A wait of three hours would end at 23:00, so it
// becomes twelve hours, until 08:00 the next day. A wait of seven hours would end at 03:00 and
// also becomes twelve, because the morning of the target's own date is still ahead. A wait that
// ends at noon stays as it is.
int64_t NotificationManager::AvoidNightTime(int64_t time, LocalTime now) {
  const auto constants = StaticDataCenter::GetConstVO();
  const LocalTime target = now + std::chrono::milliseconds(time);
  const LocalTime morning = MUtils::AtTimeOfDay(target, constants->notificationavoidendtime, 0, 0, 0);
  if (HourOfDay(target) >= constants->notificationavoidbegintime)
    return (morning + std::chrono::days(1) - now).count();
  return (std::max(target, morning) - now).count();
}

}  // namespace game
