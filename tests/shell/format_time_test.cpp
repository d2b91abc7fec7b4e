/*
 * Checks the texts for time left, for time gone by and for dates. The fixture installs short
 * templates and a zone of its own, and each test sets the server's time, so the expected texts
 * don't depend on the machine.
 */
#include "shell/event_date.h"

#include <gtest/gtest.h>

#include "shell/server_clock.h"
#include "shell/texts.h"

namespace game {
namespace {

using namespace MUtils;

struct TimeTexts : testing::Test {
  TimeTexts() {
    Localization::Install(
        "Time_DaysLeft = {0}d {1:00}:{2:00}\nTime_Date = {0} {1}\nTime_DateOfYear = {0} {1} {2}\n"
        "Time_Moment = {0}, {1}\nTime_Month1 = Jan\nTime_Month12 = Dec\n"
        "MAIL_TIME_SECOND = now\nMAIL_TIME_HOUR = {0}h\n"
        "interfaceId74 = {0}m\nMineral_ReportTimeDay = {0}d");
    SetServerZoneMinutes(5 * 60 + 30);
  }
  ~TimeTexts() override {
    // Zone and texts are global and would otherwise reach the tests that run later.
    SetServerZoneMinutes(0);
    Localization::Clear();
  }
};

TEST_F(TimeTexts, Durations) {
  SetServerNow(10'000'000);
  // 183'845'000 ms are 2 days, 3 hours, 4 minutes and 5 seconds; from a day on the seconds are
  // dropped. For GetTimeDesc, 2'000 lies 8000 seconds back, which rounds down to 2h, while 20'000
  // is still ahead.
  const std::pair<std::string, std::string> cases[] = {{TimeLeftText(-5), "00:00:00"},
                                                       {TimeLeftText(86'399'999), "23:59:59"},
                                                       {TimeLeftText(86'400'000), "1d 00:00"},
                                                       {TimeLeftText(183'845'000), "2d 03:04"},
                                                       {GetTimeDescription(59'999), "now"},
                                                       {GetTimeDescription(60'000), "1m"},
                                                       {GetTimePass(59'999), ""},
                                                       {GetTimePass(86'400'000), "1d"},
                                                       // Moments in seconds, of which it is the 10,000th.
                                                       {GetTimeDesc(2'000), "2h"},
                                                       {GetTimeDesc(20'000), "now"}};
  for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST_F(TimeTexts, DatesNameTheirYearOnlyIfItIsAnother) {
  // In UTC this is the last second of 2023; the zone's 5:30 make it 05:29:59 on 1 January.
  constexpr int64_t kStamp = 1'704'067'199'000, kDay = 86'400'000;  // 1 Jan 2024 on the server's clock
  SetServerNow(kStamp);
  EXPECT_EQ(DateText(kStamp), "1 Jan");
  EXPECT_EQ(MomentText(kStamp), "1 Jan, 05:29");
  EXPECT_EQ(MomentText(kStamp - kDay), "31 Dec 2023, 05:29");
}

}  // namespace
}  // namespace game
