#include "ui/framework/panels/subscriptions.h"

#include <algorithm>

namespace game {

void Redraws::Mark(const Callback<>& redraw) {
  if (std::ranges::find(marked_, redraw) == marked_.end()) marked_.push_back(redraw);
}

void Redraws::Forget(const Callback<>& redraw) {
  std::erase(marked_, redraw);
  std::ranges::replace(running_, redraw, Callback<>());
}

void Redraws::Run() {
  // What is marked meanwhile waits for the next frame; a redraw may close the panel of a later one.
  running_.swap(marked_);
  for (Callback<>& next : running_) {
    const Callback<> redraw = std::exchange(next, {});
    Guarded("redraw", [&] { redraw(); });
  }
  running_.clear();
}

void Subscriptions::Watch(EmDataType type, const Callback<>& redraw) {
  Redraws::Current().Mark(redraw);
  for (const auto& watched : watched_) {
    if (watched->type == type && watched->redraw == redraw) return;
  }
  auto watched = MakeShared<Watched>();
  watched->type = type;
  watched->redraw = redraw;
  // A delivery that was under way when the watch ended still arrives; it then finds no call.
  watched->receive = [watched](const Args&) {
    if (watched->redraw) Redraws::Current().Mark(watched->redraw);
  };
  watched_.push_back(watched);
  auto& hub = DynamicDataCenter::Current();
  hub.RequestData(type, watched->receive, !hub.HasReceived(type), false);
}

void Subscriptions::End() {
  for (const auto& watched : std::exchange(watched_, {})) {
    if (Redraws::Exists()) Redraws::Current().Forget(watched->redraw);
    if (DynamicDataCenter::Exists()) {
      DynamicDataCenter::Current().RemoveCallBack(watched->type, watched->receive);
    }
    watched->redraw = {};
    watched->receive = {};
  }
}

}  // namespace game
