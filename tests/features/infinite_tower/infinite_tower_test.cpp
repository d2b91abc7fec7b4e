/*
 * Plays the climb of the tower through its screen: a fight, a sweep, a defeat, the choice of a
 * bonus and the end at the top. The fixture signs in, enters the tower and clears two
 * announcements away, so that each test starts on the bare screen. Some tests then tap their way,
 * while others feed in server messages with Answer to reach a state directly. Results are read
 * both from the texts shown and from InfiniteTowerDataCenter.
 */
#include "battle/view/running_replay.h"
#include "data/formation/duellists.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/items/owned.h"
#include "data/role/role_data_center.h"
#include "engine/format.h"
#include "enums/game_flow.h"
#include "enums/items.h"
#include "features/infinite_tower/tower_rules.h"
#include "panels/ArenaLineUpPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/InfiniteTowerChooseDifficultyPanel.h"
#include "panels/InfiniteTowerPanel.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/OpenFunctionPanel.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "panels/PvpPanel.h"
#include "protocol/climb.h"
#include "shell/game_state.h"
#include "support/scene_test.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;

// On the third floor, whose first guard is defeated.
class InfiniteTowerScreenTest : public SceneTest {
 protected:
  // The two announcements come one after the other, so the second is awaited before it is closed.
  // EnterTower stands apart because the sweep test enters again after a new login without closing
  // them a second time.
  InfiniteTowerScreenTest() : SceneTest("veteran") {
    EnterTower();
    Tap("infiniteTreasurePage/closePage");  // the offer that is new
    Pass(1);
    EXPECT_TRUE(IsOpen(panels::OpenFunctionPanel)) << "the mysterious floor is new, too";
    Tap("OpenFunctionPanel/ctrlRoot");
    Pass(3);
  }

  void EnterTower() {
    GameStateManager::Instance().Start(SceneStart::Tower);
    Until(GameState::GS_TOWER);
  }
};

TEST_F(InfiniteTowerScreenTest, AWonFightBringsItsStarsAndLeadsBackToTheNextGuard) {
  EXPECT_THAT(Texts("player"), Contains(Format("{0:N0}", DuellistsPower())));
  Tap("canChallengeStatus");
  ASSERT_TRUE(IsOpen(panels::InfiniteTowerChooseDifficultyPanel));
  Tap("lineUp");
  EXPECT_THAT(Texts("heroCount"), ElementsAre("6/6")) << "more don't climb";
  Close(panels::ArenaLineUpPanel);
  Tap("middle/challenge");
  Until(GameState::GS_BATTLE_PVP);
  // Loading takes no fixed number of steps, so the loop settles until the panel is there and gives
  // up after 100 rounds instead of hanging.
  for (int i = 0; i < 100 && !IsOpen(panels::PvpPanel); ++i) Settle();
  replay::RunningReplay::Get()->SkipBattle();
  for (int i = 0; i < 100 && !IsOpen(panels::PVPJiesuanUIPanel); ++i) Settle();
  Pass(7);
  // The middle difficulty was chosen, which is worth two stars, so the third stays dark.
  EXPECT_TRUE(IsShown("second/lit"));
  EXPECT_FALSE(IsShown("third/lit"));
  Tap("okBtn");
  Until(GameState::GS_TOWER);
  EXPECT_FALSE(IsOpen(panels::InfiniteTowerChooseDifficultyPanel)) << "its guard is defeated";
  EXPECT_TRUE(IsShown("level 3/canChallengeStatus"));
  EXPECT_THAT(Texts("availableStars"), ElementsAre("7"));
}

TEST_F(InfiniteTowerScreenTest, ASweptFloorPaysAndOffersABonusThatStays) {
  constexpr int32_t kWhetstone = 104;
  const int64_t whetstones = OwnedCount(EItemType::NormalItem, kWhetstone);
  Tap("sweepBtn");
  EXPECT_THAT(Texts("sweepResultPage"), IsSupersetOf({"Guard II", "Guard III"}));
  // The first guard is already defeated, so the sweep covers the second and third, whose tiers pay
  // 2 and 3 whetstones.
  EXPECT_EQ(OwnedCount(EItemType::NormalItem, kWhetstone), whetstones + 2 + 3);
  Tap("sweepResultPage/ok");
  Sent();
  Tap("choice 1/choose");
  const auto& climb = *InfiniteTowerDataCenter::State().climbInfo;
  EXPECT_EQ(climb.addAttList->size(), 4u);
  EXPECT_EQ(climb.status, 1);
  SignInAgain();
  EnterTower();
  // Asks State() again, because the reference taken above belongs to the climb as it was before
  // the new login.
  EXPECT_EQ(InfiniteTowerDataCenter::State().climbInfo->addAttList->size(), 4u);
  EXPECT_THAT(Texts("floorNumber"), ElementsAre("Floor 4"));
}

TEST_F(InfiniteTowerScreenTest, ADefeatEndsTheClimbUntilItIsBegunAnew) {
  // Feeds in a lost climb; the argument becomes its resetcount. With 1 a fresh start shows its
  // price, with 2 it shows none.
  const auto end = [this](int32_t starts) {
    Answer("GC_Climb_Info",
           Join(R"({"lastresult": 0, "status": 0, "upPassStarList": [], "resetcount": )", starts, "}"));
  };
  end(1);
  EXPECT_TRUE(IsShown("resetCost"));
  end(2);
  EXPECT_FALSE(IsShown("resetCost")) << "the first fresh start of a day is free";
  EXPECT_FALSE(IsShown("chooseAttributePage")) << "a bonus would be of no use";
  EXPECT_FALSE(IsShown("sweepBtn"));
  EXPECT_FALSE(IsShown("levelCtrlGroup"));
  const int32_t diamonds = RoleDataCenter::Resources().diamond;
  Tap("resetBtn");
  EXPECT_EQ(InfiniteTowerDataCenter::State().floorInfo->steps, 3);  // before the question is answered
  Tap("OKBtn");
  EXPECT_EQ(RoleDataCenter::Resources().diamond, diamonds);
  EXPECT_EQ(InfiniteTowerDataCenter::State().floorInfo->steps, 1);
}

TEST_F(InfiniteTowerScreenTest, TheStarsOfAFloorAreToldBeforeABonusIsChosen) {
  // The floor named in the message comes from this field, so it is set before the stars arrive.
  InfiniteTowerDataCenter::State().challengeFloor = 2;
  const auto tell = [this](std::string_view stars) {
    Answer(
        "GC_Climb_Info",
        Join(
            R"({"status": 0, "lastresult": 1, "selectAttList": [{"attid": 11, "atttype": 1, "attvalue": 200}],
                                     "upPassStarList": )",
            stars, "}"));
    Settle();
  };
  // 3 + 1 + 2 make the 6 stars of the message.
  tell(R"([{"starcount": 3}, {"starcount": 1}, {"starcount": 2}])");
  EXPECT_THAT(Texts("CommonRewardPanel"), Contains("Floor 2 cleared with 6 stars"));
  // An empty list must neither wipe out the message still on the screen nor bring the bonus page
  // up early; that page waits until the message is closed.
  tell("[]");  // as whenever the climb is asked for
  EXPECT_FALSE(IsShown("chooseAttributePage"));
  Close(panels::CommonRewardPanel);
  // The attvalue of 200 is shown as +2%, so it counts in hundredths of a percent.
  EXPECT_THAT(Texts("chooseAttributePage"), IsSupersetOf({"Health", "+2%", "3"}));
  Tap("chooseAttributePage/closePage");
  Tap("bonusBtn");
  EXPECT_TRUE(IsShown("chooseAttributePage"));
}

TEST_F(InfiniteTowerScreenTest, OnTopOfTheTowerTheClimbIsOver) {
  InfiniteTowerDataCenter::State().challengeFloor = 16;
  const std::string_view stars = R"([{"starcount": 1}, {"starcount": 1}, {"starcount": 1}])";
  Answer("GC_Climb_StepsInfo", R"({"steps": 16, "passRoleList": []})");
  Answer("GC_Climb_Info", Join(R"({"pass": 4, "lastresult": 0, "passStarList": )", stars,
                               R"(, "upPassStarList": )", stars, "}"));
  Settle();
  EXPECT_THAT(Texts("CommonRewardPanel"),
              Contains("Floor 16 cleared with 3 stars. You stand on top of the tower!"));
  Close(panels::CommonRewardPanel);
  EXPECT_THAT(Texts("failedTip"), Contains("You stand on top of the tower, on floor 16."));
  EXPECT_FALSE(IsShown("starsToSpend"));
}

TEST_F(InfiniteTowerScreenTest, WhoLacksDiamondsIsShownTheWayHere) {
  // The fixture has left the player in the tower, where the last wait would be met at once.
  // Starting from the city makes it prove that the button leads there.
  GameStateManager::Instance().Start(SceneStart::City);
  Until(GameState::GS_CITY);
  Open(panels::MaterialOriginPanel, {0, EItemType::Diamond});
  EXPECT_THAT(Texts("grid/3"), Contains("Endless Tower"));
  Tap("grid/3/goToBtn");
  Until(GameState::GS_TOWER);
}

TEST_F(InfiniteTowerScreenTest, ASweepBringsOnlyTheTiersThatItReaches) {
  // The rows fit tiers at 3, 6 and 9 stars that pay 1, 2 and 3, with three stars won from each
  // swept guard. From guard 2 with 1 star he ends at 1 + 6 = 7 and passes the tiers at 3 and 6,
  // hence 1 + 2; with 3 stars he ends at 9 and passes those at 6 and 9, hence 2 + 3.
  const struct {
    int32_t guard, stars_before;  // from whom on he sweeps, and what he has won there before
    int64_t whetstones;
  } kCases[] = {{1, 0, 1 + 2 + 3}, {2, 3, 2 + 3}, {2, 1, 1 + 2}, {3, 5, 2}, {3, 6, 3}};
  for (const auto& each : kCases)
    EXPECT_EQ(infinite_tower::TiersOfSweep(3, each.guard, each.stars_before).first.count, each.whetstones);
}

}  // namespace
}  // namespace game
