/*
 * Takes in the server's time answers and serves its clock, its calendar flags and names marked
 * with club or server. ServerTime sets the zone and the clock, then the refresh deadlines, and
 * only then decides the day flags and tells listeners. The flags need both a time answer and a
 * loaded role, so ServerTime and the role's loading both call NoteRole, and whichever comes second
 * does the work.
 */
#include "data/system/system_data_center.h"

#include "core/calendar.h"
#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data/role/role_screens.h"
#include "data/system/game_days.h"
#include "data_types/SYSTEM_TIME.h"
#include "data_types/worldRedPacketRequestTime.h"
#include "engine/format.h"
#include "framework/prefs/player_prefer_entries.h"
#include "net/wire.h"
#include "shell/format_time.h"

namespace game {
namespace {

constexpr int32_t kGameDayBegins = 5;  // o'clock

struct RoleCalendar {
  bool has_time = false;
  bool new_day = false, new_game_day = false;
  LocalTime red_packet_request;
};
PerLogin<RoleCalendar> role_calendar;

const Registered<RoleFollower> kDaysOfRole{{.loaded = [] {
  PlayerPreferEntries::LimitPanelAutoOpenThisApproch.Set(0);
  SystemDataCenter::NoteRole();
}}};

}  // namespace

void SystemDataCenter::ServerTime(const GC_System_Time_Msg& answer) {
  serverTimeZoneOffsetHours = MUtils::GetTimeZoneHour(answer.timeZone);
  serverTimeZoneOffsetMinutes = MUtils::GetTimeZoneMinute(answer.timeZone);
  // UseServerZone reads the two offsets just stored, and the hour-based day in NoteRole depends on
  // the zone it sets.
  MUtils::UseServerZone();
  SetServerNow(answer.time);
  FollowServerClock();
  dailyRefresh = Deadline::In(answer.countDownTime);
  weeklyRefresh = Deadline::In(answer.weekCountDownTime);
  // An answer without the optional data means a server that is not merged, so an earlier value
  // must not linger.
  isCombineServer = 0;
  if (answer.optionalData) isCombineServer = WireReader(*answer.optionalData).Read<int32_t>();

  role_calendar->has_time = true;
  // This comes before publishing, so that listeners find the day flags already decided.
  NoteRole();
  Publish(EmDataType::SYSTEM_TIME);
  // The clock is asked for again when the daily refresh is due, and that answer sets up the next
  // round.
  AskAtEnd("SystemTimeRefresh", dailyRefresh, [] { SystemCGMessage::CG_Sys_GetTime(true); });
}

void SystemDataCenter::NoteRole() {
  if (!role_calendar->has_time || !RoleDataCenter::State().loaded) return;
  // EnterNewDay stores the day as it answers, so a second time answer on the same day turns the
  // flag back to false.
  role_calendar->new_day = MUtils::EnterNewDay(GetServerTime());
  role_calendar->new_game_day = MUtils::EnterNewDay(GetServerTime(), kGameDayBegins);
}

bool SystemDataCenter::newDay() { return role_calendar->new_day; }
bool SystemDataCenter::newDayByHour5() { return role_calendar->new_game_day; }

int64_t SystemDataCenter::GetServerTime() { return ServerNow(); }
LocalTime SystemDataCenter::GetRemoteServerDateTime() { return ServerDateTime(GetServerTime()); }
LocalTime SystemDataCenter::ConvertTimeSpanToDateTime(int64_t timeStamp) {
  return MUtils::LocalTimeOf(timeStamp);
}

void SystemDataCenter::SetworldRedPacketRequestTime(int64_t timestamp) {
  role_calendar->red_packet_request = ConvertTimeSpanToDateTime(timestamp);
  Publish(EmDataType::worldRedPacketRequestTime);
}

LocalTime SystemDataCenter::worldRedPacketRequestTime() { return role_calendar->red_packet_request; }

std::string SystemDataCenter::CombineClubAndName(const std::string& nickname, const std::string& clubFlag) {
  if (clubFlag.empty()) return nickname;
  // On a merged server the club goes behind the server's part: "S1.Ann" with club "AB" becomes
  // "S1.[AB]Ann". Elsewhere a dot is just part of the name, and the result is "[AB]S1.Ann".
  const size_t dot = isCombineServer > 0 ? nickname.find('.') : std::string::npos;
  if (dot == std::string::npos) return Format("[{0}]{1}", clubFlag, nickname);
  return Format("{0}.[{1}]{2}", nickname.substr(0, dot), clubFlag, nickname.substr(dot + 1));
}

std::string SystemDataCenter::CombineLadderPlayerName(const std::string& nickname, int32_t serverId) {
  // Such a name already carries its server, and a second prefix would double it.
  if (isCombineServer > 0 && nickname.find('.') != std::string::npos) return nickname;
  const int32_t number = RolePort::Get().ServerNumber(serverId);
  // The error is only logged; the name still comes back, with "S0." in front.
  if (number == 0) LogError("serverId is not int gsList,serverid is ", serverId);
  return Format("S{0}.{1}", number, nickname);
}

}  // namespace game
