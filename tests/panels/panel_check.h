#pragma once

#include <map>
#include <string>
#include <vector>

namespace game {

class RunningGame;

struct PanelChecks {
  size_t jobs = 1;        // panels at a time
  bool verbose = false;   // prints the trials' log
  std::string only = {};  // the name of a trial
  bool in_short = false;  // each panel with data and in one other trial, which differs from panel to panel
};

// The faults of each panel that has any. Every trial starts from a copy of `game`, in which nobody is signed
// in.
std::map<std::string, std::vector<std::string>> CheckPanels(RunningGame& game,
                                                            const std::vector<std::string>& ids,
                                                            const PanelChecks& how);

}  // namespace game
