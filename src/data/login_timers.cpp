#include "data/login_timers.h"

#include <map>

#include "core/lifetime.h"
#include "shell/timer_schedule.h"

namespace game {
namespace {

// A timer is silent once its owner is gone. Removing its key would miss one that was added in the same frame.
struct TimerOwner : Object {};
PerLogin<std::map<std::string, TimerOwner>> timer_owners;

}  // namespace

void StartLoginTimer(const std::string& key, int64_t delay, std::function<void()> due) {
  const Ref<TimerSchedule> timers = TimerSchedule::GetInstance();
  if (timers) timers->AddSchedule(key, {&(*timer_owners)[key], std::move(due)}, delay);
}

void AskAtEnd(const std::string& key, Deadline end, std::function<void()> ask) {
  StartLoginTimer(key, end.ToAsk().Left(), std::move(ask));
}

void StopLoginTimer(const std::string& key) { timer_owners->erase(key); }

}  // namespace game
