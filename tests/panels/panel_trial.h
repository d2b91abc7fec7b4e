#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/draw/screen.h"
#include "support/running_game.h"

namespace game {

struct PanelTrial {
  std::string_view name;
  Serving serving;
  Screen screen = {};
  enum Kind { Presses, Looks, Waits, LeavesOpen, ReadsNames, Pays, Hurries, Resizes } kind = Presses;
  std::string_view language = "English";
  size_t page = 0;  // 0: as its sample opens it
};

struct TrialListener {
  std::function<void(const std::string& step)> begins;
  std::function<void(const std::string& fault)> finds;
  std::function<void(const std::string& button)> reaches;  // with a finger, once the panel stands
  std::function<void()> trades = [] {};  // something was taken or given, or may be once the player agrees
  std::function<void(size_t)> has_pages = [](size_t) {};  // so many beside the one of its sample
};

// What a player may do to a panel: open it, press all that it offers, and leave. Spoils the game.
void TryPanel(RunningGame& game, ServerProcess& server, const std::string& id, const PanelTrial& trial,
              const TrialListener& listener);

}  // namespace game
