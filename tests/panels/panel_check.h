#pragma once

#include <map>
#include <string>
#include <vector>

namespace game {

class RunningGame;

// The faults of each panel that has any. Every trial starts from a copy of `game`, in which nobody is signed
// in; `jobs` panels are tried at a time. Unless `verbose`, the trials' log is not printed.
std::map<std::string, std::vector<std::string>> CheckPanels(RunningGame& game,
                                                            const std::vector<std::string>& ids, size_t jobs,
                                                            bool verbose = false);

}  // namespace game
