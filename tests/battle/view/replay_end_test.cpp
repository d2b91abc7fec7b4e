#include "data/pvp/pvp_data_center.h"
#include "enums/game_flow.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "support/game_test.h"

namespace game::replay {
namespace {

class ReplayEndTest : public GameTest {
 protected:
  ReplayEndTest() : GameTest("veteran") {}
};

// Whatever the server sends as a fight, the player comes to its result and back to the city.
TEST_F(ReplayEndTest, ARecordThatCannotBePlayedStillHasAResult) {
  constexpr std::string_view kRecords[] = {
      R"({"myHeroList": [], "enemyHeroList": [], "battleInfoList": []})",
      R"({"iswin": 1, "myHeroList": [{"heroId": 10023, "baseHp": 9}], "battleInfoList": [{}]})",
      R"({"myHeroList": [{}], "enemyHeroList": [{"heroId": 10023}], "enemyGodBeast": {"petId": -3},
          "battleInfoList": [{"heroIndex": 1, "enemyHeroIndex": 1, "win": 9, "roundInfoList": [{}]}]})"};
  for (const std::string_view record : kRecords) {
    Answer("GC_PVP_Battle", record);
    for (int i = 0; i < 60 && !IsOpen(panels::PVPJiesuanUIPanel); ++i) Frames(30);
    ASSERT_TRUE(IsOpen(panels::PVPJiesuanUIPanel)) << record;
    Pass(2);
    Tap("okBtn");
    for (int i = 0; i < 100 && !GameStateManager::Instance().IsIn(GameState::GS_CITY); ++i) Settle();
    EXPECT_TRUE(GameStateManager::Instance().IsIn(GameState::GS_CITY)) << record;
  }
  TakeErrors();  // of the missing rows
}

}  // namespace
}  // namespace game::replay
