/*
 * Checks the server clock with hand-built parts instead of the shared fixture: a time answer sets
 * the clock and starts a countdown, and its end asks for the time again. The zone text of the same
 * answer is split into hours and minutes.
 */
#include "data/system/system_data_center.h"

#include <gmock/gmock.h>

#include "engine/scene/world.h"
#include "protocol/message_ids.h"
#include "shell/data_hub.h"
#include "shell/timer_schedule.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Stands in for the network and keeps only the message ids, in the order they were sent.
struct Recorder : RequestSink {
  void SendPackage(int16_t id, ByteView, bool, RequestEnded) override { sent.push_back(id); }
  int32_t GenAsnycTransactionId(int16_t) override { return 0; }
  void ReceiveAsyncTransactionId(int32_t, int32_t) override {}
  void ReceiveFeedback(int32_t) override {}
  std::vector<int16_t> sent;
};

TEST(SystemDataCenter, TheServersDayEndsWithANewCalendar) {
  // None of these locals is passed to SystemDataCenter, yet it reaches them, so they must exist
  // before the answer is handled and outlive the frames.
  Recorder requests;
  DynamicDataCenter hub;
  World world;
  world.NewNode("timers").AddComponent<TimerSchedule>();
  world.Frame(0);

  GC_System_Time_Msg answer;
  answer.time = 1'700'000'000'000;
  answer.countDownTime = 60'000;
  SystemDataCenter::ServerTime(answer);
  EXPECT_TRUE(hub.HasReceived(EmDataType::SYSTEM_TIME));
  EXPECT_NEAR(SystemDataCenter::Now(), answer.time, 1000);
  world.Frame(59);
  EXPECT_THAT(requests.sent, IsEmpty());
  world.Frame(2);
  EXPECT_THAT(requests.sent, ElementsAre(NetMessageType::CG_Sys_GetTime));
}

TEST(SystemDataCenter, ZonesAreReadWithTheirSign) {
  // The sign applies to the minutes too, and text without hours and minutes in the full form
  // counts as no offset.
  const std::tuple<const char*, int, int> zones[] = {
      {"+05:45", 5, 45}, {"GMT-05:30", -5, -30}, {"UTC", 0, 0}, {"+5", 0, 0}};
  for (const auto& [zone, hours, minutes] : zones) {
    GC_System_Time_Msg answer;
    answer.timeZone = zone;
    SystemDataCenter::ServerTime(answer);
    EXPECT_EQ(SystemDataCenter::serverTimeZoneOffsetHours, hours) << zone;
    EXPECT_EQ(SystemDataCenter::serverTimeZoneOffsetMinutes, minutes) << zone;
  }
}

}  // namespace
}  // namespace game
