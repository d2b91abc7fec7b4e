/*
 * Checks that closing the panel of a visited scene leads through the city back to the list of
 * modes, which must be open again by itself.
 */
#include "enums/game_flow.h"
#include "framework/panels/panel.h"
#include "panels/CompetitiveEntranceUIpanel.h"
#include "panels/InfiniteTowerPanel.h"
#include "panels/WarHighestPveUIpanel.h"
#include "support/scene_test.h"

namespace game::entrances {
namespace {

class WayBackTest : public SceneTest {
 protected:
  WayBackTest() : SceneTest("veteran") {}
};

TEST_F(WayBackTest, AVisitedSceneLeadsBackToTheListOfModes) {
  using enum GameState;
  const struct {
    SceneStart scene;
    GameState state;
    std::string_view panel;
  } cases[] = {{SceneStart::Tower, GS_TOWER, panels::InfiniteTowerPanel},
               {SceneStart::WarHighestBattle, GS_WARHIGHEST, panels::WarHighestPveUIpanel}};
  Open(panels::CompetitiveEntranceUIpanel);
  for (const auto& each : cases) {
    GameStateManager::Instance().Start(each.scene);
    Until(each.state);
    for (int i = 0; i < 50 && !IsOpen(each.panel); ++i) Settle();
    // The node is called like the part behind the slash. In a name without one, find gives npos,
    // npos + 1 wraps to 0, and the whole name is looked for.
    Find(each.panel.substr(each.panel.find('/') + 1)).GetComponent<UIPanelCtrlBase>()->CloseClick();
    Until(GS_CITY);
    Settle();
    EXPECT_TRUE(IsOpen(panels::CompetitiveEntranceUIpanel)) << each.panel;
  }
}

}  // namespace
}  // namespace game::entrances
