/*
 * Checks the climb ranking panel against an answer written out in the test, and then its floor
 * rewards, where a second login shows that a collected reward has given way to the next.
 */
#include "data/role/role_data_center.h"
#include "panels/ClimbRankingPanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "support/game_test.h"

namespace game {
namespace {

using namespace testing;

class TowerRankingTest : public GameTest {
 protected:
  TowerRankingTest() : GameTest("veteran") {}
};

TEST_F(TowerRankingTest, ShowsThePlayersAndTheOwnPlace) {
  const auto own = RoleDataCenter::Info().roleKey;
  Open(panels::ClimbRankingPanel);
  // The second entry gets the role key of the signed-in player, so place 4 and the 77 stars must
  // appear both in its row and in the player's own line. The first entry shows how the club's
  // flag, the level and a number above a thousand are written.
  Answer("GC_Get_ClimbRanking", R"({"roleAttList": [
    {"rolekey": 20030001, "nickname": "Wren", "clubFlag": "NW", "ranking": 1, "star": 1200, "lv": 50, "headpic": 1009},
    {"rolekey": )" + std::to_string(own) +
                                    R"(, "nickname": "Me", "ranking": 4, "star": 77, "lv": 9}]})");
  EXPECT_THAT(Texts("ranks/0"),
              IsSupersetOf<Matcher<std::string>>({HasSubstr("NW]Wren"), Eq("Lv.50"), Eq("1,200")}));
  EXPECT_THAT(Texts("ranks/1"), IsSupersetOf({"4", "77"}));
  EXPECT_THAT(Texts("ownRow"), IsSupersetOf({"4", "77"}));
  Tap("ranks/0");
  EXPECT_TRUE(IsOpen(panels::OtherPlayerInfoPanel));
}

TEST_F(TowerRankingTest, AFloorRewardIsCollectedOnce) {
  Open(panels::ClimbRankingPanel);
  Tap("floorsTab");
  EXPECT_THAT(Texts("floors/0"), Contains("Clear floor 2"));
  Tap("floors/0/collect");
  EXPECT_THAT(Sent(), Contains("CG_Pass_Reward rewardid=1"));

  SignInAgain();
  Open(panels::ClimbRankingPanel);
  Tap("floorsTab");
  EXPECT_THAT(Texts("floors/0"), Contains("Clear floor 4"));  // what is collected goes last
}

}  // namespace
}  // namespace game
