#pragma once

#include <set>
#include <string>

#include "engine/base/ref.h"
#include "support/running_game.h"

namespace game {

class UIPanelCtrlBase;

// The panel of a trial, opened as its sample says.
class TriedPanel {
 public:
  TriedPanel(RunningGame& game, std::string id) : game_(game), id_(std::move(id)) {}

  const std::string& Id() const { return id_; }
  Ref<UIPanelCtrlBase> Panel() const;  // null unless it is open
  void Prepare();                      // after each login: what comes before the panel
  void Open();
  std::set<std::string> Others() const;  // what has opened since
  // The panel itself stays loaded.
  void CloseOthers(bool itself_too);

 private:
  RunningGame& game_;
  std::string id_;
  std::set<std::string> before_;  // the panels that were open without this one
};

}  // namespace game
