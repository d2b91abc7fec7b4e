/*
 * Collects log lines through the log listener, which it sets when made and clears when destroyed;
 * Take hands them over and starts afresh.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/base/log.h"

// The lines logged while this lives.
class LoggedLines {
 public:
  LoggedLines() {
    game::SetLogListener([this](game::LogKind, std::string_view text) { lines_.emplace_back(text); });
  }
  ~LoggedLines() { game::SetLogListener(nullptr); }
  std::vector<std::string> Take() { return std::exchange(lines_, {}); }

 private:
  std::vector<std::string> lines_;
};
