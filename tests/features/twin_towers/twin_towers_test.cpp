/*
 * Takes two teams through the twin towers, from the line-up through both fights and back to the
 * city, and checks the keys, chapter rewards and rooms around them. The fights change the game's
 * state, so the fixture builds on SceneTest, and Until waits for the state in which the next tap
 * makes sense. Tests that need no real fight write to DoubleClimbTowerDataCenter or hand in a
 * server message and then look at the panel.
 */
#include "data/role/role_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "enums/game_flow.h"
#include "panels/DoubleTowerAwardPanel.h"
#include "panels/DoubleTowerBattleResultPanel.h"
#include "panels/DoubleTowerMainPanel.h"
#include "panels/DoubleTowerRoomPanel.h"
#include "support/scene_test.h"

namespace game::twin_towers {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsSupersetOf;

class TwinTowersTest : public SceneTest {
 protected:
  TwinTowersTest() : SceneTest("veteran") { Open(panels::DoubleTowerMainPanel); }
  static int32_t Keys() { return DoubleClimbTowerDataCenter::GetInitMsg()->physical; }
};

TEST_F(TwinTowersTest, TwoTeamsPassALevelOneAfterTheOther) {
  EXPECT_THAT(Texts("levelName"), ElementsAre("Level 2-2"));
  Tap("fightBtn");
  for (const char* hero :
       {"downFormationGrid/0/portrait", "downFormationGrid/1/portrait", "downFormationGrid/2/portrait"})
    Tap(hero);
  Tap("team 2");
  // The first hero already belongs to team 1. Tapping his lock must not move him, so team 2 still
  // counts 0 of 3.
  Tap("downFormationGrid/0/lockButton");  // it climbs with the first team
  EXPECT_THAT(Texts("heroCount"), ElementsAre("0/3"));
  Pass(0.5);  // the row has come with its locks
  EXPECT_THAT(Texts("upFormationGrid"), IsSupersetOf({"Ascent 3", "Ascent 4", "Ascent 5", "Not open yet"}));
  // The second team is still empty, so this tap must not lead to a result. The same button starts
  // the fights once heroes 3 to 5 are in.
  Tap("fightFomationBtn");
  EXPECT_FALSE(IsOpen(panels::DoubleTowerBattleResultPanel));
  for (const char* hero :
       {"downFormationGrid/3/portrait", "downFormationGrid/4/portrait", "downFormationGrid/5/portrait"})
    Tap(hero);
  Tap("fightFomationBtn");
  Until(GameState::GS_BATTLE_PVP);
  EXPECT_THAT(Texts(), Contains("First tower: the vanguard"));
  Pass(5);
  Tap("skipBtn");
  // Both fights run in the same game state. Without this wait the next Until could be satisfied by
  // the first fight, and the label of the second tower would not be there yet.
  Pass(5);  // the applause
  Until(GameState::GS_BATTLE_PVP);
  EXPECT_THAT(Texts(), Contains("Second tower: the rearguard"));
  Pass(0.5);  // what appears under a finger can't be tapped at once
  Tap("skipBtn");
  Pass(2);
  EXPECT_THAT(Texts("DoubleTowerBattleResultPanel"), Contains("Level passed!"));
  Tap("back");
  Until(GameState::GS_CITY);
  EXPECT_THAT(Texts("levelName"), ElementsAre("Level 2-3"));
  EXPECT_EQ(Keys(), 9);

  // A new sign-in drops what the client remembers, so the level shown now has to come from the
  // server.
  SignInAgain();
  Open(panels::DoubleTowerMainPanel);
  EXPECT_THAT(Texts("levelName"), ElementsAre("Level 2-3"));
}

TEST_F(TwinTowersTest, WhoeverLeavesTheLineUpKeepsBothTeams) {
  Tap("fightBtn");
  Tap("fillUp");
  Tap("DoubleTowerMineralFomationPanel/closeButton");
  Tap("fightBtn");
  // fillUp has put four heroes into the first team and three into the second, and closing the
  // line-up must lose neither.
  for (const auto& [team, heroes] : {std::pair("team 1", "4/4"), {"team 2", "3/3"}}) {
    Tap(team);
    EXPECT_THAT(Texts("heroCount"), ElementsAre(heroes));
  }
}

// The stage may still show the first fight, which was won.
TEST_F(TwinTowersTest, TheAdviceNamesTheTeamThatFell) {
  for (const int32_t first_won : {0, 1}) {
    auto& fights = DoubleClimbTowerDataCenter::State().FightMsgList;
    // Replaces whatever is in the list with a single fight, so the second round of the loop
    // doesn't see the first one's result.
    fights.assign(1, MakeShared<GC_PVP_Battle_Msg>());
    fights.front()->iswin = first_won;
    DoubleClimbTowerDataCenter::SkipAll();
    Open(panels::DoubleTowerBattleResultPanel, Args{});
    // The advice may praise the first team only if iswin is 1; with 0 it has to begin differently.
    EXPECT_EQ(Texts("advice").front().starts_with("Your first team won"), first_won == 1);
    Close(panels::DoubleTowerBattleResultPanel);
  }
}

TEST_F(TwinTowersTest, APassedChapterPaysOnce) {
  Open(panels::DoubleTowerAwardPanel);
  Tap("rewards/0/collect");
  // The first row stands for section 2: the request carries the section's id and not the row's
  // index.
  EXPECT_THAT(Sent(), Contains("CG_Fetch_Section_Reward sectionId=2"));
  EXPECT_FALSE(IsShown("DoubleTowerAwardPanel/collect"));
}

TEST_F(TwinTowersTest, KeysAreSoldInLimitedNumber) {
  Tap("stamina");
  EXPECT_TRUE(IsOpen("Global/ItemDetailTipsPanel"));
  Close("Global/ItemDetailTipsPanel");
  Tap("buyBtn");
  Tap("confirm");
  EXPECT_EQ(Keys(), 11);
  // With no keys left, a tap on the fight button must not send anything to the server.
  Answer("GC_Buy_TeamClimb_Physical", R"({"physical": 0, "physicalBuyTime": 10})");
  Sent();
  Tap("fightBtn");
  EXPECT_THAT(Sent(), ElementsAre());
}

TEST_F(TwinTowersTest, WhoeverHasPassedEveryLevelIsPromisedNoKeys) {
  EXPECT_FALSE(IsShown("allPassed"));
  // The level with id 30 is the last one. The three keys still held make no difference: recovery,
  // purchase and cost all disappear.
  Answer("GC_Show_TeamClimb_Info", R"({"passId": 30, "isPlayer": 1, "physical": 3, "peopleNum": 1})");
  EXPECT_TRUE(IsShown("allPassed"));
  for (const char* part : {"recovery", "buyBtn", "cost"}) EXPECT_FALSE(IsShown(part)) << part;
}

TEST_F(TwinTowersTest, HeroesKeepARoomUntilTheyBringHomeWhatTheyFind) {
  Tap("roomsBtn");
  Tap("room 1/act");
  EXPECT_THAT(Texts("room 1/act"), ElementsAre("Call back"));
  ComeBackAfter(2);
  Open(panels::DoubleTowerRoomPanel);
  const int64_t gold = RoleDataCenter::Resources().gold;
  // This tap already credits the 6000 gold; tapping collect afterwards leaves the room ready for
  // new heroes.
  Tap("room 1/act");
  EXPECT_EQ(RoleDataCenter::Resources().gold, gold + 6000);
  Tap("collect");
  EXPECT_THAT(Texts("room 1/act"), ElementsAre("Send heroes"));
}

TEST_F(TwinTowersTest, ABoxThatWaitsInTheRoomsLightsTheirDoor) {
  EXPECT_FALSE(IsShown("roomsBtn/dot"));
  Answer("GC_Red_Point", R"({"redPointsList": [{"type": 98, "param1": 1, "isLight": 1}]})");
  EXPECT_TRUE(IsShown("roomsBtn/dot"));
  Answer("GC_Red_Point", R"({"redPointsList": [{"type": 98, "param1": 1, "isLight": 0}]})");
  EXPECT_FALSE(IsShown("roomsBtn/dot"));
  // This point is lit as well, but its type is 100 and not 98, so the door has to go by the type
  // and stay dark.
  Answer("GC_Red_Point", R"({"redPointsList": [{"type": 100, "isLight": 1}]})");  // a gift of the game hall
  EXPECT_FALSE(IsShown("roomsBtn/dot"));
}

}  // namespace
}  // namespace game::twin_towers
