#include "data/login_timers.h"

#include <set>

#include "core/lifetime.h"
#include "shell/timer_schedule.h"

namespace game {
namespace {

struct LoginTimers {
  ~LoginTimers() {
    for (const std::string& key : keys) StopLoginTimer(key);
  }
  std::set<std::string> keys;
};
PerLogin<LoginTimers> login_timers;

}  // namespace

void StartLoginTimer(const std::string& key, int64_t delay, std::function<void()> due) {
  const Ref<TimerSchedule> timers = TimerSchedule::GetInstance();
  if (!timers) return;
  login_timers->keys.insert(key);
  timers->AddSchedule(key, std::move(due), delay);
}

void StopLoginTimer(const std::string& key) {
  if (const Ref<TimerSchedule> timers = TimerSchedule::GetInstance()) timers->RemoveSchedule(key);
}

}  // namespace game
