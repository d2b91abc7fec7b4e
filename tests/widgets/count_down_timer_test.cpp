/*
 * Checks a timer that writes the time left into a label and calls back at a warning point and at
 * the end. The fixture makes the steady clock follow the test world's real time, so a deadline
 * comes nearer as the tests run frames of chosen lengths. The callbacks add to ended and warned,
 * which shows both whether and how often they ran.
 */
#include "widgets/texts/count_down_timer.h"

#include <gmock/gmock.h>

#include "core/calendar.h"
#include "support/interface.h"

namespace game {
namespace {

class CountDownTest : public testing::Test, protected Interface {
 protected:
  CountDownTest() {
    SetSteadyClock([] { return static_cast<int64_t>(World::Current().Clock().real_time * 1000); });
    Frame();
  }
  // Runs before the base class Interface is destroyed, so the clock no longer asks for a world
  // that is going away.
  ~CountDownTest() override { SetSteadyClock(nullptr); }
  Callback<> Count(int& calls) {
    return Callback<>([&calls] { ++calls; });
  }

  UILabel& label = Add<UILabel>("left");
  UICountDownTimer& timer = label.node().AddComponent<UICountDownTimer>();
  int ended = 0, warned = 0;
};

TEST_F(CountDownTest, WritesHoursMinutesAndSeconds) {
  // 3725 seconds are 1 hour, 2 minutes and 5 seconds. The extra 100 ms outlast the first frame of
  // 62.5 ms, and the text drops fractions of a second.
  timer.StartCountDown(Deadline::In(3725000 + 100));
  Frame(0.0625);
  EXPECT_EQ(label.Text(), "01:02:05");
  Frame(1);
  EXPECT_EQ(label.Text(), "01:02:04");
}

TEST_F(CountDownTest, WarnsAndEndsOnceForEachStartThatHasTimeLeft) {
  timer.SetWarning(2000, Count(warned));
  for (int round = 1; round <= 2; ++round) {
    // The checks come with 2.5 seconds left, then 1, then after the end, on either side of the
    // warning at 2.
    timer.StartCountDown(Deadline::In(3000), Count(ended));
    Frame(0.5);
    EXPECT_EQ(warned, round - 1);
    Frames(3, 0.5);
    EXPECT_EQ(warned, round);
    EXPECT_EQ(ended, round - 1);
    Frames(5, 0.5);
    EXPECT_EQ(ended, round);
    EXPECT_EQ(label.Text(), "00:00:00");
  }
  timer.StartCountDown(Deadline::In(0), Count(ended));
  Frames(2);
  EXPECT_EQ(ended, 2);
  EXPECT_EQ(warned, 2);
}

TEST_F(CountDownTest, AnEndThatHasPassedHasItsOutcomeOnce) {
  const Deadline end = Deadline::In(0);
  // Checked after 2, 4, 6 and 8 seconds: the outcome comes between 4 and 6, although the same
  // deadline is started again before each frame.
  for (const int outcomes : {0, 0, 1, 1}) {  // redraws don't put it off
    timer.StartCountDown(end, Count(ended));
    Frame(2);
    EXPECT_EQ(ended, outcomes);
  }
  timer.StartCountDown(Deadline::In(0), Count(ended));  // the answer has told the same again
  Frame(6);
  EXPECT_EQ(ended, 1);
  timer.StartCountDown(Deadline::In(1000), Count(ended));
  Frame(0.5);
  timer.StartCountDown(Deadline(), Count(ended));  // none any more
  Frame(2);
  EXPECT_EQ(ended, 1);
  EXPECT_EQ(label.Text(), "00:00:00");
}

TEST_F(CountDownTest, AsksAtTheEndButNotWithinFiveSeconds) {
  for (const int seconds : {1, 7}) {
    timer.AskAtEnd(Deadline::In(seconds * 1000), Count(ended));
    // Stops half a second short, at 4.5 and 6.5 seconds; the next frame passes 5 and 7.
    Frame(std::max(seconds, 5) - 0.5);
    EXPECT_EQ(std::exchange(ended, 0), 0);
    Frame(1);
    EXPECT_EQ(std::exchange(ended, 0), 1);
  }
  timer.AskAtEnd(Deadline(), Count(ended));
  Frame(10);
  EXPECT_EQ(ended, 0);

  const Deadline end = Deadline::In(1000);
  for (const int asked : {0, 0, 1, 1}) {  // redraws don't put it off
    timer.AskAtEnd(end, Count(ended));
    Frame(2);
    EXPECT_EQ(ended, asked);
  }
}

TEST_F(CountDownTest, WaitsWhileItIsHiddenOrStopped) {
  timer.StartCountDown(Deadline::In(2000), Count(ended));
  label.node().SetUiHidden(true);
  Frame(5);
  EXPECT_EQ(ended, 0);
  label.node().SetUiHidden(false);
  timer.SetCounting(false);
  Frame(1);
  EXPECT_EQ(ended, 0);
  // The deadline passed during the wait, so the callback comes with the next frame.
  timer.SetCounting(true);
  Frame(0.1);
  EXPECT_EQ(ended, 1);
}

TEST_F(CountDownTest, LeavesTheTextToAFormatter) {
  timer.SetShowTimeFunc(
      {&timer, [](int64_t left, UILabel& on) { on.SetText(std::to_string(left / 60000)); }});
  timer.StartCountDown(Deadline::In(600500));
  Frame(0.25);
  EXPECT_EQ(label.Text(), "10");
}

TEST_F(CountDownTest, StandsStillWithTheGame) {
  world.SetTimeScale(0);
  timer.StartGameTime(1000, Count(ended));
  Frame(5);
  EXPECT_EQ(ended, 0);
  world.SetTimeScale(1);
  Frame(1);
  EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace game
