/*
 * Checks dates, zones and named time stamps against fixed instants. Zones are set by rule texts
 * for the length of a test, so results do not hang on the machine's own zone there.
 */
#include "core/calendar.h"

#include <gtest/gtest.h>

#include "support/time_zone.h"

namespace game {
namespace {

using namespace MUtils;

constexpr int64_t kNewYear = 1'704'067'200'000, kMidsummer = 1'719'792'000'000;  // 2024, universal

TEST(Calendar, LocalDatesUseTheOffsetOfTheirInstant) {
  // This zone is one hour ahead in winter and two in summer, so the same universal midnight reads
  // 01:00 in January and 02:00 in July.
  const InTimeZone berlin("CET-1CEST,M3.5.0,M10.5.0/3");
  EXPECT_EQ(FormatLocalTime(kNewYear, "yyyy-MM-dd HH:mm"), "2024-01-01 01:00");
  EXPECT_EQ(FormatLocalTime(kMidsummer, "yyyy-MM-dd HH:mm"), "2024-07-01 02:00");
  EXPECT_EQ(WriteDateTime(AtTimeOfDay(LocalTimeOf(kNewYear), 23, 5, 9, 0)), "2024/01/01 23:05:09");
  constexpr int64_t kTicksTo1970 = 621'355'968'000'000'000, kTicksAMillisecond = 10'000;
  // Ticks are written as they stand: the text says midnight although the zone is an hour ahead.
  EXPECT_EQ(ChineseTextOfTicks(kTicksTo1970 + kNewYear * kTicksAMillisecond), "2024年01月01日00:00:00");
}

TEST(Calendar, TheZoneIsWrittenWithOrWithoutDaylightSaving) {
  // Such rules count hours west of Greenwich as positive, so 3:30 here means -03:30.
  const InTimeZone newfoundland("NST3:30NDT,M3.2.0,M11.1.0");
  const UtcTime summer{std::chrono::milliseconds(kMidsummer)}, winter{std::chrono::milliseconds(kNewYear)};
  EXPECT_EQ(GetTimeZone(true, summer), "-02:30");
  EXPECT_EQ(GetTimeZone(false, summer), "-03:30");
  EXPECT_EQ(GetTimeZone(false, winter), "-03:30");
}

TEST(Calendar, OnlyRealDatesAreRead) {
  EXPECT_EQ(MillisecondsOf(ReadDateTime("2024/01/01 00:00:01").value()), kNewYear + 1000);
  // Refused are a day that February lacks, the hour 24 and a date without a time.
  for (const char* text : {"", " at Foo()", "2024/02/30 00:00:00", "2024/01/01 24:00:00", "2024/01/01"})
    EXPECT_FALSE(ReadDateTime(text)) << text;
}

TEST(Calendar, NamedStampsFollowTheSteadyClock) {
  // Being static, the variable can be used by the lambda without a capture.
  static int64_t steady = 0;
  SetSteadyClock([] { return steady; });
  RecordTimeStamp("chat");
  const int64_t first = RecordedTimeStamp("chat");
  steady += 700;
  RecordTimeStamp("chat");
  EXPECT_EQ(RecordedTimeStamp("chat"), first + 700);
  ForgetTimeStamp("chat");
  EXPECT_EQ(RecordedTimeStamp("chat"), -1);
  // The clock belongs to the whole program, so the test takes its own out again.
  SetSteadyClock(nullptr);
}

TEST(Calendar, TimesOfDayAreCaughtOutOfASentence) {
  std::string text = ":开 08:30-9:00:";
  MaskTimes(text);
  // A time with two-digit hours is masked whole, while 9:00 loses just its colon. Position 3 below
  // counts characters, since 开 takes three bytes.
  EXPECT_EQ(text, "x开 xxxxx-9x00x");
  EXPECT_EQ(MaskedTimeAt(3), "08:30");
}

}  // namespace
}  // namespace game
