/*
 * Walks the club's grounds as a scene of their own. The fixture signs the member in, starts the
 * club scene, waits for its main panel and closes the notice that lies over it. The tests then
 * check locks, dots, a member's card, a sweep and the scene's first-entry flag.
 */
#include "data/campaign/battle_field_data_center.h"
#include "engine/scene/component_class.h"
#include "panels/ClubInfoPanel.h"
#include "panels/ClubMainUIPanel.h"
#include "panels/FbSaoDangResultpanel.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/level_manager.h"
#include "support/game_test.h"

namespace game {
namespace {

class ClubGroundsTest : public GameTest {
 protected:
  ClubGroundsTest() : GameTest("member") {
    EnterGrounds();
    Tap("noticeGroup");  // closes the club's notice
  }
  void EnterGrounds() {
    GameStateManager::Instance().Start(SceneStart::Club);
    // Gives up after 200 rounds without failing, so a scene that did not load shows itself in the
    // steps that follow.
    for (int i = 0; i < 200 && !IsOpen(panels::ClubMainUIPanel); ++i) Settle();
  }
};

TEST_F(ClubGroundsTest, ABuildingIsLockedUntilTheClubHasItsLevel) {
  EXPECT_FALSE(IsShown("dice/lock"));
  // At club level 1 the dice building, which opens at 2, gets its lock while the hall stays open.
  Answer("GC_Load_Club_Info",
         R"({"isAffiche": 0, "clubInfo": {"id": 2001, "lv": 1, "clubName": "Night Watch"}})");
  Settle();
  EXPECT_TRUE(IsShown("dice/lock"));
  EXPECT_FALSE(IsShown("hall/lock"));
  Tap("dice");
  EXPECT_THAT(Texts(), testing::Contains("Opens at club level 2."));
}

TEST_F(ClubGroundsTest, WhatWaitsInTheHallIsMarkedHereToo) {
  for (const std::string_view place : {"Club/contribution/dot", "ways/contribution/dot", "ways/posts/dot"})
    EXPECT_TRUE(IsShown(place)) << place;
}

TEST_F(ClubGroundsTest, AMembersCardLiesOnTop) {
  SignIn("leader");
  // The fixture entered as the member; the new login needs the grounds entered again.
  EnterGrounds();
  Open(panels::ClubInfoPanel);
  Tap("tabs/memberTab");
  Tap("memberGrid/1");
  Tap("btnRemoveFromClub");
  Tap("OKBtn");
  EXPECT_THAT(Sent(), testing::Contains(testing::HasSubstr("CG_Evict_Club")));
}

TEST_F(ClubGroundsTest, ASweepThatIsBegunHereTellsWhatItHasBrought) {
  constexpr int32_t kBySweep = 1, kStage = 10110;
  WarCGMessage::CG_War_Sweeps(kBySweep, kStage, /*num=*/1);
  Settle();
  EXPECT_TRUE(IsOpen(panels::FbSaoDangResultpanel));
  EXPECT_EQ(BattleFieldDataCenter::FindWave(kStage)->num, 1) << "one fight fewer is left";
}

TEST_F(ClubGroundsTest, OnlyTheFirstEntryIsTheFirst) {
  LevelManagerBase& scene = *GameStateManager::Instance().GetLevelManager();
  // The method is looked up by its name at run time, so renaming the class or the method breaks
  // this test without a compile error.
  const Method& is_first = *ClassInfo::Find("LevelManagerClub")->FindMethod("IsFirstTimeEnterClub");
  // Asking changes the answer: the first call gives true and uses it up. Another call before this
  // one would turn the result to false.
  EXPECT_TRUE(is_first.call(scene, Args()).As<bool>());
  EXPECT_FALSE(is_first.call(scene, Args()).As<bool>());
}

}  // namespace
}  // namespace game
