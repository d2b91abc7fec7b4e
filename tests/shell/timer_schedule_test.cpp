/*
 * Checks the timers, first the bare queue and then the component that runs it with the world's
 * frames. The queue reads no clock: each call is told the present time, so a test can jump to any
 * moment. A timer is known by its key, and its time is a delay in milliseconds from the moment it
 * is added.
 */
#include "shell/timer_schedule.h"

#include <gmock/gmock.h>

#include <limits>

#include "engine/scene/world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class TimerQueueTest : public testing::Test {
 protected:
  void Add(const std::string& key, int64_t time, bool everLasting = false) {
    queue.Add(key, Note(key), time, now, everLasting);
  }
  Callback<> Note(const std::string& name) {
    return Callback<>([this, name] { called.push_back(name); });
  }
  // Moves to this moment, updates once and returns the names called in it, leaving the list empty
  // for the next step.
  std::vector<std::string> At(int64_t time) {
    now = time;
    queue.Update(now);
    return std::exchange(called, {});
  }

  TimerQueue queue;
  int64_t now = 0;
  std::vector<std::string> called;
};

TEST_F(TimerQueueTest, RunsWhatIsDueEarliestFirst) {
  Add("late", 2000);
  Add("soon", 1000);
  // A delay below zero is no error: the timer is due at the next update.
  Add("past", -5);
  Add("never", std::numeric_limits<int64_t>::max());
  EXPECT_THAT(At(1), ElementsAre("past"));
  EXPECT_EQ(queue.LeftTime("soon", now), 999);
  EXPECT_THAT(At(999), IsEmpty());
  EXPECT_THAT(At(2000), ElementsAre("soon", "late"));
  EXPECT_THAT(At(9000), IsEmpty());
  EXPECT_EQ(queue.LeftTime("soon", now), 0);
}

TEST_F(TimerQueueTest, RepeatsWithoutCatchingUp) {
  Add("tick", 500, true);
  Add("once", 1200);
  EXPECT_THAT(At(500), ElementsAre("tick"));
  EXPECT_THAT(At(1200), ElementsAre("tick", "once"));
  // Seven intervals have gone by since 1200, but there is one call, and the next is counted from
  // 5000, so it comes at 5500.
  EXPECT_THAT(At(5000), ElementsAre("tick"));
  EXPECT_THAT(At(5499), IsEmpty());
  EXPECT_THAT(At(5500), ElementsAre("tick"));
  // What is due before the next repetition does not wait for it.
  Add("between", 300);
  EXPECT_THAT(At(5800), ElementsAre("between"));
}

TEST_F(TimerQueueTest, ATimerCanBeRemovedInTheFrameInWhichItWasAdded) {
  Add("a", 100, true);
  Add("b", 100);
  queue.Remove("a");
  EXPECT_THAT(At(100), ElementsAre("b"));
}

TEST_F(TimerQueueTest, TheLastAdditionOfAKeyWins) {
  Add("a", 100);
  queue.Remove("a");
  Add("a", 100);
  // Replaces the timer of the same key together with its time, so nothing is left to run at 100.
  queue.Add("a", Note("newer"), 200, now, false);
  EXPECT_THAT(At(100), IsEmpty());
  EXPECT_THAT(At(200), ElementsAre("newer"));

  Add("a", 100);
  EXPECT_THAT(At(201), IsEmpty());
  queue.Remove("a");
  EXPECT_THAT(At(300), IsEmpty());
}

TEST_F(TimerQueueTest, ACallMayAskForItselfAgainOrFail) {
  const Callback<> again([this] {
    // The call adds its own key again and then throws. Neither may be lost: b still runs in the
    // same update, and the new timer, added at 20, is due at 1020.
    called.push_back("again");
    queue.Add("a", Note("second"), 1000, now, false);
    throw GameError("broken timer");
  });
  queue.Add("a", again, 10, now, false);
  Add("b", 20);
  EXPECT_THAT(At(20), ElementsAre("again", "b"));
  EXPECT_THAT(At(1020), ElementsAre("second"));
}

TEST(TimerScheduleTest, RunsWithTheFramesAndForgetsOwnersThatAreGone) {
  World world;
  auto& timers = world.NewNode("Main").AddComponent<TimerSchedule>();
  // The component can be reached through GetInstance only once a frame has run.
  EXPECT_FALSE(TimerSchedule::GetInstance());
  world.Frame(0.5);
  ASSERT_EQ(TimerSchedule::GetInstance(), &timers);

  int calls = 0;
  Node& screen = world.NewNode("screen");
  // The callback belongs to the node, so the repeating timer falls silent when the node is
  // destroyed, without being removed by its key.
  timers.AddSchedule("hint", Callback<>(&screen, [&] { ++calls; }), 1000, true);
  world.Frame(0.5);
  EXPECT_EQ(calls, 0);
  world.Frame(0.5);
  EXPECT_EQ(calls, 1);
  screen.DestroyNow();
  world.Frame(1);
  EXPECT_EQ(calls, 1);
}

}  // namespace
}  // namespace game
