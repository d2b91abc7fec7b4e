#pragma once

#include <string>
#include <vector>

#include "shell/notices.h"
#include "shell/pop_tips.h"

namespace game {

// The notices and toasts that are raised while this lives, instead of their views.
struct CaughtMessages : NoticePort, UIPopTipsManager::View {
  void Show(Notice notice) override {
    shown.push_back("notice " + notice.text);
    notices.push_back(std::move(notice));
  }
  void Pop(const FlowTextData& data, bool) override { shown.push_back("tip " + data.text); }
  std::vector<std::string> Take() { return std::exchange(shown, {}); }

  std::vector<std::string> shown;
  std::vector<Notice> notices;
};

}  // namespace game
