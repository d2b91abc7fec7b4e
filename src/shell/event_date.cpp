/*
 * Words a date by filling text templates with the day, the month's name and the year; MomentText
 * builds on DateText and adds the time.
 */
#include "shell/event_date.h"

#include "core/deadline.h"
#include "shell/texts.h"

namespace game {
namespace {

// Rounds down, so that a time before 1970 also falls on its own day.
std::chrono::year_month_day DayOf(LocalTime time) {
  return std::chrono::year_month_day(std::chrono::floor<std::chrono::days>(time));
}

}  // namespace

std::string DateText(LocalTime time) {
  const auto date = DayOf(time);
  // "This year" is the server's, even if the time passed in was read in another zone.
  const bool is_this_year = date.year() == DayOf(ServerDateTime(ServerNow())).year();
  const auto month = static_cast<unsigned>(date.month());
  return TextOf(is_this_year ? "Time_Date" : "Time_DateOfYear", static_cast<unsigned>(date.day()),
                TextOf(Join("Time_Month", month)), Format("{0:yyyy}", time));
}

std::string MomentText(LocalTime time) {
  return TextOf("Time_Moment", DateText(time), Format("{0:HH:mm}", time));
}

std::string WeekdayText(int32_t day) { return TextOf(Join("Time_Weekday", day)); }

}  // namespace game
