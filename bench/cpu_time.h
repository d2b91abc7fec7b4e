#pragma once

#include <time.h>

namespace game {

inline double SecondsOf(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}
inline double ThreadSeconds() { return SecondsOf(CLOCK_THREAD_CPUTIME_ID); }    // of this one
inline double ProcessSeconds() { return SecondsOf(CLOCK_PROCESS_CPUTIME_ID); }  // of all of them

}  // namespace game
