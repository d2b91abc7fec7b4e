#pragma once

#include "engine/scene/component.h"
#include "shell/timer_queue.h"

namespace game {

// The clock of timers and count-downs: milliseconds since the start, whatever the device or the server think
// the time is.
int64_t LocalMilliseconds();

// The timers of the whole program, on its one lasting node. Whoever waits for a moment of the server gives
// the time that is left until then.
class TimerSchedule : public Component {
 public:
  using TimerDelegate = Callback<>;  // never called once its owner is gone

  // Null before the first frame.
  static Ref<TimerSchedule> GetInstance() { return instance_; }

  // `time` is the delay or the period, in milliseconds.
  void AddSchedule(std::string key, TimerDelegate timerDelegate, int64_t time, bool everLasting = false) {
    queue_.Add(std::move(key), std::move(timerDelegate), time, LocalMilliseconds(), everLasting);
  }
  void RemoveSchedule(std::string_view key) { queue_.Remove(key); }
  int64_t LeftTime(std::string_view key) const { return queue_.LeftTime(key, LocalMilliseconds()); }

  void OnStart() override { instance_ = this; }
  void OnUpdate() override { queue_.Update(LocalMilliseconds()); }

 private:
  static inline Ref<TimerSchedule> instance_;
  TimerQueue queue_;
};

}  // namespace game
