/*
 * Drives the game from the city into other scenes and back, waiting for the game state after each
 * step. The table-driven test makes three round trips for each scene and compares how many nodes
 * the world holds after them. The other two tests cover visits that end in the city without the
 * scene's panel.
 */
#include "app/visits.h"

#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/role/role_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "engine/scene/world.h"
#include "enums/game_flow.h"
#include "panels/ClubMainUIPanel.h"
#include "panels/FbJieSuanUIpanel.h"
#include "panels/InfiniteTowerPanel.h"
#include "panels/UIADGamePanel.h"
#include "panels/WarHighestChoosePanel.h"
#include "panels/WarHighestPveUIpanel.h"
#include "shell/game_state.h"
#include "support/scene_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;

class VisitsTest : public SceneTest {
 protected:
  explicit VisitsTest(std::string_view player = "veteran") : SceneTest(player) {}

  static size_t NodesIn(const Node& node) {
    size_t count = 1;
    for (const Node* child : node.Children()) count += NodesIn(*child);
    return count;
  }
  // Adds up the trees under all roots. NodesIn counts the node itself first, so a root with two
  // childless children gives 3.
  static size_t NodesOfWorld() {
    size_t count = 0;
    for (Node* root : World::Current().Roots()) count += NodesIn(*root);
    return count;
  }
};

struct Visit {
  std::string scene;
  GameState state;
  std::string_view panel, back;
};

TEST_F(VisitsTest, EachSceneIsEnteredAndLeftAgainWithoutLeavingAnythingBehind) {
  const Visit kVisits[] = {
      {"summit_war", GameState::GS_WARHIGHEST, panels::WarHighestPveUIpanel, "closeButton"},
      {"tower", GameState::GS_TOWER, panels::InfiniteTowerPanel, "closeButton"},
      {"club", GameState::GS_CLUB, panels::ClubMainUIPanel, "closeButton"},
      {"advert_game", GameState::GS_ADGAME, panels::UIADGamePanel, "back"}};
  for (const Visit& visit : kVisits) {
    SCOPED_TRACE(visit.scene);
    SignIn(PlayerFor(visit.scene));
    // The flags are set after the sign-in, which may fill this state anew, and before the city
    // starts.
    InfiniteTowerState& tower = InfiniteTowerDataCenter::State();
    tower.isMysteryTold = tower.isTreasureTold = true;  // their news would cover the scene
    GameStateManager::Instance().Start(SceneStart::City);
    Until(GameState::GS_CITY);
    size_t nodes = 0;
    for (int time = 0; time < 3; ++time) {
      VisitScene(visit.scene);
      Until(visit.state);
      ASSERT_TRUE(IsOpen(visit.panel));
      Pass(3);
      if (IsShown("noticeGroup")) Tap("noticeGroup");  // the club's notice covers its grounds
      // Only the part after the first slash names the panel's node. In a name without a slash,
      // npos + 1 wraps to 0 and the whole name is kept.
      Tap(Join(visit.panel.substr(visit.panel.find('/') + 1), "/", visit.back));
      Until(GameState::GS_CITY);
      EXPECT_FALSE(IsOpen(visit.panel));
      // The first trip only sets the count, as it may load things that are kept from then on. The
      // second and third must each match the trip before.
      if (time > 0) {
        EXPECT_EQ(NodesOfWorld(), nodes);
      }
      nodes = NodesOfWorld();
    }
  }
}

TEST_F(VisitsTest, WithoutAClubTheGroundsLeadBackToTheCity) {
  VisitScene("club");
  Until(GameState::GS_CITY);
  EXPECT_FALSE(IsOpen(panels::ClubMainUIPanel));
}

TEST_F(VisitsTest, WithoutLevelsTheSummitWarLeadsBackToTheCity) {
  // Set before the visit, since the visit is what asks for this answer.
  WillAnswer("GC_WarHighest_Enter", R"({"feedback": -1002})");  // a refusal
  VisitScene("summit_war");
  Until(GameState::GS_CITY);
  EXPECT_FALSE(IsOpen(panels::WarHighestPveUIpanel));
}

}  // namespace
}  // namespace game
