#include "data/login_timers.h"

#include <algorithm>
#include <limits>
#include <map>
#include <optional>

#include "core/lifetime.h"
#include "net/unasked_requests.h"
#include "shell/timer_schedule.h"

namespace game {
namespace {

// A timer is silent once this is gone. Removing its key would miss one that was added in the same frame.
struct LoginTimer : Object {
  std::function<void()> due;
  int64_t due_at = 0;           // LocalMilliseconds()
  std::optional<Deadline> end;  // of one that waits for a moment of the server
};
PerLogin<std::map<std::string, LoginTimer>> login_timers;

// What the call holds, such as blocked touches, ends with it. It may have been started again since.
void Run(LoginTimer& timer) {
  if (timer.due_at > LocalMilliseconds()) return;
  const std::function<void()> due = std::exchange(timer.due, nullptr);
  const UnaskedRequests unasked;
  if (due) due();
}

void Schedule(const std::string& key, LoginTimer& timer, int64_t delay) {
  const Ref<TimerSchedule> timers = TimerSchedule::GetInstance();
  if (!timers) return;
  const int64_t now = LocalMilliseconds();
  timer.due_at = now + std::min(delay, std::numeric_limits<int64_t>::max() - now);  // "never" is the longest
  timers->AddSchedule(key, {&timer, [&timer] { Run(timer); }}, delay);
}

void Start(const std::string& key, int64_t delay, std::optional<Deadline> end, std::function<void()> due) {
  LoginTimer& timer = (*login_timers)[key];
  timer.due = std::move(due);
  timer.end = end;
  Schedule(key, timer, delay);
}

}  // namespace

void StartLoginTimer(const std::string& key, int64_t delay, std::function<void()> due) {
  Start(key, delay, {}, std::move(due));
}

void StartLoginTimer(const std::string& key, Deadline end, std::function<void()> due) {
  Start(key, end.Left(), end, std::move(due));
}

void AskAtEnd(const std::string& key, Deadline end, std::function<void()> ask) {
  StartLoginTimer(key, end.ToAsk(), std::move(ask));
}

void StopLoginTimer(const std::string& key) { login_timers->erase(key); }

void FollowServerClock() {
  for (auto& [key, timer] : *login_timers) {
    const int64_t waits = timer.due_at - LocalMilliseconds();
    if (timer.due && waits > 0 && timer.end && timer.end->Left() < waits)
      Schedule(key, timer, timer.end->Left());
  }
}

}  // namespace game
