#include "framework/panels/subscriptions.h"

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

struct Subscriptions::Watcher : Entry {
  explicit Watcher(Callback<> redraw) : redraw(std::move(redraw)) {}
  bool Same(const Entry& other) const override {
    const auto* watcher = dynamic_cast<const Watcher*>(&other);
    return watcher && watcher->redraw == redraw;
  }
  void Deliver(const Args&) override { Redraws::Current().Mark(redraw); }
  void Ended() override {
    if (Redraws::Exists()) Redraws::Current().Forget(redraw);
  }
  Callback<> redraw;
};

void Subscriptions::Watch(EmDataType type, const Callback<>& redraw, WhileCovered covered) {
  Redraws::Current().Mark(redraw);
  Add(MakeShared<Watcher>(redraw), type, covered, !DynamicDataCenter::Current().HasReceived(type));
}

void Subscriptions::Add(const Shared<Entry>& entry, EmDataType type, WhileCovered covered, bool ask) {
  for (const auto& known : entries_) {
    if (known->type == type && known->Same(*entry)) return;
  }
  entry->type = type;
  entry->covered = covered;
  entry->resting = covered_ && covered == WhileCovered::Rests;
  entry->receive = [entry](const Args& payload) {
    if (!entry->receive) return;  // a delivery that was under way when it ended
    if (!entry->resting) return entry->Deliver(payload);
    if (!entry->TakesPayload()) entry->missed.clear();
    entry->missed.push_back(payload);
  };
  entries_.push_back(entry);
  DynamicDataCenter::Current().RequestData(type, entry->receive, ask, false);
}

void Subscriptions::SetCovered(bool covered) {
  covered_ = covered;
  for (const auto& entry : entries_) entry->resting = covered && entry->covered == WhileCovered::Rests;
  // A delivery may subscribe, cover the panel again or close it.
  for (const auto& entry : std::vector(entries_)) {
    while (!entry->resting && entry->receive && !entry->missed.empty()) {
      const Args payload = std::move(entry->missed.front());
      entry->missed.erase(entry->missed.begin());
      Guarded("data subscriber", [&] { entry->Deliver(payload); });
    }
  }
}

void Subscriptions::End() {
  for (const auto& entry : std::exchange(entries_, {})) {
    entry->Ended();
    if (DynamicDataCenter::Exists()) DynamicDataCenter::Current().RemoveCallBack(entry->type, entry->receive);
    entry->receive = {};
  }
}

}  // namespace game
