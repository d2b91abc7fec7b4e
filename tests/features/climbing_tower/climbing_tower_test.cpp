/*
 * Plays the tower from its entrance panel as the veteran, who stands before floor 38. The tests go
 * through the challenge dialog, spend dice on bonuses, fight with a team, and compare floor texts
 * and the count of item 1014 before and after. Special situations such as a busy guard or a
 * finished tower are made by handing the client a GC_Tower_Info or GC_Tower_Dice reply. The last
 * test needs no running game and checks the order in which the flags of a layer decide its state.
 */
#include "data/climbing_tower/climb_tower_data_center.h"

#include "battle/view/running_replay.h"
#include "data/items/cost.h"
#include "data/items/owned.h"
#include "enums/items.h"
#include "features/climbing_tower/layer_item.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/ClimbTowerLevelInfoPanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/PvpPanel_BeforTip.h"
#include "support/duel_test.h"
#include "widgets/stage/model.h"

namespace game::climbing_tower {
namespace {

using namespace testing;

class ClimbingTowerTest : public DuelTest {
 protected:
  ClimbingTowerTest() : DuelTest("veteran") { Open(panels::ClimbEntercePanel); }
};

TEST_F(ClimbingTowerTest, ALayerIsBeatenAndTheNextOneOpens) {
  EXPECT_THAT(Texts("detail"), Contains("Floor 38"));
  Tap("challenge");
  const auto owned = [] { return OwnedCount(EItemType::NormalItem, 1014); };
  const int64_t dice = owned();
  Tap("roll");
  // One roll costs one die; the count is read anew by the lambda and compared with the one taken
  // before the tap.
  EXPECT_EQ(owned(), dice - 1);
  Tap("ClimbTowerLevelInfoPanel/fight");
  EXPECT_FALSE(IsOpen(panels::ClimbTowerLevelInfoPanel));
  FightWithTeam();
  ASSERT_TRUE(IsOpen(panels::ClimbEntercePanel));
  EXPECT_THAT(Texts("detail"), Contains("Floor 39"));
  // The second look after a new login shows that floor 39 is kept beyond the session and not just
  // on the open panel.
  SignInAgain();
  Open(panels::ClimbEntercePanel);
  EXPECT_THAT(Texts("detail"), Contains("Floor 39"));
}

TEST_F(ClimbingTowerTest, TheFirstDuelWaitsUntilItsAdviceIsRead) {
  Tap("challenge");
  Tap("ClimbTowerLevelInfoPanel/fight");
  Tap("fightFomationBtn");
  Until(GameState::GS_BATTLE_PVP);
  // Waits at most 600 frames, so a panel that fails to appear ends in the assertion below and not
  // in an endless loop.
  for (int i = 0; i < 600 && !IsOpen(panels::PvpPanel_BeforTip); ++i) Frames(1);
  ASSERT_TRUE(IsOpen(panels::PvpPanel_BeforTip));
  const auto duel = [] { return replay::RunningReplay::Get()->Show().DuelIndex(); };
  Frames(100);
  // The index is still -1 after a hundred frames with the advice open, which means that no duel
  // has begun; once the panel is closed it reaches 0 or more.
  EXPECT_EQ(duel(), -1);
  Close(panels::PvpPanel_BeforTip);
  Pass(3);
  EXPECT_GE(duel(), 0);
}

TEST_F(ClimbingTowerTest, TheBestBonusIsNotSpunAwayUnasked) {
  constexpr int32_t kTenPercent = 1, kTwentyPercent = 2;  // more attack
  const auto owned = [] { return OwnedCount(EItemType::NormalItem, 1014); };
  const int64_t dice = owned();
  Tap("challenge");
  // With the twenty percent bonus in hand a roll asks first, and cancelling leaves the dice
  // untouched. With the ten percent bonus below, the same tap spends a die at once.
  Answer("GC_Tower_Dice", Join(R"({"buffId": )", kTwentyPercent, "}"));
  Tap("roll");
  Tap("CancelBtn");
  EXPECT_EQ(owned(), dice);
  Answer("GC_Tower_Dice", Join(R"({"buffId": )", kTenPercent, "}"));
  Tap("roll");
  EXPECT_EQ(owned(), dice - 1);
}

TEST_F(ClimbingTowerTest, TheWayToMoreSpinsLeadsBackToTheTower) {
  Tap("challenge");
  Cost(EItemType::NormalItem, 1014, 1).ShowOrigin();
  // The origin list is opened above the challenge dialog, so the way back has to close that dialog
  // as well as show the entrance.
  Tap("MaterialOriginPanel/grid/0/goToBtn");
  EXPECT_TRUE(IsOpen(panels::ClimbEntercePanel));
  EXPECT_FALSE(IsOpen(panels::ClimbTowerLevelInfoPanel));
}

TEST_F(ClimbingTowerTest, TheChestFillsAgainAfterEachTime) {
  Tap("box");
  EXPECT_TRUE(IsOpen(panels::CommonRewardPanel));
  Close(panels::CommonRewardPanel);
  // Takes out what was sent for the first tap, so that the check below sees only what the second
  // tap sends.
  Sent();
  Tap("box");
  EXPECT_THAT(Sent(), IsEmpty());
  EXPECT_TRUE(IsShown("boxTime"));
}

TEST_F(ClimbingTowerTest, AGuardWhoGetsReadyIsLeftAlone) {
  // The wait of 90500 milliseconds is a minute and a half, hence the clock that begins with
  // 00:01:. The 95 seconds passed below outlast it and bring the button's own word back.
  Answer("GC_Tower_Info", R"({"towerId": 3, "chillTime": 90500, "mainMineralMaster": {"roleName": "Ash"}})");
  Tap("challenge");
  EXPECT_THAT(Texts("fight"), Contains(StartsWith("00:01:")));
  Tap("fight");
  EXPECT_TRUE(IsOpen(panels::ClimbTowerLevelInfoPanel));
  Pass(95);
  EXPECT_THAT(Texts("fight"), Contains("Fight"));
}

TEST_F(ClimbingTowerTest, TheGuardsOfTheLayerStandBesideIt) {
  Answer("GC_Tower_Info", R"({"towerId": 1, "mainMineralMaster": {"roleName": "Ash", "heroBeanList": [
      {"heroModelId": 10164}, {"heroModelId": 10204}]}})");  // the second one is on its sign
  std::vector<std::string> figures;
  // The figures are collected in the order of the children, and ElementsAre checks that order too:
  // the first guard of the reply must come first.
  for (const Ref<UIModel> guard : Find("guards").GetComponentsInChildren<UIModel>())
    figures.push_back(guard->AssetName());
  EXPECT_THAT(figures, ElementsAre("heroes/monkey", "heroes/badger"));
}

TEST_F(ClimbingTowerTest, AboveTheLastLayerNobodyWaits) {
  // The tower has 60 floors, so 61 stands for a player who has beaten the last one.
  Answer("GC_Tower_Info", R"({"towerId": 61})");
  EXPECT_THAT(Texts("onTop"), ElementsAre("You have beaten all 60 floors!"));
  EXPECT_FALSE(IsShown("challenge"));
  Pass(2);
  EXPECT_THAT(Texts("layers"), IsSupersetOf({"Floor 60", "The floors above are still being built."}));
}

// The flags are added one by one and none is taken back, so each step shows that the newer flag
// outranks the earlier ones. With all three set the layer is ComingSoon, although it is also open
// and beaten.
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
