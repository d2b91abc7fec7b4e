#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>
#include <cstdio>
#include <map>

#include "engine/draw/texture_loads.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_sample.h"
#include "support/running_game.h"

namespace game {
namespace {

constexpr size_t kShown = 10;
constexpr int kFramesToOpen = 20;

double Milliseconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

struct Opening {
  double longest = 0;  // frame, by the CPU time of the thread that plays
  double all = 0;      // CPU time of all threads, until the panel stands
  std::string id;
  auto operator<=>(const Opening&) const = default;
};

// With nothing of the panel in memory, as a player meets it for the first time.
Opening Measure(RunningGame& game, const std::string& id) {
  const PanelSample::Opening sample = PanelSample::Of(id);
  if (sample.before) sample.before();
  game.Settle();
  const Args args = sample.args ? sample.args() : Args();
  Opening opening{.id = id};
  const double begin = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
  for (int frame = 0; frame < kFramesToOpen; ++frame) {
    const double start = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    if (frame == 0) ManagerOf(id).OpenPanel(id, args);
    game.Frames(1, 1.0 / 60);
    opening.longest = std::max(opening.longest, Milliseconds(CLOCK_THREAD_CPUTIME_ID) - start);
  }
  opening.all = Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - begin;
  ManagerOf(id).ClosePanel(id, true);
  game.Settle();
  return opening;
}

void OpenAllPanels(benchmark::State& state) {
  std::map<std::string_view, std::vector<std::string>> panels;  // by player
  for (const std::string& id : PanelClasses::Ids()) panels[PanelSample::Of(id).player].push_back(id);
  std::vector<Opening> openings;
  DecodePicturesInBackground();  // as the program does
  for (auto _ : state) {
    for (const auto& [player, ids] : panels) {
      RunningGame game;
      game.SignIn(player);
      for (const std::string& id : ids) {
        try {
          openings.push_back(Measure(game, id));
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
