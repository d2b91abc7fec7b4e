/*
 * Times the hero screens of a player with 1,000 heroes: three panels as they open, sorting and
 * filtering, and one hero's new level. LargeCast fills up the veteran's heroes with copies, sends
 * them through the usual update and opens HeroPanel. RearrangeHeroList depends on that panel being
 * open, while OpenScreen closes and reopens the panel it is given.
 */
#include <benchmark/benchmark.h>

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "data/publish.h"
#include "data_types/HERO_DATA_LIST.h"
#include "engine/scene/node.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_manager.h"
#include "support/running_game.h"

namespace game {
namespace {

struct LargeCast {
  LargeCast() {
    game.SignIn("veteran");
    const HeroList owned = HeroQueries::GetAllHero();
    GC_HeroDetailedList_Show_Msg more;
    more.isInit = 1;
    for (size_t i = owned.size(); i < 1000; ++i) {
      // The copies are made from the owned heroes in turn, so at least one must be owned.
      const auto record = MakeShared<HeroAttributeBean>(*owned[i % owned.size()]->heroServerData);
      record->key = 100'000 + i;
      // Adds between 0 and 999 in a scattered order, 900 for i = 100, so that copies of one hero
      // differ in power and a sort has something to do.
      record->fightPower += i * 7919 % 1000;
      more.showHeroDetailedList->push_back(record);
    }
    HeroUpdates::OnHeroDetailedListReceived(more);
    game.Open("City/HeroPanel");
  }

  RunningGame game;
};

void OpenScreen(benchmark::State& state, std::string_view panel) {
  LargeCast cast;
  cast.game.Open(panel);
  for (auto _ : state) {
    state.PauseTiming();
    // The panel was opened once before the loop and is closed outside the time, so the figure is
    // that of a reopening.
    cast.game.Close(panel);
    state.ResumeTiming();
    ManagerOf(panel).OpenPanel(panel);
    cast.game.Frames(1);
  }
}
void OpenHeroList(benchmark::State& state) { OpenScreen(state, "City/HeroPanel"); }
BENCHMARK(OpenHeroList)->Name("the frame in which 1,000 heroes are listed")->Iterations(30);
void OpenWorkshop(benchmark::State& state) { OpenScreen(state, "City/HeroCompoundPanel"); }
BENCHMARK(OpenWorkshop)->Name("the frame in which 1,000 heroes come to the workshop")->Iterations(30);
void OpenAllAtOnce(benchmark::State& state) { OpenScreen(state, "City/OneKeyCompoundPanel"); }
BENCHMARK(OpenAllAtOnce)->Name("the frame that lists all compounds of 1,000 heroes")->Iterations(30);

void RearrangeHeroList(benchmark::State& state) {
  LargeCast cast;
  int32_t turn = 0;
  for (auto _ : state) {
    // The argument runs 2, 3, 4, 1. Odd turns then click camp1 and even ones allCamps, so each
    // frame has both a new order and a new filter, and the pattern repeats after four.
    cast.game.Find("HeroPanel").Send("OnClickSortBtn", {++turn % 4 + 1});
    cast.game.Find(turn % 2 ? "camp1" : "allCamps").Send("OnClick");
    cast.game.Frames(1);
  }
}
BENCHMARK(RearrangeHeroList)->Name("a frame that sorts and filters 1,000 heroes");

void ShowLevelUp(benchmark::State& state) {
  LargeCast cast;
  constexpr int64_t kOneOfVeteran = 5023;
  const auto hero = HeroQueries::GetHeroDataByKey(kOneOfVeteran);
  cast.game.Open("City/HeroInfoPanel", {0, hero->Key()});
  for (auto _ : state) {
    GC_HeroDetailedList_Show_Msg answer;
    // The level changes in a copy, not in the record the hero holds, so the update still has an
    // old value to differ from.
    const auto record =
        answer.showHeroDetailedList->emplace_back(MakeShared<HeroAttributeBean>(*hero->heroServerData));
    // Keeps the level within 1 to 59: 58 becomes 59, and 59 starts again at 1.
    record->lv = record->lv % 59 + 1;
    record->forceUpdate = 1;
    HeroUpdates::OnHeroDetailedListReceived(answer);
    // Comes after the update, so that listeners who read the heroes find the new level.
    Publish(EmDataType::HERO_DATA_LIST);
    cast.game.Frames(1);
  }
}
BENCHMARK(ShowLevelUp)->Name("the frame of a level-up, among 1,000 heroes");

}  // namespace
}  // namespace game
