#include "engine/clock.h"

#include <cstdlib>
#include <ctime>

namespace game {

using namespace std::chrono;

// CLOCK_AHEAD puts the clock ahead by so many seconds, as it does for the local server: tests and pictures
// begin at the same moment on every day. It is read each time, since a library's clocks start before a test
// has set it.
UtcTime UtcNow() {
  const char* ahead = std::getenv("CLOCK_AHEAD");
  return floor<milliseconds>(system_clock::now()) + seconds(ahead ? std::atoll(ahead) : 0);
}

minutes ZoneOffset(UtcTime at) {
  const std::time_t seconds = floor<std::chrono::seconds>(at).time_since_epoch().count();
  std::tm local = {};
  localtime_r(&seconds, &local);
  return minutes(local.tm_gmtoff / 60);
}

double DeviceSeconds() {
  std::timespec now = {};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

}  // namespace game
