/*
 * Flies one part to a target while the game is paused, and lets two reset countdowns run past
 * their end. The nodes hang below one root, which the fixture destroys when a test is over.
 */
#include "data/system/system_data_center.h"
#include "engine/scene/world.h"
#include "framework/anim/part_motions.h"
#include "shell/tokens.h"
#include "support/game_test.h"
#include "widgets/texts/refresh_count_down.h"

namespace game {
namespace {

class SmallPartsTest : public GameTest {
 protected:
  ~SmallPartsTest() override { root.DestroyNow(); }
  Node& Child() { return World::Current().NewNode("part", &root); }
  Node& root = World::Current().NewNode("parts");
};

TEST_F(SmallPartsTest, AFlightEndsWhilePausedAndRepeatsFromItsFirstStart) {
  auto& flight = Child().AddComponent<MoveToTargetAnimation>();
  // Each call of Child() makes a new node, so the moved object and the target are two different
  // nodes.
  flight.moveObject = &Child();
  flight.target = &Child();
  flight.target->SetPosition({100, 0, 0});
  const auto pause = PauseGame();
  int arrivals = 0;
  for (int play = 0; play < 2; ++play) {
    flight.Play([&] { ++arrivals; });
    Frames(1, 0.5);
    // The second play begins with the part at 100, so a value near 4 also shows that it went back
    // to 0.
    EXPECT_NEAR(flight.moveObject->Position().x, 4, 0.01) << "a long frame counts as a short one";
    Frames(30);
    EXPECT_FLOAT_EQ(flight.moveObject->Position().x, 100);
  }
  EXPECT_EQ(arrivals, 2);
}

TEST_F(SmallPartsTest, CountDownsGoOnWithTheNextReset) {
  GC_System_Time_Msg time;
  time.time = SystemDataCenter::Now();
  time.countDownTime = 6000;
  SystemDataCenter::ServerTime(time);
  std::vector<Ref<UILabel>> labels;
  for (int count = 0; count < 2; ++count) {
    Node& node = Child();
    // The node stays inactive while it is put together, so the controller has its timer before the
    // node becomes active.
    node.SetActive(false);
    labels.push_back(&node.AddComponent<UILabel>());
    auto& timer = node.AddComponent<UICountDownTimer>();
    node.AddComponent<UIRefreshTimeCountDownCtrl>().timeCtrl = &timer;
    node.SetActive(true);
  }
  Frames(200);
  Settle();
  Frames(30);
  // Time left only shrinks within a period, so more than the 6000 it began with means that the
  // next period is running.
  EXPECT_GT(SystemDataCenter::dailyRefresh.Left(), 6000);
  for (const auto& label : labels) EXPECT_NE(label->Text(), "00:00:00");
}

}  // namespace
}  // namespace game
