/*
 * Checks what depends on the server's clock: the renewed time request, deadlines, free horns, the
 * start of a day, and names on merged servers. Tell delivers a time, a countdown and a zone, and
 * Frame lets seconds pass, so a test can move the clock by an answer or by waiting. The zone
 * defaults to eight hours ahead, which makes kMidnight eight in the morning there.
 */
#include "data/system/system_data_center.h"

#include <gmock/gmock.h>

#include "data/chat/chat_data_center.h"
#include "data/login_timers.h"
#include "data_types/SYSTEM_TIME.h"
#include "support/stores.h"
#include "support/tables.h"
#include "support/time_zone.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

struct ServerCalendarTest : testing::Test, Stores {
  ServerCalendarTest() { LoadTables({}); }  // which tell when a day begins

  static constexpr int64_t kHour = 3'600'000,
                           kMidnight = 19'722 * 24 * kHour;  // the last day of 2023, universal
  void Tell(int64_t time, int64_t count_down = kHour, const char* zone = "+08:00") {
    Receive<GC_System_Time_Msg>([=](auto& answer) {
      answer.time = time;
      answer.countDownTime = count_down;
      answer.timeZone = zone;
    });
  }
};

TEST_F(ServerCalendarTest, TheServersDayEndsWithANewCalendar) {
  // A countdown of 0 is still waited on for 5 seconds; otherwise a server answering 0 would be
  // asked again at once, over and over.
  for (const auto& [count_down, seconds] : {std::pair(60'000, 60), std::pair(0, 5)}) {
    Tell(kMidnight, count_down);
    EXPECT_TRUE(context.data.HasReceived(EmDataType::SYSTEM_TIME));
    EXPECT_NEAR(SystemDataCenter::Now(), kMidnight, 1000);
    Frame(seconds - 1);
    EXPECT_THAT(requests.Take(), IsEmpty());
    Frame(2);
    EXPECT_THAT(requests.Take(), ElementsAre("CG_Sys_GetTime"));
  }
}

TEST_F(ServerCalendarTest, WhatHasEndedByTheServersClockIsNotWaitedFor) {
  Tell(kMidnight);
  int asked = 0;
  AskAtEnd("season", Deadline::In(kHour), [&] { ++asked; });
  Frame(0);
  // The clock is moved by answers, not by waiting. At 59 minutes the deadline of one hour is still
  // ahead; at 61 it has passed and the callback runs, and at 90 it must not run a second time.
  for (const auto& [minutes, times] : {std::pair(0, 0), {59, 0}, {61, 1}, {90, 1}}) {
    Tell(kMidnight + minutes * kHour / 60);
    Frame(0);
    Frame(1);
    EXPECT_EQ(asked, times) << minutes;
  }
}

TEST_F(ServerCalendarTest, ZonesAreReadWithTheirSign) {
  const std::tuple<const char*, int, int> zones[] = {
      {"+05:45", 5, 45}, {"GMT-05:30", -5, -30}, {"UTC", 0, 0}, {"+5", 0, 0}};
  for (const auto& [zone, hours, minutes] : zones) {
    Tell(kMidnight, kHour, zone);
    EXPECT_EQ(SystemDataCenter::serverTimeZoneOffsetHours, hours) << zone;
    EXPECT_EQ(SystemDataCenter::serverTimeZoneOffsetMinutes, minutes) << zone;
  }
}

TEST_F(ServerCalendarTest, FreeHornsComeWithTheServersDayWhateverTheDevicesZone) {
  const InTimeZone device("EST5");
  // 20 hours past universal midnight is 04:00 in the server's zone but 15:00 on the device. Five
  // o'clock is 3600 seconds away, between the 3500 and the 3700 waited below.
  Tell(kMidnight + 20 * kHour, 10 * kHour);  // an hour before five
  ChatDataCenter::RequestTimeEvent();
  Frame(3500);
  EXPECT_THAT(requests.Take(), Not(Contains("CG_Get_FreeTime")));
  Frame(200);
  EXPECT_THAT(requests.Take(), Contains("CG_Get_FreeTime"));
}

TEST_F(ServerCalendarTest, ADayIsNewOnceForTheRoleAndBeginsAtFiveInTheServersZone) {
  Tell(kMidnight);
  // Asking without a role must not use up the day, for the next call still has to find it new.
  EXPECT_FALSE(SystemDataCenter::newDay()) << "no role yet";
  LoadRole();
  EXPECT_TRUE(SystemDataCenter::newDay());
  // 21 hours is 05:00 in the server's zone, where the game day turns. The plain day turns at 24,
  // the universal midnight, and not at the zone's own midnight, which has already passed at 20.
  // Asking marks a day as seen, so 22 gives false again.
  const std::tuple<int, bool, bool> hours[] = {
      {20, false, false}, {21, false, true}, {22, false, false}, {24, true, false}};
  for (const auto& [hour, new_day, new_game_day] : hours) {
    Tell(kMidnight + hour * kHour);
    EXPECT_EQ(SystemDataCenter::newDay(), new_day) << hour;
    EXPECT_EQ(SystemDataCenter::newDayByHour5(), new_game_day) << hour;
  }
}

TEST_F(ServerCalendarTest, AClubsTagFollowsTheServerOfAMergedName) {
  Tell(kMidnight);
  EXPECT_EQ(SystemDataCenter::CombineClubAndName("S12.Ann", "ABC"), "[ABC]S12.Ann");
  // The flag is static, so it is set back at the end to keep other tests unaffected.
  SystemDataCenter::isCombineServer = 1;
  EXPECT_EQ(SystemDataCenter::CombineClubAndName("S12.Ann", "ABC"), "S12.[ABC]Ann");
  // A name that already carries a server keeps it, and the 3 is not added.
  EXPECT_EQ(SystemDataCenter::CombineLadderPlayerName("S12.Ann", 3), "S12.Ann");
  SystemDataCenter::isCombineServer = 0;
}

}  // namespace
}  // namespace game
