#pragma once

#include <string>
#include <vector>

namespace game {

class RunningGame;

// A player who stays signed in while events, seasons and waits end. All ends where he began are renewed.
struct Stay {
  std::string player;
  double from = 0, to = 0;  // hours after the sample player's beginning
  enum How {
    InTheCity,
    PutAside  // the device sleeps, and the game asks for the time when it is back
  } how = InTheCity;
  std::string screen = {};  // that stays open meanwhile, as links name it
  bool is_busy = false;     // he first uses up what is free, and begins a study
  void (*after_login)() = nullptr;
};

// What each player sees in the end that differs from what a new login shows, one line for each button, cell
// or dot. Those who see the same are left out.
std::vector<std::string> CheckStays(RunningGame& game, const std::vector<Stay>& stays, size_t jobs,
                                    bool verbose);

}  // namespace game
