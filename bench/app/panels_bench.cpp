#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <map>
#include <regex>
#include <thread>

#include "cpu_time.h"
#include "drawn_game.h"
#include "engine/draw/texture_loads.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_sample.h"
#include "shell/game_state.h"

namespace game {
namespace {

constexpr size_t kShown = 10;
constexpr int kMostFramesToLoad = 300, kFramesToStand = 20;

struct Opening {
  double longest = 0;  // frame, by the CPU time of the thread that plays
  double all = 0;      // CPU time of all threads, until the panel stands
  std::string id;
  auto operator<=>(const Opening&) const = default;
};

// The city as the program shows it, where content arrives over several frames.
void EnterCity(DrawnGame& drawn) {
  RunningGame& game = drawn.Game();
  GameStateManager::Instance().Start(SceneStart::City);
  game.Pass(1);
  game.Settle();
  drawn.LoadInBackground();
  for (int frame = 0; frame < kFramesToStand; ++frame) drawn.Frame();
}

// With nothing of the panel in memory, as a player meets it for the first time.
Opening Measure(DrawnGame& drawn, const std::string& id) {
  const PanelSample::Opening sample = PanelSample::Of(id);
  if (sample.before) sample.before();
  drawn.Game().Settle();
  const Args args = sample.args ? sample.args() : Args();
  Opening opening{.id = id};
  const double begin = ProcessSeconds();
  int standing = 0;
  for (int frame = 0; frame < kMostFramesToLoad && standing < kFramesToStand; ++frame) {
    const double start = ThreadSeconds();
    if (frame == 0) ManagerOf(id).OpenPanel(id, args);
    drawn.Frame();
    opening.longest = std::max(opening.longest, (ThreadSeconds() - start) * 1000);
    if (ManagerOf(id).IsPanelOpen(id)) ++standing;
    if (standing == 0) std::this_thread::sleep_for(std::chrono::milliseconds(1));  // others load it
  }
  opening.all = (ProcessSeconds() - begin) * 1000;
  ManagerOf(id).ClosePanel(id, true);
  drawn.Game().Settle();
  return opening;
}

// By player. PANELS='^Hero|MailPanel' takes only some.
std::map<std::string_view, std::vector<std::string>> PanelsToOpen() {
  const char* wanted = std::getenv("PANELS");
  const std::regex names(wanted ? wanted : "");
  std::map<std::string_view, std::vector<std::string>> panels;
  for (const std::string& id : PanelClasses::Ids()) {
    if (std::regex_search(id, names)) panels[PanelSample::Of(id).player].push_back(id);
  }
  return panels;
}

// A virtual machine may have given its free memory away. Touching a large page for the first time then lasts
// up to 10 ms, some of them in every frame that loads. So the process takes what it will need beforehand, and
// keeps it.
void TakeMemory() {
  constexpr size_t kEnough = size_t{2000} << 20;
  mallopt(M_ARENA_MAX, 1);
  mallopt(M_MMAP_MAX, 0);
  mallopt(M_TRIM_THRESHOLD, 2'000'000'000);
  void* memory = std::malloc(kEnough);
  std::fill_n(static_cast<char*>(memory), kEnough, char{1});
  benchmark::DoNotOptimize(memory);
  std::free(memory);
}

void OpenAllPanels(benchmark::State& state) {
  TakeMemory();
  std::vector<Opening> openings;
  DecodePicturesInBackground();  // as the program does
  for (auto _ : state) {
    for (const auto& [player, ids] : PanelsToOpen()) {
      DrawnGame drawn(1280, 720);
      drawn.Game().SignIn(player);
      EnterCity(drawn);
      for (const std::string& id : ids) {
        try {
          openings.push_back(Measure(drawn, id));
        } catch (const std::exception& error) {
          std::printf("%s: %s\n", id.c_str(), error.what());
        }
      }
    }
  }
  std::ranges::sort(openings, std::greater());
  std::printf("longest frame  all threads\n");
  for (const Opening& one : std::span(openings).first(std::min(kShown, openings.size())))
    std::printf("%10.1f ms %9.1f ms  %s\n", one.longest, one.all, one.id.c_str());
  state.counters["frames over 16 ms"] = static_cast<double>(
      std::ranges::count_if(openings, [](const Opening& one) { return one.longest > 16; }));
}
BENCHMARK(OpenAllPanels)->Name("the first opening of every panel")->Iterations(1)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace game
