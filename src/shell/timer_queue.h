#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/signal.h"

namespace game {

// Calls that are due after a while, once or again and again, each under a key of its own. What is asked for
// takes effect at the next update, and the last request for a key counts. So a call may ask for anything,
// also for itself again.
class TimerQueue {
 public:
  // Milliseconds of one clock that never steps back. An active key is replaced.
  void Add(std::string key, Callback<> call, int64_t time, int64_t now, bool everLasting);
  void Remove(std::string_view key);
  // Until it is due; 0 for a key that is not active.
  int64_t LeftTime(std::string_view key, int64_t now) const;

  // Runs what is due, earliest first. A call that was missed several times runs once.
  void Update(int64_t now);

 private:
  struct Timer {
    std::string key;
    Callback<> call;
    int64_t time;
    int64_t due;
    bool everLasting;
  };
  static int64_t DueTime(int64_t begin, int64_t time);
  static void Drop(std::vector<Timer>& timers, std::string_view key);
  void Sort();

  std::vector<Timer> active_;  // by due time
  std::vector<Timer> added_;
  std::vector<std::string> removed_;
};

}  // namespace game
