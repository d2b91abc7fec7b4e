#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace game {

class RunningGame;

struct PanelChecks {
  size_t jobs = 1;                                              // panels at a time
  bool verbose = false;                                         // prints the trials' log
  std::function<std::string(const std::string& id)> only = {};  // names the one trial of a panel
  // Each panel with data, and one in three of those that take or bring something with who pays there. All
  // others get one other trial, which differs from panel to panel.
  bool in_short = false;
};

// The faults of each panel that has any. Every trial starts from a copy of `game`, in which nobody is signed
// in.
std::map<std::string, std::vector<std::string>> CheckPanels(RunningGame& game,
                                                            const std::vector<std::string>& ids,
                                                            const PanelChecks& how);

}  // namespace game
