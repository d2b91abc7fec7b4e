#include "data/system/system_data_center.h"

#include <charconv>

#include "core/lifetime.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "engine/format.h"
#include "net/wire.h"
#include "shell/server_clock.h"
#include "tables/rows/constants.h"
#include "tables/static_data_center.h"
#include "ui/framework/prefs/player_prefer_entries.h"

namespace game {
namespace {

using std::chrono::days, std::chrono::hours, std::chrono::milliseconds, std::chrono::minutes;

constexpr int64_t kMinRefreshWait = 10'000;  // a count-down of 0 must not ask again at every answer
constexpr hours kGameDayBegins{5};

struct RoleCalendar {
  bool has_time = false;
  bool new_day = false, new_game_day = false;
  LocalTime red_packet_request;
};
PerLogin<RoleCalendar> role_calendar;

// Remembers the day as year and day of the year, and returns whether it is later than the one remembered.
bool EnterDay(milliseconds time, std::string_view year_key, std::string_view day_key) {
  const std::chrono::sys_days date{std::chrono::floor<days>(time)};
  const std::chrono::year year = std::chrono::year_month_day(date).year();
  const auto day = static_cast<int32_t>((date - std::chrono::sys_days(year / 1 / 1)).count()) + 1;
  const std::pair today(static_cast<int32_t>(year), day);
  if (today <= std::pair(PlayerPreferEntries::GetInt(year_key, 0), PlayerPreferEntries::GetInt(day_key, 0)))
    return false;
  PlayerPreferEntries::SetInt(year_key, today.first);
  PlayerPreferEntries::SetInt(day_key, today.second);
  return true;
}

minutes ServerZone() {
  return hours(SystemDataCenter::serverTimeZoneOffsetHours) +
         minutes(SystemDataCenter::serverTimeZoneOffsetMinutes);
}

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
  refreshCountDown_ = answer.countDownTime;
  refreshCountDown_weekly_ = answer.weekCountDownTime;
  isCombineServer = 0;
  if (answer.optionalData) isCombineServer = WireReader(*answer.optionalData).Read<int32_t>();

  role_calendar->has_time = true;
  NoteRole();
  Publish(EmDataType::SYSTEM_TIME);
  StartLoginTimer("SystemTimeRefresh", std::max(refreshCountDown_, kMinRefreshWait),
                  [] { SystemCGMessage::CG_Sys_GetTime(true); });
}

void SystemDataCenter::NoteRole() {
  if (!role_calendar->has_time || !RoleDataCenter::State().loaded) return;
  const milliseconds now(GetServerTime());
  role_calendar->new_day = EnterDay(now, "IsNewYear", "IsNewDay");
  role_calendar->new_game_day =
      EnterDay(now + ServerZone() - kGameDayBegins, "IsNewYearHourBased", "IsNewDayHourBased");
  PlayerPreferEntries::LimitPanelAutoOpenThisApproch.Set(0);
}

bool SystemDataCenter::newDay() { return role_calendar->new_day; }
bool SystemDataCenter::newDayByHour5() { return role_calendar->new_game_day; }

bool SystemDataCenter::IsNewDay(int64_t since) {
  const milliseconds then(since), now(GetServerTime());
  const days today = std::chrono::floor<days>(now);
  const auto refresh = today + hours(StaticDataCenter::GetConstVO()->refreshTime);
  return std::chrono::floor<days>(then) != today || (then < refresh && now >= refresh);
}

int64_t SystemDataCenter::GetServerTime() { return ServerNow(); }
LocalTime SystemDataCenter::GetRemoteServerDateTime() {
  return LocalTime(milliseconds(GetServerTime()) + ServerZone());
}
LocalTime SystemDataCenter::ConvertTimeSpanToDateTime(int64_t timeStamp) {
  return ToLocal(UtcTime(milliseconds(timeStamp)));
}

void SystemDataCenter::SetworldRedPacketRequestTime(int64_t timestamp) {
  role_calendar->red_packet_request = ConvertTimeSpanToDateTime(timestamp);
  Publish(EmDataType::worldRedPacketRequestTime);
}

LocalTime SystemDataCenter::worldRedPacketRequestTime() { return role_calendar->red_packet_request; }

std::string SystemDataCenter::CombineClubAndName(const std::string& nickname, const std::string& clubFlag) {
  if (clubFlag.empty()) return nickname;
  const size_t dot = isCombineServer > 0 ? nickname.find('.') : std::string::npos;
  if (dot == std::string::npos) return Format("[{0}]{1}", clubFlag, nickname);
  return Format("{0}.[{1}]{2}", nickname.substr(0, dot), clubFlag, nickname.substr(dot + 1));
}

std::string SystemDataCenter::CombineLadderPlayerName(const std::string& nickname, int32_t serverId) {
  if (isCombineServer > 0 && nickname.find('.') != std::string::npos) return nickname;
  const int32_t number = RolePort::Get().ServerNumber(serverId);
  if (number == 0) LogError("serverId is not int gsList,serverid is ", serverId);
  return Format("S{0}.{1}", number, nickname);
}

}  // namespace game
