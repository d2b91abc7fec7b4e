/*
 * Times three soul gear panels as they open for a player with 2,000 stones. ManyStones writes the
 * stones as one JSON answer, which the game receives before the panel opens for the first time;
 * the same function then serves each panel with its own arguments.
 */
#include <benchmark/benchmark.h>

#include "engine/text.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_manager.h"
#include "support/running_game.h"

namespace game {
namespace {

constexpr int64_t kWearer = 5001, kWornStone = 8701;

std::string ManyStones() {
  std::string stones;
  for (int i = 0; i < 2000; ++i) {
    // Gives 2 * 6 * 6 = 72 different codes before they repeat. Stone 29 has 400, set 3 and
    // position 3, hence 51000 + 400 + 30 + 3 = 51433.
    const int four_stars = i % 2 * 400, set = i / 2 % 6 + 1, position = i / 12 % 6 + 1;
    const int code = 51000 + four_stars + set * 10 + position;
    stones += Join(
        i ? ", " : "", "{\"yuhunKey\": ", 100'000 + i, ", \"yuhunCode\": ", code, ", \"yuhunLv\": ", i % 7,
        ", \"mainAddAtt\": [{\"attid\": 1, \"atttype\": 2, \"attvalue\": ", i * 7919 % 1000, "}]}");
  }
  return "{\"status\": 1, \"yuhunInfoBean\": [" + stones + "]}";
}

void OpenSoulGearScreen(benchmark::State& state, const char* id, Args args) {
  RunningGame game;
  game.SignIn("veteran");
  game.Answer("GC_Show_YuhunDetail", ManyStones());
  game.Open(id, args);
  for (auto _ : state) {
    state.PauseTiming();
    // Ten frames pass untimed before the panel closes, so work it leaves for later frames is
    // neither counted nor cut off at once.
    game.Frames(10);
    game.Close(id);
    state.ResumeTiming();
    ManagerOf(id).OpenPanel(id, args);
    game.Frames(1);
  }
}
BENCHMARK_CAPTURE(OpenSoulGearScreen, bag, "City/YuHunBagPanel", {kWearer, 0})
    ->Name("the frame in which the bag shows 2,000 soul stones")
    ->Iterations(30);
BENCHMARK_CAPTURE(OpenSoulGearScreen, sale, "City/YuHunSellPanel", {})
    ->Name("the frame in which 2,000 soul stones are for sale")
    ->Iterations(30);
BENCHMARK_CAPTURE(OpenSoulGearScreen, materials, "City/YuHunStrengtheningPanel", {kWornStone})
    ->Name("the frame in which 2,000 soul stones are materials")
    ->Iterations(30);

}  // namespace
}  // namespace game
