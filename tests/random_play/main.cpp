/*
 * Runs the random player from the command line. It starts the game, plays the wanted number of
 * taps, and prints each finding with its steps and then a summary. The exit code is 0 without
 * findings, 1 with some and 2 for wrong arguments.
 */
#include <cstdio>
#include <cstdlib>

#include "random_play/random_player.h"
#include "support/running_game.h"

namespace {

constexpr const char* kUsage =
    "random_play SEED TAPS [PLAYER]\n"
    "Plays with random taps, drags, typing and the back key while the server misbehaves now and then. Ends\n"
    "with 1 and the steps that led there on logged errors, dead ends and memory that keeps growing.\n";

}  // namespace

int main(int argc, char** argv) {
  using namespace game;
  if (argc < 3 || argc > 4) {
    std::fputs(kUsage, stderr);
    return 2;
  }
  setenv("PATH", "/nonexistent", 1);  // a link that is pressed finds no browser
  RunningGame game;
  // Throws away what was logged during the start, so that it does not count as a finding.
  game.TakeErrors();
  RandomPlayer player(game, static_cast<uint32_t>(std::strtoul(argv[1], nullptr, 10)));
  // An empty name lets all the known players take turns.
  player.Play(std::strtoll(argv[2], nullptr, 10), argc > 3 ? argv[3] : "");
  for (const auto& [fault, steps] : player.Findings()) {
    std::printf("\n%s\n%s", fault.c_str(), steps.c_str());
  }
  std::printf("%lld taps, %zu panels reached, %zu findings\n", static_cast<long long>(player.Taps()),
              player.PanelsReached().size(), player.Findings().size());
  return player.Findings().empty() ? 0 : 1;
}
