/*
 * Plays the year boss event through its panel: a fight is started, skipped and watched again, and
 * server messages fed in with Answer set up sold-out days, closing hours and the end of the event.
 * WatchToTheEnd carries a test from a started battle to its result panel, so a tap that starts or
 * repeats a fight has to come before it.
 */
#include "data/year_boss/hit_plannner_data_center.h"
#include "enums/game_flow.h"
#include "panels/OperationHitPlannnerPanel.h"
#include "panels/OperationHitPlannnerResultPanel.h"
#include "support/scene_test.h"

namespace game::year_boss {
namespace {

using testing::ElementsAre;
using testing::Not;

class YearBossTest : public SceneTest {
 protected:
  YearBossTest() : SceneTest("reveller") { Open(panels::OperationHitPlannnerPanel); }

  void WatchToTheEnd() {
    Until(GameState::GS_BATTLE_PVP);
    Pass(5);
    Tap("skipBtn");
    // Gives up after 50 rounds, so a missing result panel fails the assertion instead of hanging
    // the test.
    for (int i = 0; i < 50 && !IsOpen(panels::OperationHitPlannnerResultPanel); ++i) Settle();
    ASSERT_TRUE(IsOpen(panels::OperationHitPlannnerResultPanel));
  }
};

TEST_F(YearBossTest, AFightIsPaidAndCanBeWatchedAgain) {
  EXPECT_THAT(Texts("fights"), ElementsAre("Fights left: 3/3"));
  EXPECT_THAT(Texts("timer"), ElementsAre(testing::StartsWith("It goes to bed in ")));
  Tap("fightBtn");
  WatchToTheEnd();
  const auto damage = Texts("damage");
  EXPECT_THAT(damage, Not(ElementsAre("0")));
  Tap("watch");
  WatchToTheEnd();
  EXPECT_EQ(Texts("damage"), damage);
  Tap("back");
  Until(GameState::GS_CITY);
  ASSERT_TRUE(IsOpen(panels::OperationHitPlannnerPanel));

  SignInAgain();
  Open(panels::OperationHitPlannnerPanel);
  // Two viewings have cost one fight, and the count survives a new sign-in.
  EXPECT_THAT(Texts("fights"), ElementsAre("Fights left: 2/3"));
  EXPECT_GT(HitPlannnerDataCenter::GetPlannnerInfo()->myHurt, 0);
}

TEST_F(YearBossTest, ABoughtFightBeginsAtOnce) {
  // Three fights used and none bought: the counter changes from fights left to the five for sale.
  // After the purchase no second tap on the fight button is made, so paying itself must start the
  // battle.
  Answer("GC_Show_Year_World_Boss_Data",
         R"({"bossId": 1, "fightNum": 3, "buNum": 0, "endHour": 24, "nowTime": "now"})");
  EXPECT_THAT(Texts("fights"), ElementsAre("For sale today: 5/5"));
  EXPECT_THAT(Texts("fightLabel"), ElementsAre("Buy a fight"));
  Tap("fightBtn");
  Tap("sureBtn");
  WatchToTheEnd();
}

TEST_F(YearBossTest, TheScreenClosesWithTheEvent) {
  // Closed first, so that the panel opens anew under an event that ends in five seconds. Passing
  // eight goes beyond that end.
  Close(panels::OperationHitPlannnerPanel);
  Answer("GC_Show_Activity",
         R"({"activityList": [{"operType": 1, "activityId": 387, "type": 387, "endTime": "now+5s"}]})");
  Open(panels::OperationHitPlannnerPanel);
  ASSERT_TRUE(IsOpen(panels::OperationHitPlannnerPanel));
  Pass(8);
  Settle();
  EXPECT_FALSE(IsOpen(panels::OperationHitPlannnerPanel));
  Open(panels::OperationHitPlannnerPanel);  // on the way back from the last fight
  EXPECT_FALSE(IsOpen(panels::OperationHitPlannnerPanel));
}

TEST_F(YearBossTest, NothingIsStruckOutsideItsHours) {
  // Hours from 0 to 0 leave no time in which the boss can be fought, so the tap may send nothing.
  Answer("GC_Show_Year_World_Boss_Data", R"({"bossId": 1, "beginHour": 0, "endHour": 0, "nowTime": "now"})");
  Sent();
  Tap("fightBtn");
  EXPECT_THAT(Sent(), ElementsAre());
  EXPECT_TRUE(IsShown("tomorrow"));
}

}  // namespace
}  // namespace game::year_boss
