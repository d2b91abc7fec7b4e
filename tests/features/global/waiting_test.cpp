#include "engine/input.h"
#include "engine/ui/dump.h"
#include "framework/panels/top_window.h"
#include "panels/MailPanel.h"
#include "shell/game_state.h"
#include "support/scene_test.h"

namespace game {
namespace {

class WaitingTest : public GameTest {
 protected:
  // The answer comes late.
  void TapInWaiting(Vec2 point) {
    Input::Current().Down(0, point);
    Frames(1);
    TopPanelWindow::ShowFlower();
    Input::Current().Up(0, point);
    Frames(5);
    EXPECT_FALSE(IsOpen(panels::MailPanel));
    TopPanelWindow::HideFlower();
    Pass(1);
    Settle();
  }
};

TEST_F(WaitingTest, ATapIsMadeUpForAfterwardsUnlessItRepeatsTheLastOne) {
  GameStateManager::Instance().Start(SceneStart::City);
  Settle();
  Pass(2);
  const Vec2 mail = PointToTap("bottomGroup/mail").value();
  TapInWaiting(mail);
  EXPECT_TRUE(IsOpen(panels::MailPanel));
  Close(panels::MailPanel);
  Pass(1);
  TapInWaiting(mail);
  EXPECT_FALSE(IsOpen(panels::MailPanel)) << "a purchase must not come twice";
}

}  // namespace
}  // namespace game
