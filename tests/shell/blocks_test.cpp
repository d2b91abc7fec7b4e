/*
 * Checks three small blocks: a slot that passes a call on to the screen filled in last, deadlines
 * that follow the server's time, and a pause that lasts until its last token is let go.
 */
#include <gmock/gmock.h>

#include <limits>

#include "core/calendar.h"
#include "core/deadline.h"
#include "engine/scene/world.h"
#include "shell/screen_slot.h"
#include "shell/tokens.h"

namespace game {
namespace {

TEST(ScreenSlot, ReachesTheNewestOpenScreenOrNobody) {
  struct Counter {
    int Add(int more) { return sum += more; }
    int sum = 0;
  } first, second;
  using Slot = ScreenSlot<Counter>;
  EXPECT_EQ(Slot::Call(&Counter::Add, 1), 0);
  auto first_open = Slot::Fill(first), second_open = Slot::Fill(second);
  Slot::Call(&Counter::Add, 2);
  first_open = nullptr;
  // Only the second counter is called, with 2 and then 3, hence 5; letting go of the older one
  // doesn't disturb it.
  EXPECT_EQ(Slot::Call(&Counter::Add, 3), 5);
  second_open = nullptr;
  Slot::Call(&Counter::Add, 4);
  EXPECT_EQ(first.sum + second.sum, 5);
}

TEST(Deadline, RunsOnTheServersClock) {
  static int64_t steady = 0;
  SetSteadyClock([] { return steady; });
  SetServerNow(1'000'000);
  const Deadline soon = Deadline::In(500), never = Deadline::In(std::numeric_limits<int64_t>::max());
  steady += 200;
  EXPECT_EQ(soon.Left(), 300);
  // The deadline is at 1'000'500, so the server's correction alone passes it, although the steady
  // clock stands still.
  SetServerNow(1'000'600);
  EXPECT_TRUE(soon.Passed());
  EXPECT_FALSE(never.Passed());
  EXPECT_TRUE(Deadline().Passed());
  SetSteadyClock(nullptr);
}

TEST(PauseToken, TheGameRunsAtItsLatestSpeedWhenTheLastPauseEnds) {
  World world;
  PauseToken menu = PauseGame(), guide = PauseGame();
  world.SetTimeScale(2);
  menu = nullptr;
  world.Frame(1);
  EXPECT_EQ(world.Clock().time, 0);
  guide = nullptr;
  world.Frame(1);
  EXPECT_EQ(world.Clock().time, 2);
}

}  // namespace
}  // namespace game
