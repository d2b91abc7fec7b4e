#pragma once

#include <string>
#include <utility>
#include <vector>

#include "shell/pop_tips.h"

namespace game {

// The toasts that are raised while this lives, instead of their view.
struct CaughtToasts : UIPopTipsManager::View {
  void Pop(const FlowTextData& data, bool) override { texts.push_back(data.text); }
  std::vector<std::string> Take() { return std::exchange(texts, {}); }

  std::vector<std::string> texts;
};

}  // namespace game
