#include "engine/clock.h"

#include <ctime>

namespace game {

using namespace std::chrono;

UtcTime UtcNow() { return floor<milliseconds>(system_clock::now()); }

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
