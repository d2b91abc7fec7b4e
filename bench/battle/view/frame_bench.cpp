#include <benchmark/benchmark.h>

#include "battle/sim/battle.h"
#include "battle/sim/sample_team.h"
#include "battle/view/battle_scene.h"
#include "battle/view/running_replay.h"
#include "cpu_time.h"
#include "data/pvp/fight.h"
#include "drawn_game.h"
#include "engine/clock.h"
#include "engine/draw/texture_loads.h"
#include "engine/scene/world.h"
#include "panels/BattlePanel.h"
#include "protocol/pvp.h"
#include "support/allocations.h"

namespace game::battle {
namespace {

constexpr int kFightFrames = 4000, kPictures = 600;
// The team takes its posts, and the fight has run for a second.
constexpr int kBeginning = 100;
// For the driver, which compiles what is drawn in a new way, for a picture's first upload, for the idle
// earnings, which grow once a minute, and for the sparks around a boss who arrives.
constexpr int kAllocatingFrames = 12;

// Counts the game's frames. The window's usual size lets the program's own work count.
class Window : public DrawnGame {
 public:
  explicit Window(int width = 128, int height = 72) : DrawnGame(width, height) {}

  void Measure(benchmark::State& state, int most_allocating = kFightFrames) {
    int calls = 0, allocating = 0, frame = 0;
    for (auto _ : state) {
      const size_t before = Allocations();
      Game().Frames(1);
      Drawing().ShowAnew();  // a whole picture, not only the parts that changed
      Drawing().Draw();
      allocating += ++frame > kBeginning && Allocations() != before;
      calls = std::max(calls, Drawing().DrawCallsOfLastFrame());
    }
    state.counters["max draw calls"] = calls;
    state.counters["allocating frames"] = allocating;
    if (allocating > most_allocating) state.SkipWithError("too many frames ask for memory");
  }
  // As a player sees them, drawn by the processor: time is that of all its cores. On a busy machine only the
  // longest by the CPU time of the thread that plays can be compared.
  void MeasurePictures(benchmark::State& state) {
    constexpr int kFadeIn = 30;
    Drawing().Prepare();  // as the loading screen does
    double longest = 0, longest_of_thread = 0;
    int frame = 0;
    for (auto _ : state) {
      const double begin = DeviceSeconds(), thread_begin = ThreadSeconds();
      Frame();
      if (++frame <= kFadeIn) continue;
      longest = std::max(longest, DeviceSeconds() - begin);
      longest_of_thread = std::max(longest_of_thread, ThreadSeconds() - thread_begin);
    }
    state.counters["longest ms"] = longest * 1000;
    state.counters["longest ms of CPU"] = longest_of_thread * 1000;
  }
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

// The last waves of the first three levels.
constexpr int64_t kWaves[] = {10110, 10210, 10310};

void FightFrame(benchmark::State& state) {
  Window window;
  Fight(window, static_cast<int32_t>(state.range(0)), [&] { window.Measure(state, kAllocatingFrames); });
}
BENCHMARK(FightFrame)
    ->Arg(kWaves[0])
    ->Arg(kWaves[1])
    ->Arg(kWaves[2])
    ->Iterations(kFightFrames)
    ->Unit(benchmark::kMillisecond);

void FightPicture(benchmark::State& state) {
  DecodePicturesInBackground();  // as the program does
  Window window(1280, 720);
  Fight(window, static_cast<int32_t>(state.range(0)), [&] { window.MeasurePictures(state); });
}
BENCHMARK(FightPicture)
    ->Arg(kWaves[0])
    ->Arg(kWaves[1])
    ->Arg(kWaves[2])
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
