#pragma once

#include <chrono>

#include "core/deadline.h"
#include "shell/format_time.h"
#include "support/time_zone.h"

namespace game {

// Tomorrow's noon on the server's clock: a few hours later it is still the same day.
inline int HoursToNoon() {
  using namespace std::chrono;
  const LocalTime now = ServerDateTime(ServerNow());
  return static_cast<int>(ceil<hours>(floor<days>(now) + hours(36) - now).count());
}

// A test must not meet the new day, which begins at five and leads to the login: where this stands, it is
// noon.
class AtNoon : InTimeZone {
 public:
  AtNoon() : InTimeZone(Zone().c_str()) {}

 private:
  static std::string Zone() {
    const std::time_t now = std::time(nullptr);
    return "NOON" + std::to_string(std::gmtime(&now)->tm_hour - 12);
  }
};

}  // namespace game
