/*
 * Times one click on the one-key dispatch and the frame after it, in a panel opened once the
 * player's heroes have been filled up to 300.
 */
#include <benchmark/benchmark.h>

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "engine/scene/node.h"
#include "support/running_game.h"

namespace game {
namespace {

void FillRoom(benchmark::State& state) {
  RunningGame game;
  game.SignIn("veteran");
  const HeroList owned = HeroQueries::GetAllHero();
  GC_HeroDetailedList_Show_Msg more;
  more.isInit = 1;
  // Copies the owned heroes in turn, so at least one must be owned. Each copy needs a key of its
  // own: the one for i = 120 gets 100120.
  for (size_t i = owned.size(); i < 300; ++i) {
    const auto record = MakeShared<HeroAttributeBean>(*owned[i % owned.size()]->heroServerData);
    record->key = 100'000 + i;
    more.showHeroDetailedList->push_back(record);
  }
  HeroUpdates::OnHeroDetailedListReceived(more);
  game.Open("City/LostBattleHymnSendPanel");
  Node& panel = game.Find("LostBattleHymnSendPanel");
  for (auto _ : state) {
    panel.Send("OnClickOneKeyDispatch");
    game.Frames(1);
  }
}
BENCHMARK(FillRoom)->Name("the frame that chooses a room's heroes from 300")->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
