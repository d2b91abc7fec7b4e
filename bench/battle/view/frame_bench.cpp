#include <SDL.h>
#include <benchmark/benchmark.h>

#include "battle/sim/battle.h"
#include "battle/sim/sample_team.h"
#include "battle/view/battle_scene.h"
#include "battle/view/running_replay.h"
#include "data/pvp/fight.h"
#include "engine/clock.h"
#include "engine/draw/renderer.h"
#include "engine/draw/texture_loads.h"
#include "engine/scene/world.h"
#include "panels/BattlePanel.h"
#include "protocol/pvp.h"
#include "support/allocations.h"
#include "support/running_game.h"

namespace game::battle {
namespace {

constexpr int kFightFrames = 4000, kPictures = 600;
// The team takes its posts, and the fight has run for a second.
constexpr int kBeginning = 100;
// For the driver, which compiles what is drawn in a new way, for a picture's first upload, for the idle
// earnings, which grow once a minute, and for the sparks around a boss who arrives.
constexpr int kAllocatingFrames = 12;

// A window that counts the game's frames. Its usual size lets the program's own work count.
class Window {
 public:
  explicit Window(int width = 128, int height = 72) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    game_.emplace();
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window_ = SDL_CreateWindow("", 0, 0, width, height, Renderer::PrepareWindow());
    renderer_.emplace(window_);
  }
  ~Window() {
    renderer_.reset();
    SDL_DestroyWindow(window_);
  }
  RunningGame& Game() { return *game_; }

  void Measure(benchmark::State& state, int most_allocating = kFightFrames) {
    int calls = 0, allocating = 0, frame = 0;
    for (auto _ : state) {
      const size_t before = Allocations();
      game_->Frames(1);
      renderer_->ShowAnew();  // a whole picture, not only the parts that changed
      renderer_->Draw();
      allocating += ++frame > kBeginning && Allocations() != before;
      calls = std::max(calls, renderer_->DrawCallsOfLastFrame());
    }
    state.counters["max draw calls"] = calls;
    state.counters["allocating frames"] = allocating;
    if (allocating > most_allocating) state.SkipWithError("too many frames ask for memory");
  }
  // As a player sees them, drawn by the processor: time is that of all its cores.
  void MeasurePictures(benchmark::State& state) {
    constexpr int kFadeIn = 30;
    double longest = 0;
    int frame = 0;
    for (auto _ : state) {
      const double begin = DeviceSeconds();
      game_->Frames(1);
      renderer_->Draw();
      renderer_->Present();
      if (++frame > kFadeIn) longest = std::max(longest, DeviceSeconds() - begin);
    }
    state.counters["longest ms"] = longest * 1000;
  }

 private:
  std::optional<RunningGame> game_;
  SDL_Window* window_ = nullptr;
  std::optional<Renderer> renderer_;
};

// A level's last wave with its panel.
template <class Measure>
void Fight(Window& window, int32_t wave, Measure measure) {
  window.Game().SignIn();
  BattleScene& scene = BattleScene::Make(World::Current());
  scene.Load(
      wave, [=](Level level) { return SampleSetup(wave, std::move(level), 1); }, [](bool) {});
  window.Game().Settle();
  window.Game().Open(panels::BattlePanel, {});
  scene.PlayAutomatically();
  scene.Start();
  measure();
  window.Game().Close(panels::BattlePanel);
  scene.node().DestroyNow();
}

void FightFrame(benchmark::State& state) {
  Window window;
  Fight(window, static_cast<int32_t>(state.range(0)), [&] { window.Measure(state, kAllocatingFrames); });
}
BENCHMARK(FightFrame)
    ->Arg(10110)
    ->Arg(10210)
    ->Arg(10310)
    ->Iterations(kFightFrames)
    ->Unit(benchmark::kMillisecond);

void FightPicture(benchmark::State& state) {
  DecodePicturesInBackground();  // as the program does
  Window window(1280, 720);
  Fight(window, static_cast<int32_t>(state.range(0)), [&] { window.MeasurePictures(state); });
}
BENCHMARK(FightPicture)
    ->Arg(10110)
    ->Arg(10210)
    ->Arg(10310)
    ->Iterations(kPictures)
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

// A frame of a replay with full teams and its overlay.
void ReplayFrame(benchmark::State& state) {
  Window window;
  window.Game().SignIn("veteran");
  PvpCGMessage::CG_PVP_Battle_Report(0, 1, false, BeginFight({}));
  while (!replay::RunningReplay::Get()) window.Game().Settle();
  window.Measure(state);
}
BENCHMARK(ReplayFrame)->Iterations(kFightFrames)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game::battle
