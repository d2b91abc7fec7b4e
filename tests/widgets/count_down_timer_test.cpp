#include "widgets/texts/count_down_timer.h"

#include <gmock/gmock.h>

#include "support/interface.h"

namespace game {
namespace {

class CountDownTest : public testing::Test, protected Interface {
 protected:
  CountDownTest() { Frame(); }
  Callback<> Count(int& calls) {
    return Callback<>([&calls] { ++calls; });
  }

  UILabel& label = Add<UILabel>("left");
  UICountDownTimer& timer = label.node().AddComponent<UICountDownTimer>();
  int ended = 0, warned = 0;
};

TEST_F(CountDownTest, WritesHoursMinutesAndSeconds) {
  timer.StartCountDown(3725000 + 100);
  Frame(0.0625);
  EXPECT_EQ(label.Text(), "01:02:05");
  Frame(1);
  EXPECT_EQ(label.Text(), "01:02:04");
  timer.StartCountDown(360000000 + 100);
  Frame(0.0625);
  EXPECT_EQ(label.Text(), "100:00:00");
}

TEST_F(CountDownTest, WarnsAndEndsOnceForEachStart) {
  for (int round = 1; round <= 2; ++round) {
    timer.StartCountDown(3000, Count(ended), UICountDownTimer::TimerType::SystemTime, 2000, Count(warned));
    Frame(0.5);
    EXPECT_EQ(warned, round - 1);
    Frames(3, 0.5);
    EXPECT_EQ(warned, round);
    EXPECT_EQ(ended, round - 1);
    Frames(5, 0.5);
    EXPECT_EQ(ended, round);
    EXPECT_EQ(label.Text(), "00:00:00");
  }
  timer.StartCountDown(-5, Count(ended));
  Frame();
  EXPECT_EQ(ended, 3);
  EXPECT_EQ(warned, 2);
}

TEST_F(CountDownTest, WaitsWhileItIsHiddenOrStopped) {
  timer.StartCountDown(2000, Count(ended));
  label.node().SetUiHidden(true);
  Frame(5);
  EXPECT_EQ(ended, 0);
  label.node().SetUiHidden(false);
  timer.SetIsTime(false);
  Frame(1);
  EXPECT_EQ(ended, 0);
  timer.SetIsTime(true);
  Frame(0.1);
  EXPECT_EQ(ended, 1);
}

TEST_F(CountDownTest, LeavesTheTextToAFormatter) {
  timer.SetShowTimeFunc(
      {&timer, [](int64_t left, UILabel& on) { on.SetText(std::to_string(left / 60000)); }});
  timer.StartCountDown(600500);
  Frame(0.25);
  EXPECT_EQ(label.Text(), "10");
}

TEST_F(CountDownTest, StandsStillWithTheGame) {
  world.SetTimeScale(0);
  timer.StartCountDown(1000, Count(ended), UICountDownTimer::TimerType::EngineTime);
  Frame(5);
  EXPECT_EQ(ended, 0);
  world.SetTimeScale(1);
  Frame(1);
  EXPECT_EQ(ended, 1);
}

}  // namespace
}  // namespace game
