#include "data/system/system_data_center.h"

#include <charconv>

#include "net/wire.h"
#include "shell/data_hub.h"
#include "shell/server_clock.h"
#include "shell/timer_schedule.h"

namespace game {
namespace {

// Two digits of "+05:30" behind its sign, with that sign; 0 for what is no offset.
int32_t ZonePart(std::string_view zone, size_t behind_sign) {
  size_t sign = zone.find('+');
  if (sign == std::string_view::npos) sign = zone.find('-');
  if (sign == std::string_view::npos || zone.size() < sign + behind_sign + 2) return 0;
  const char* digits = zone.data() + sign + behind_sign;
  int32_t value = 0;
  if (std::from_chars(digits, digits + 2, value).ptr != digits + 2) return 0;
  return zone[sign] == '-' ? -value : value;
}

}  // namespace

void SystemDataCenter::ServerTime(const GC_System_Time_Msg& answer) {
  serverTimeZoneOffsetHours = ZonePart(answer.timeZone, 1);
  serverTimeZoneOffsetMinutes = ZonePart(answer.timeZone, 4);
  SetServerNow(answer.time);
  receiveSerTimeMsgSerTime = answer.time;
  refreshCountDown = answer.countDownTime;
  refreshCountDown_weekly = answer.weekCountDownTime;
  isCombineServer = 0;
  if (answer.optionalData) isCombineServer = WireReader(*answer.optionalData).Read<int32_t>();

  if (DynamicDataCenter::Exists()) DynamicDataCenter::Current().ReceiveData(EmDataType::SYSTEM_TIME);
  // With a new day the server's calendar is another one.
  if (const Ref<TimerSchedule> timers = TimerSchedule::GetInstance()) {
    timers->AddSchedule(
        "SystemTimeRefresh", [] { SystemCGMessage::CG_Sys_GetTime(true); }, refreshCountDown);
  }
}

int64_t SystemDataCenter::GetServerTime() { return ServerNow(); }

}  // namespace game
