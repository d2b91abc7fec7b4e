#include <SDL.h>
#include <benchmark/benchmark.h>

#include "battle/sim/battle.h"
#include "battle/sim/sample_team.h"
#include "battle/view/battle_scene.h"
#include "engine/draw/renderer.h"
#include "engine/scene/world.h"
#include "panels/BattlePanel.h"
#include "support/allocations.h"
#include "support/running_game.h"

namespace game::battle {
namespace {

constexpr int kFightFrames = 4000;

// A frame of a level's last wave with its panel. In a window this small, the program's own work counts.
void FightFrame(benchmark::State& state) {
  const auto wave = static_cast<int32_t>(state.range(0));
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  RunningGame game;
  SDL_InitSubSystem(SDL_INIT_VIDEO);
  SDL_Window* window = SDL_CreateWindow("", 0, 0, 128, 72, Renderer::PrepareWindow());
  std::optional<Renderer> renderer(window);
  game.SignIn();
  BattleScene& scene = BattleScene::Make(World::Current());
  scene.Load(
      wave, [=](Level level) { return SampleSetup(wave, std::move(level), 1); }, [](bool) {});
  game.Settle();
  game.Open(UIPanelDefine::BattlePanel, {});
  scene.PlayAutomatically();
  scene.Start();

  int calls = 0, allocating = 0;
  for (auto _ : state) {
    const size_t before = Allocations();
    game.Frames(1);
    renderer->ShowAnew();  // a whole picture, not only the parts that changed
    renderer->Draw();
    allocating += Allocations() != before;
    calls = std::max(calls, renderer->DrawCallsOfLastFrame());
  }
  state.counters["max draw calls"] = calls;
  state.counters["allocating frames"] = allocating;
  game.Close(UIPanelDefine::BattlePanel);
  scene.node().DestroyNow();
  renderer.reset();
  SDL_DestroyWindow(window);
}
BENCHMARK(FightFrame)
    ->Arg(10110)
    ->Arg(10210)
    ->Arg(10310)
    ->Iterations(kFightFrames)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game::battle
