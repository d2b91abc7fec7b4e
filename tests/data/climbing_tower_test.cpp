/*
 * Checks how the tower's layers are cut into pages and how a robot's team is read from the tables.
 * Each answer with a current layer rebuilds the page in the store, which the test turns into a
 * short text to compare.
 */
#include "tables/rows/climbing_tower.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "support/mode_test.h"

namespace game {
namespace {

using testing::ElementsAre;

struct ClimbTowerTest : ModeTest {
  using Tower = ClimbTowerDataCenter;

  ClimbTowerTest() {
    std::string layers = "ID\n";
    for (int id = 1; id <= 14; ++id) layers += Join(id, "\n");
    Tables({{"EndlessTowerTemplateVO", layers},
            {"ChallengeBattleRobotTemplateVO",
             "ID,hero1,hero2,hero3,hero4,hero5,hero6,hero7,hero8\n1,2,-1,0,1,-1,-1,-1,-1\n"},
            {"RobotHeroTemplateVO", "iD,heroID\n0,30\n1,10\n2,20\n"}});
    // The table has 14 layers, but this constant ends the tower at 12.
    Constants().endlessTower_Maxlevel = 12;
  }
};

TEST_F(ClimbTowerTest, ThePageHoldsTheCurrentLayerAndEndsWithTheTower) {
  // "+" marks a beaten layer, "*" the one that is open.
  const std::pair<int32_t, std::string> cases[] = {{5, "1+ 2+ 3+ 4+ 5* "}, {6, "6* 7 8 9 10 "},
                                                   {11, "11* 12 end "},    {12, "11+ 12* end "},
                                                   {13, "11+ 12+ end "},   {16, "11+ 12+ end "}};
  for (const auto& [current, expected] : cases) {
    Receive<GC_Tower_Info_Msg>([&](auto& msg) { msg.towerId = current; });
    std::string page;
    for (const auto& layer : Tower::State().TowerDataList) {
      page += layer->isLastTowerLayer
                  ? "end "
                  : Join(layer->towerTemplate->ID, layer->isVictory ? "+" : "", layer->isOpen ? "* " : " ");
    }
    EXPECT_EQ(page, expected);
    // When the current layer is not found on the page, the last entry stands in for it.
    const auto shown = Tower::GetTowerDataByID(current);
    EXPECT_EQ(Tower::State().CurrentTowerData, shown ? shown : Tower::State().TowerDataList.back());
  }
  // The table has layer 10, but the lookup covers only the page at hand, which begins with 11.
  EXPECT_FALSE(Tower::GetTowerDataByID(10));
}

TEST_F(ClimbTowerTest, OnlyNegativeSlotsOfARobotAreEmpty) {
  std::vector<int32_t> heroes;
  const auto team = Tower::GetEnemyFormation(1);
  for (const auto& item : team.value()) heroes.push_back(item->itemId);
  // The slots 2, -1, 0, 1 name rows of the robot heroes, not heroes. Row 0 exists and gives hero
  // 30, so a test for values above zero would lose it.
  EXPECT_THAT(heroes, ElementsAre(20, 30, 10));
  EXPECT_FALSE(Tower::GetEnemyFormation(2));
}

}  // namespace
}  // namespace game
