/*
 * Runs two kinds of timers. ServerTimer keeps a shared list of keyed entries, and
 * UpdateServerTimer() first applies the removals, then drops dead entries and at last calls the
 * rest with the time left on the server's clock. LocalTimer adds up frame time and raises its
 * signal whenever an interval is full.
 */
#include "shell/server_timer.h"

#include <vector>

#include "core/deadline.h"
#include "engine/scene/world.h"

namespace game {
namespace {

struct ServerTimerEntry : Record {
  std::string key;
  ServerTimer::timeDelegate callback;
  int64_t executeTime = 0;
  double delaySeconds = 0;
  bool isRemove = false;
  // Marked rather than erased at once, because a callback may end an entry while the list is being
  // walked. The next update erases it.
  bool gone = false;
};
std::vector<Shared<ServerTimerEntry>> server_timers;
std::vector<std::string> removed_timer_keys;

void MarkTimerGone(std::string_view key) {
  for (const auto& entry : server_timers) entry->gone |= entry->key == key;
}

}  // namespace

void ServerTimer::AddExecuteTimeList(std::string_view key, timeDelegate callback, int64_t executeTime,
                                     double delaySeconds, bool isRemove) {
  const auto entry = MakeShared<ServerTimerEntry>();
  entry->key = key;
  entry->callback = std::move(callback);
  entry->executeTime = executeTime;
  entry->delaySeconds = delaySeconds;
  entry->isRemove = isRemove;
  // Has to come before the push, or the new entry would be marked along with the old one.
  MarkTimerGone(key);
  server_timers.push_back(entry);
}

void ServerTimer::RemoveExecuteTimeKey(std::string_view key) { removed_timer_keys.emplace_back(key); }

void ServerTimer::UpdateServerTimer() {
  for (const std::string& key : std::exchange(removed_timer_keys, {})) MarkTimerGone(key);
  std::erase_if(server_timers, [](const auto& entry) { return entry->gone || !entry->callback; });
  const int64_t now = ServerNow();
  // What a callback adds is visited in this pass, except a successor under its own key, which could be due at
  // once again and again.
  for (size_t i = 0; i < server_timers.size(); ++i) {
    // A copy of the pointer, since a callback may add entries, which can move the list's storage,
    // or call Clear().
    const Shared<ServerTimerEntry> entry = server_timers[i];
    const auto visited = [&](const auto& earlier) { return earlier->key == entry->key; };
    if (entry->gone || std::any_of(server_timers.begin(), server_timers.begin() + i, visited)) continue;
    const int64_t left = entry->executeTime - now;
    Guarded(entry->key, [&] { entry->callback(left > 0 ? static_cast<double>(left) : 0, entry->key); });
    if (left >= 0) continue;
    entry->gone |= entry->isRemove;
    // Counted from now and not from the missed time, so a late entry does not fire several times
    // to catch up. A delay of 1.5 gives 1500 ms.
    entry->executeTime = now + static_cast<int64_t>(entry->delaySeconds * 1000);
  }
}

void ServerTimer::Clear() {
  server_timers.clear();
  removed_timer_keys.clear();
}

void LocalTimer::Update() { Advance(World::Current().Clock().delta, false); }
void LocalTimer::StayUpdate() { Advance(World::Current().Clock().delta, true); }
void LocalTimer::UnscaleUpdate() { Advance(World::Current().Clock().real_delta, false); }
void LocalTimer::UnscaleStayUpdate() { Advance(World::Current().Clock().real_delta, true); }

// Drops the time gathered so far. After the owner resets IsPause, a whole interval has to pass
// again.
void LocalTimer::Stop() {
  IsPause = true;
  passTime_ = 0;
}

// With an interval of 1 s and a step of 2.5 s, catching up fires twice and keeps 0.5 s. Otherwise
// it fires once and keeps 1.5 s, which lets the next step fire as well.
void LocalTimer::Advance(float seconds, bool catch_up) {
  if (IsPause) return;
  passTime_ += seconds;
  while (passTime_ >= UpdateTime->value) {
    // Taken off before the signal, so that a handler that calls Stop() really leaves 0 behind.
    passTime_ -= UpdateTime->value;
    EventHandle();
    // Without the second test, an interval of 0 would keep the loop running for ever.
    if (!catch_up || UpdateTime->value <= 0) return;
  }
}

}  // namespace game
