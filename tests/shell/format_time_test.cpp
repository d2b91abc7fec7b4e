#include "shell/format_time.h"

#include <gtest/gtest.h>

#include "shell/server_clock.h"
#include "shell/texts.h"
#include "support/time_zone.h"

namespace game {
namespace {

using namespace MUtils;

struct TimeTexts : testing::Test {
  TimeTexts() {
    ZururUzurezivoriz::Install(
        "ActivityDayLanguage =  days\nId_General_Day = d\nclub_accuse  value6 = h\nclub_accuse  value7 = "
        "m\nclub_accuse  value8 = s\n"
        "TimeFormat_Day_Hour = {0}d{1}h\nMAIL_TIME_SECOND = now\nMAIL_TIME_HOUR = {0}h\n"
        "interfaceId74 = {0}m\nMineral_ReportTimeDay = {0}d\nyear = Y\nmoon = M\nday = D");
    SetServerZoneMinutes(5 * 60 + 30);
  }
  ~TimeTexts() override {
    SetServerZoneMinutes(0);
    ZururUzurezivoriz::Clear();
  }
};

TEST_F(TimeTexts, Durations) {
  SetServerNow(10'000'000);
  const std::pair<std::string, std::string> cases[] = {{GetFormatTime(86'400'500), "1d"},
                                                       {GetFormatTime(86'401'000), "2d"},
                                                       {GetFormatTime(3'723'000), "01h02m03s"},
                                                       {GetHourMinuteSecondString(90'000'000), "25:00:00"},
                                                       {GetHourMinSecond(90'000), "01:00:00"},
                                                       {GetDayHourMinSecond(90'061), "01day01:01:01"},
                                                       {GetMinuteSecondString(3'723'999), "62:03"},
                                                       {GetMinuteSecondString(63.9f), "01:03"},
                                                       {GetDayHour(180'000), "2d2h"},
                                                       {GetTimeDescription(59'999), "now"},
                                                       {GetTimeDescription(60'000), "1m"},
                                                       {GetTimePass(59'999), ""},
                                                       {GetTimePass(86'400'000), "1d"},
                                                       {GetTimeDesc(2'000), "2h"},
                                                       {GetTimeDesc(20'000), "now"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST_F(TimeTexts, DatesShowTheServersClockWhateverTheDevicesZone) {
  const InTimeZone device("EST5");
  constexpr int64_t kStamp = 1'704'067'199'000;  // the last second of 2023, universal
  const std::pair<std::string, std::string> cases[] = {
      {GetTimeFormat(kStamp), "2024Y01M01D05:29:59"},
      {GetTimeFormat(kStamp, true, true, true, false, false, false, "-"), "2024-01-01"},
      {GetTimeFormats(kStamp, false, true, true, true, true, false, ".", "|"), "01.01|05:29"},
      {GetTimeFormatWithXiegang(kStamp), "2024/01/01 05:29:59"},
      {ConvertTimeForCurrentTimeZone("5:00"), "18:30"},
      {ConvertTimeForCurrentTimeZone("5:00:00"), "5:00:00"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST_F(TimeTexts, WhatIsLeftInTheFormsOfTheScreens) {
  using enum TimeLeftForm;
  constexpr int64_t kDay = 86'400'000, kRest = 2 * kDay + 11'045'000;
  const std::tuple<TimeLeftForm, std::string, std::string, std::string> cases[] = {
      {Clock, "24:00:00", "24:00:00", "51:04:05"},
      {BegunDays, "24:00:00", "2 days", "3 days"},
      {DaysHoursMinutes, "1d 00:00", "1d 00:00", "2d 03:04"},
      {DaysClock, "1d 00:00:00", "1d 00:00:00", "2d 03:04:05"},
      {AlwaysDaysClock, "1d 00:00:00", "1d 00:00:00", "2d 03:04:05"}};
  for (const auto& [form, a_day, more, rest] : cases) {
    EXPECT_EQ(std::tuple(TimeLeftText(kDay, form), TimeLeftText(kDay + 1, form), TimeLeftText(kRest, form)),
              std::tuple(a_day, more, rest));
    EXPECT_EQ(TimeLeftText(59'999, form), form == AlwaysDaysClock ? "0d 00:00:59" : "00:00:59");
  }
}

}  // namespace
}  // namespace game
