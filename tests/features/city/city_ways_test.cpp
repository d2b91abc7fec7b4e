/*
 * Takes the ways out of the city as six different players and checks that each opens something
 * that can be closed again. The fixture starts the city and records which panels are open; the
 * tests then gather their ways from the scene or the tables, take them one by one and hand over to
 * ExpectScreen. That method judges by the difference from the record and restores the city, so the
 * next way starts from the same place. A separate test moves time forward to see two events come
 * and go.
 */
#include <algorithm>
#include <set>

#include "data/go_to.h"
#include "data/role/role_data_center.h"
#include "enums/game_flow.h"
#include "features/city/city_level.h"
#include "features/city/entries.h"
#include "features/city/function_buttons.h"
#include "features/city/item_sources.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "panels/MainCityPanel.h"
#include "panels/UIHeroRecruitUpPopPanel.h"
#include "panels/UINewPlayerHornPanel.h"
#include "shell/game_state.h"
#include "support/game_test.h"
#include "tables/rows/city.h"

namespace game::city {
namespace {

using testing::Contains;
using testing::Not;

class CityWaysTest : public GameTest, public testing::WithParamInterface<const char*> {
 protected:
  CityWaysTest() : GameTest(GetParam()) {
    GameStateManager::Instance().Start(SceneStart::City);
    Settle();
    if (IsOpen(panels::UIHeroRecruitUpPopPanel)) Close(panels::UIHeroRecruitUpPopPanel);
    if (IsOpen(panels::UINewPlayerHornPanel)) Close(panels::UINewPlayerHornPanel);  // it would go by itself
    // Recorded after both pop-ups are closed: a panel listed here that later vanished would fail
    // the last comparison in ExpectScreen.
    city_ = OpenPanels();
  }

  std::vector<std::string> ShownButtons() const {
    std::vector<std::string> names;
    const auto city = UIPanelManagerLocal::Instance().TryGetPanel(std::string(panels::MainCityPanel));
    for (FunctionBtnCtrl* button : city->node().GetComponentsInChildren<FunctionBtnCtrl>()) {
      names.push_back(Join(button->node().Parent()->Name(), '/', button->node().Name()));
    }
    // Visibility is asked at the time of the call, so a call after a tap can return buttons that
    // an earlier one left out.
    std::erase_if(names, [this](const std::string& name) { return !IsShown(name); });
    return names;
  }
  std::vector<std::string> OpenPanels() const {
    std::vector<std::string> open = PanelClasses::Ids();
    std::erase_if(open, [this](const std::string& id) { return !IsOpen(id); });
    return open;
  }
  // Something has opened over the city, and can be closed again.
  void ExpectScreen(std::string_view way) {
    Settle();
    EXPECT_THAT(Texts(), Not(Contains("This opens in a later version."))) << way;
    std::vector<std::string> opened = OpenPanels();
    std::erase_if(opened, [this](const std::string& id) { return std::ranges::count(city_, id); });
    EXPECT_FALSE(opened.empty()) << way;
    for (const std::string& id : opened) Close(id);
    if (!GameStateManager::Instance().IsIn(GameState::GS_CITY)) {
      GameStateManager::Instance().Start(SceneStart::City);
      Settle();
    }
    // Both lists follow the order of PanelClasses::Ids(), so the order in which panels opened does
    // not matter.
    EXPECT_EQ(OpenPanels(), city_) << way;
  }

 private:
  std::vector<std::string> city_ = {};
};

TEST_P(CityWaysTest, EveryButtonLeadsToItsScreenAndBack) {
  for (const std::string& button : ShownButtons()) {
    Tap(button);
    if (!button.ends_with("/gear")) {
      ExpectScreen(button);
      continue;
    }
    // Asked again after the tap on the gear, to catch the buttons it unfolds; the outer loop keeps
    // the list taken before any tap.
    for (const std::string& inner : ShownButtons()) {
      if (!inner.starts_with("equipOrnamnetGroup/")) continue;
      if (!IsShown(inner)) Tap(button);  // the city folds the group whenever it comes back into sight
      Tap(inner);
      if (inner.ends_with("/outside")) {
        EXPECT_FALSE(IsShown(inner)) << "a tap beside the menu closes it";
        continue;
      }
      ExpectScreen(inner);
    }
  }
}

TEST_P(CityWaysTest, EveryOpenBuildingHasItsScreen) {
  // Names and ids are copied first, so the loop that enters buildings holds no pointers into a
  // scene that ExpectScreen may have started anew.
  std::vector<std::pair<EmBuildingName, int32_t>> buildings;  // one leads to another scene
  for (IrregularObject* building : CityLevel::Current()->node().GetComponentsInChildren<IrregularObject>())
    buildings.emplace_back(building->Name(), building->functionID);
  for (const auto& [name, function] : buildings) {
    if (!RoleDataCenter::IsFunctionOpened(function)) continue;
    EnterBuilding(name, function);
    ExpectScreen(NameOf(name));
  }
}

TEST_P(CityWaysTest, EveryOpenSourceHasItsScreen) {
  std::set<std::string> tried;  // one stage is like another
  for (const obtainTemplateVO& row : obtainTemplateVODataCenter::All()) {
    for (const OriginData& source : SourcesOf(row)) {
      const std::string way = source.IsWave() ? source.panelName : Join(source.panelName, source.pageId);
      // The insert comes last so that a hidden or closed source does not use up its key: a later
      // open one with the same way is still tried. Wave sources on one panel share a key whatever
      // their pageId.
      if (!source.showGoBtn || !IsSourceOpen(source) || !tried.insert(way).second) continue;
      GoToSource(source);
      ExpectScreen(way);
    }
  }
}

class VisitingEventsTest : public GameTest {
 protected:
  VisitingEventsTest() : GameTest("veteran") {}
};

TEST_F(VisitingEventsTest, TheWheelAndTheEggsComeToTownOnceAMonthHasPassed) {
  constexpr int kMonth = 31 * 24, kWeek = 7 * 24;
  constexpr std::string_view kWheel = "City/RoulettePanel", kEggs = "City/OperationCardsPanel";
  EXPECT_FALSE(GoTo(kWheel) || GoTo(kEggs));
  ComeBackAfter(kMonth);
  EXPECT_TRUE(GoTo(kWheel));
  Settle();
  Tap("oneBtn");  // a spin is free
  EXPECT_THAT(Sent(), Contains(testing::HasSubstr("CG_Play_TurnTable")));
  ComeBackAfter(kWeek);
  EXPECT_FALSE(GoTo(kWheel));
  EXPECT_TRUE(GoTo(kEggs));
  Settle();
  Tap("egg1");
  EXPECT_THAT(Sent(), Contains(testing::HasSubstr("CG_Egg_Frenzy")));
}

// Runs the three TEST_P bodies once per name, 18 cases in all.
INSTANTIATE_TEST_SUITE_P(Players, CityWaysTest,
                         testing::Values("newcomer", "keeper", "veteran", "patron", "trainer", "host"));

}  // namespace
}  // namespace game::city
