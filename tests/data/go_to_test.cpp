/*
 * Checks where GoTo leads for a text made of a place and optional numbers after commas. A place
 * may open a screen at once, open nothing, show a tip, wait for an answer from the server or start
 * a scene; the return value is true only in the cases where a screen opened during the call.
 */
#include "data/go_to.h"

#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "protocol/arena.h"
#include "shell/game_state.h"
#include "support/events_test.h"

namespace game {
namespace {

using testing::ElementsAre;

using GoToTest = EventsTest;

TEST_F(GoToTest, APlaceOpensWithItsPageOrSaysWhyNot) {
  LoadTables({{"BattleNormalSetVO", "waveID,rePlayTimes\n10203,10\n"}});
  OpenFunctions({EmFunctionID::Roulette, EmFunctionID::Artifact, EmFunctionID::PantheonLoot});
  // An empty `opened` means that GoTo must return false and open nothing. An empty `tip` means
  // that messages are not checked for that case.
  struct Case {
    std::string place, opened = {}, tip = {};
  };
  const Case cases[] = {
      {""},
      {"City/HeroPanel,5", "City/HeroPanel"},  // has no pages
      {"City/TaskPanel", "City/UITaskNewPanel 4"},
      {"City/UIFbLevelPanel,10203", "City/UIFbLevelPanel 10203 10203"},
      {"City/UIFbLevelPanel,7"},                                     // no such wave
      {"City/UIFbLevelPanel,0", "City/UIFbLevelPanel 10101 10101"},  // one that can be swept
      {"City/UIFbLevelPanel,x", "City/UIFbLevelPanel 10203 10203"},  // the furthest
      {"City/EquipmentBagPanel,3", "", "tip clickTipsshenqi"},  // artifacts, for which there is no use yet
      {"City/EquipmentBagPanel,-1", "City/EquipmentBagPanel"},
      {"City/DirectionalRecruitEntranceUIpanel, 2", "City/DirectionalRecruitEntranceUIpanel 2"},
      {"City/RoulettePanel", "", "tip desID105"},
      {"City/CombineShopPanel,5", "City/CombineShopPanel 5"},
      {"City/CombineShopPanel,5,2", "City/CombineShopPanel 5 2"},  // its third tab
      {"City/CombineShopPanel,4"},                                 // the club's shop; clubs are closed
      {"City/ArenaPanel"}};                                        // asks for its list first
  StandInFor({"City/UITaskNewPanel"});
  RoleDataCenter::War().maxWave = 10203;
  for (const Case& one : cases) {
    SCOPED_TRACE(one.place);
    // Without a comma, find gives npos and substr keeps the whole text.
    if (!one.place.empty()) StandInFor({one.place.substr(0, one.place.find(','))});
    // Drops the tips of earlier cases, so that the check below sees this case's alone.
    messages.Take();
    EXPECT_EQ(GoTo(one.place), !one.opened.empty());
    EXPECT_EQ(TakeOpened(), one.opened.empty() ? Texts() : Texts{one.opened});
    if (!one.tip.empty()) {
      EXPECT_THAT(messages.Take(), ElementsAre(one.tip));
    }
    scene.CloseAll();
  }
  // Taken once after the whole loop, so it also shows that no place but the arena sent a request.
  EXPECT_THAT(requests.Take(), ElementsAre("CG_Show_Arenanew"));
}

TEST_F(GoToTest, OnlyTheListThatWasAskedForOpensTheArena) {
  StandInFor({"City/ArenaPanel"});
  for (const bool refused : {true, false}) {
    // False even in the pass that ends with the arena open, because the screen waits for the list.
    // After a refusal the same list opens nothing.
    EXPECT_FALSE(GoTo("City/ArenaPanel"));
    if (refused) requests.last_ended({RequestEnd::Refused});
    Receive<GC_Show_Arena_Msg>([](auto&) {});
    EXPECT_EQ(TakeOpened(), refused ? Texts() : Texts{"City/ArenaPanel"});
    LogOut();
  }
}

TEST_F(GoToTest, SomePlacesAreScenes) {
  struct Scenes : ScenePort {
    void Start(const SceneRequest& request) override { started.push_back(request.scene); }
    std::vector<SceneStart> started;
  } scenes;
  EXPECT_FALSE(GoTo("ArenaPanel"));
  EXPECT_THAT(scenes.started, testing::IsEmpty());
  OpenFunctions({EmFunctionID::ArenaNew});
  // Starting a scene also returns false, so only `started` tells the two calls apart: the first,
  // with the function closed, adds nothing to it.
  EXPECT_FALSE(GoTo("ArenaPanel"));
  EXPECT_THAT(scenes.started, ElementsAre(SceneStart::Arena));
}

}  // namespace
}  // namespace game
