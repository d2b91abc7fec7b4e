#pragma once

#include "enums/game_flow.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "panels/PvpPanel.h"
#include "panels/UIRondomAwardPanel.h"
#include "support/scene_test.h"

namespace game {

// For tests that go through a fight that the server computes.
class DuelTest : public SceneTest {
 protected:
  using SceneTest::SceneTest;

  // Skips the fight that was just asked for, and leaves its result.
  void WatchAndLeave() {
    WatchToTheResult();
    LeaveResult();
  }
  void WatchToTheResult() {
    Until(GameState::GS_BATTLE_PVP);
    for (int i = 0; i < 200 && !IsOpen(panels::PvpPanel); ++i) Settle();
    const auto over = [this] { return IsOpen(panels::PVPJiesuanUIPanel); };
    for (int i = 0; i < 100 && !IsShown("skipBtn") && !over(); ++i) Frames(10);
    if (!over()) Tap("skipBtn");
    Frames(5);
    Settle();
    ASSERT_TRUE(IsOpen(panels::PVPJiesuanUIPanel));
    if (IsOpen(panels::UIRondomAwardPanel)) {
      Tap("card 1");
      Pass(2);
      Tap("returnBtn");
    }
    Pass(7);
  }
  void LeaveResult() {
    Tap("okBtn");
    Until(GameState::GS_CITY);
    Settle();
    for (int i = 0; i < 20 && IsShown("TopWindow/waiting"); ++i) Settle();  // for a busy server
  }
  void FightWithTeam() {
    Tap("fightFomationBtn");
    Frames(5);
    WatchAndLeave();
  }
};

}  // namespace game
