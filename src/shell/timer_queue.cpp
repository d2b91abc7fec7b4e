/*
 * Keeps keyed timers in a list sorted by due time and runs those whose moment has come. Add and
 * Remove only note requests; Update first carries out removals, then additions, then runs calls
 * from the front until one is not yet due. As calls reach nothing but the two request lists, the
 * list being walked stays intact.
 */
#include "shell/timer_queue.h"

#include <algorithm>
#include <limits>

namespace game {

void TimerQueue::Add(std::string key, Callback<> call, int64_t time, int64_t now, bool everLasting) {
  Drop(added_, key);
  added_.push_back({std::move(key), std::move(call), time, DueTime(now, time), everLasting});
}

void TimerQueue::Remove(std::string_view key) {
  removed_.emplace_back(key);
  // Compares with the stored copy, since the view passed in may point into an entry that is erased
  // here.
  Drop(added_, removed_.back());
}

int64_t TimerQueue::LeftTime(std::string_view key, int64_t now) const {
  const auto found = std::ranges::find(active_, key, &Timer::key);
  return found == active_.end() ? 0 : found->due - now;
}

void TimerQueue::Update(int64_t now) {
  for (const std::string& key : removed_) Drop(active_, key);
  removed_.clear();
  if (!added_.empty()) {
    for (Timer& timer : added_) {
      Drop(active_, timer.key);
      active_.push_back(std::move(timer));
    }
    added_.clear();
    Sort();
  }

  bool restarted = false;
  for (Timer& timer : active_) {
    if (timer.due > now) break;
    if (timer.everLasting && timer.call) {
      // Counts from now, not from the missed moment: a period of 1000 due at 5000 but run at 7300
      // is next due at 8300.
      timer.due = DueTime(now, timer.time);
      restarted = true;
    } else {
      // Noted before the call runs, so a call that adds its own key again is kept: the next update
      // removes first and adds afterwards.
      removed_.push_back(timer.key);
    }
    Guarded(timer.key, [&] { timer.call(); });
  }
  if (restarted) Sort();
}

// "Never" is written as the longest time there is.
int64_t TimerQueue::DueTime(int64_t begin, int64_t time) {
  constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
  // Compares by subtraction because begin + time could overflow.
  return time > kNever - begin ? kNever : begin + time;
}

void TimerQueue::Drop(std::vector<Timer>& timers, std::string_view key) {
  std::erase_if(timers, [&](const Timer& timer) { return timer.key == key; });
}

// Nearly all stand in order already, and the usual ways ask for memory, which a clock would do each second.
void TimerQueue::Sort() {
  for (auto timer = active_.begin(); timer != active_.end(); ++timer) {
    // Timers with equal due times keep their order; with 1, 5, 3 the 3 is rotated in before the 5.
    const auto place = std::ranges::upper_bound(active_.begin(), timer, timer->due, {}, &Timer::due);
    std::rotate(place, timer, timer + 1);
  }
}

}  // namespace game
