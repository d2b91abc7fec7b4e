#include "data/climbing_tower/climb_tower_data_center.h"

#include "features/climbing_tower/layer_item.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/ClimbTowerLevelInfoPanel.h"
#include "panels/MineralFormationPanel.h"
#include "support/game_test.h"

namespace game::climbing_tower {
namespace {

using namespace testing;

class ClimbingTowerTest : public GameTest {
 protected:
  ClimbingTowerTest() : GameTest("veteran") {}
};

TEST_F(ClimbingTowerTest, ALayerIsBeatenAndTheNextOneOpens) {
  Open(UIPanelDefine::ClimbEntercePanel);
  EXPECT_THAT(Texts("detail"), Contains("Floor 1"));
  Tap("challenge");
  Tap("fight");
  EXPECT_FALSE(IsOpen(UIPanelDefine::ClimbTowerLevelInfoPanel));
  ASSERT_TRUE(IsOpen(UIPanelDefine::MineralFormationPanel));
}

TEST_F(ClimbingTowerTest, AGuardWhoGetsReadyIsLeftAlone) {
  Open(UIPanelDefine::ClimbEntercePanel);
  Answer("GC_Tower_Info", R"({"towerId": 3, "chillTime": 90500, "mainMineralMaster": {"roleName": "Ash"}})");
  Tap("challenge");
  EXPECT_THAT(Texts("fight"), Contains(StartsWith("00:01:")));
  Tap("fight");
  EXPECT_TRUE(IsOpen(UIPanelDefine::ClimbTowerLevelInfoPanel));
  Pass(95);
  EXPECT_THAT(Texts("fight"), Contains("Fight"));
}

TEST(LayerStateTest, TheEndComesFirst) {
  OneLayerTowerData layer;
  EXPECT_EQ(StateOf(layer), LayerState::Locked);
  layer.isOpen = true;
  EXPECT_EQ(StateOf(layer), LayerState::Open);
  layer.isVictory = true;
  EXPECT_EQ(StateOf(layer), LayerState::Beaten);
  layer.isLastTowerLayer = true;
  EXPECT_EQ(StateOf(layer), LayerState::ComingSoon);
}

}  // namespace
}  // namespace game::climbing_tower
