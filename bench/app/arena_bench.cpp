/*
 * Times two moments of play in a running game: the frame after a ranking of 1,000 players is
 * published, and the wait from confirming a formation to the show of the fight. The ranking runs
 * as fast as its frames can be computed. The duel sleeps between frames to keep to the clock, so
 * it measures its own span and hands it over with SetIterationTime.
 */
#include <benchmark/benchmark.h>

#include <chrono>
#include <thread>

#include "battle/view/running_replay.h"
#include "data/publish.h"
#include "data_types/CLIMB_RANK_SHOW.h"
#include "engine/text.h"
#include "protocol/climb.h"
#include "support/running_game.h"

namespace game {
namespace {

using Watch = std::chrono::steady_clock;

double SecondsSince(Watch::time_point start) {
  return std::chrono::duration<double>(Watch::now() - start).count();
}

// At the pace of a phone's screen, so that the server has its time.
void ShowFrame(RunningGame& game) {
  constexpr std::chrono::microseconds kFrame(16'667);
  // The deadline is taken before the frame is computed, so its work counts towards the 16.667 ms:
  // after 5 ms of work about 11.7 ms are slept, and after 20 ms none.
  const auto next = Watch::now() + kFrame;
  game.Frames(1, std::chrono::duration<double>(kFrame).count());
  std::this_thread::sleep_until(next);
}

void ShowRanking(benchmark::State& state) {
  RunningGame game;
  game.SignIn("veteran");
  game.Open("City/ClimbRankingPanel");
  const auto answer = MakeShared<GC_Get_ClimbRanking_Msg>();
  for (int i = 1; i <= 1000; ++i) {
    ClimbRole& player = *answer->roleAttList->emplace_back(MakeShared<ClimbRole>());
    player.rolekey = 900'000 + i;
    player.nickname = Join("Player ", i);
    player.ranking = i;
    // Stars fall from 2999 to 2000 as the rank number rises, so both orders agree.
    player.star = 3000 - i;
    player.headpic = 1009;
  }
  for (auto _ : state) {
    Publish(EmDataType::CLIMB_RANK_SHOW, {answer});
    game.Frames(1);
  }
  // Looked at after the loop, so that the check costs no measured time.
  if (game.Texts("ranks").empty()) state.SkipWithError("no ranking");
}
BENCHMARK(ShowRanking)->Name("the frame in which 1,000 players are ranked")->Iterations(100);

// What the player waits for after his tap. The entrance of the heroes is part of the show.
void BeginDuel(benchmark::State& state) {
  using Act = replay::Replay::Act;
  double struck = 0;
  for (auto _ : state) {
    RunningGame game;
    game.SignIn("veteran");
    game.Open("City/ArenaPanel_new");
    game.Tap("standing/fight");
    game.Tap("rivals/0/fight");
    const auto start = Watch::now();
    game.Find("MineralFomationPanel").Send("OnSaveFormation");
    // Plays frames until the show meets the condition. The result counts from the tap, not from
    // this call, and after 30 s the wait ends in any case.
    const auto wait = [&](auto until) {
      while (SecondsSince(start) < 30) {
        const auto fight = replay::RunningReplay::Get();
        if (fight && until(fight->Show())) break;
        ShowFrame(game);
      }
      return SecondsSince(start);
    };
    state.SetIterationTime(wait([](const auto& show) { return show.Ticks() > 0; }));
    // Goes on from where the first wait ended but with the same start: a show after 2 s and a
    // first round after 5 s give 2 as the iteration's time and add 5 here.
    struck += wait([](const auto& show) { return show.CurrentAct() == Act::Round; });
  }
  state.counters["first blow"] = benchmark::Counter(struck, benchmark::Counter::kAvgIterations);
}
BENCHMARK(BeginDuel)->Name("from the tap on a fight to its show")->UseManualTime()->Iterations(3);

}  // namespace
}  // namespace game
