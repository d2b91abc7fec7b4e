/*
 * Decides whether a moment falls on a later day than the one stored on this device, and puts the
 * server's time zone in use. A moment becomes a year and a day of that year, which EnterDay
 * compares with two saved numbers and stores if later. The universal day and the hour-based day
 * have separate keys, so neither uses up the other.
 */
#include "data/system/game_days.h"

#include "core/calendar.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/format_time.h"
#include "shell/server_clock.h"

namespace game::MUtils {
namespace {

using YearAndDay = std::pair<int32_t, int32_t>;

// The day counts from 1, so 1 February gives 32.
YearAndDay DayOf(LocalTime time) {
  const auto date = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year year = std::chrono::year_month_day(date).year();
  return {static_cast<int32_t>(year),
          static_cast<int32_t>((date - std::chrono::local_days(year / 1 / 1)).count()) + 1};
}

// Stores the day if it is later than the stored one.
bool EnterDay(YearAndDay today, std::string_view year_key, std::string_view day_key) {
  // Pairs compare the year first, so day 1 of a new year beats day 366 of the old one. With
  // nothing stored, the zeros lose to a real date; an earlier day leaves the store as it is.
  if (today <= YearAndDay(PlayerPreferEntries::GetInt(year_key, 0), PlayerPreferEntries::GetInt(day_key, 0)))
    return false;
  PlayerPreferEntries::SetInt(year_key, today.first);
  PlayerPreferEntries::SetInt(day_key, today.second);
  return true;
}

}  // namespace

bool EnterNewDay(int64_t servTimeSpan) {
  if (!RoleDataCenter::State().loaded) return false;
  const YearAndDay today = DayOf(LocalTime(std::chrono::milliseconds(servTimeSpan)));
  return EnterDay(today, "IsNewYear", "IsNewDay");
}

bool EnterNewDay(int64_t servTimeSpan, int32_t hourBased) {
  if (!RoleDataCenter::State().loaded) return false;
  // With 5, 04:59 on the server's clock face still counts as the day before.
  return EnterDay(DayOf(ServerDateTime(servTimeSpan) - std::chrono::hours(hourBased)), "IsNewYearHourBased",
                  "IsNewDayHourBased");
}

void UseServerZone() {
  const int32_t hours = SystemDataCenter::serverTimeZoneOffsetHours;
  const int32_t minutes = SystemDataCenter::serverTimeZoneOffsetMinutes;
  SetServerZoneMinutes(60 * hours + minutes);
  const std::string device = GetTimeZone(true);
  SystemDataCenter::CSTimeOffsetHours = GetTimeZoneHour(device) - hours;
  SystemDataCenter::CSTimeOffsetMinutes = GetTimeZoneMinute(device) - minutes;
}

}  // namespace game::MUtils
