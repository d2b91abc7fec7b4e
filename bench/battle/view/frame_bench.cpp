#include <benchmark/benchmark.h>

#include "battle/sim/battle.h"
#include "battle/sim/sample_team.h"
#include "battle/view/battle_scene.h"
#include "battle/view/running_replay.h"
#include "cpu_time.h"
#include "data/pvp/fight.h"
#include "drawn_game.h"
#include "engine/draw/texture_loads.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "panels/BattlePanel.h"
#include "protocol/pvp.h"
#include "shell/game_state.h"
#include "support/allocations.h"

namespace game::battle {
namespace {

constexpr int kFightFrames = 4000, kPictures = 1200;
constexpr int kFirstSecond = 30;
constexpr double kFrameOfAScreen = 0.016;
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

// A frame of a replay with full teams and its overlay.
void ReplayFrame(benchmark::State& state) {
  Window window;
  window.Game().SignIn("veteran");
  PvpCGMessage::CG_PVP_Battle_Report(0, 1, false, BeginFight({}));
  while (!replay::RunningReplay::Get()) window.Game().Settle();
  window.Measure(state);
}
BENCHMARK(ReplayFrame)->Iterations(kFightFrames)->Unit(benchmark::kMillisecond);

// A fight as a player sees it, from the loading screen on, at the speed of a clock: the CPU time of the
// thread that plays. The last one, since pictures are decoded in the background from then on.
void FightPicture(benchmark::State& state) {
  DecodePicturesInBackground();
  AwaitPictures(true);
  DrawnGame drawn(1280, 720);
  drawn.Game().SignIn("veteran");
  drawn.LoadInBackground();
  GameStateManager& game = GameStateManager::Instance();
  game.StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, static_cast<int32_t>(state.range(0)));
  while (game.IsLoading()) drawn.FrameOfClock();
  const Ref<BattleScene> scene = World::Current().FindComponent<BattleScene>();
  scene->PlayAutomatically();
  scene->Start();
  int frame = 0, slow = 0;
  double longest = 0;
  for (auto _ : state) {
    const double begin = ThreadSeconds();
    drawn.FrameOfClock();
    const double length = ThreadSeconds() - begin;
    if (++frame <= kFirstSecond) continue;
    longest = std::max(longest, length);
    slow += length > kFrameOfAScreen;
  }
  state.counters["longest ms of CPU"] = longest * 1000;
  state.counters["over 16 ms"] = slow;
}
BENCHMARK(FightPicture)
    ->Arg(kWaves[0])
    ->Arg(kWaves[1])
    ->Arg(kWaves[2])
    ->Iterations(kPictures)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game::battle
