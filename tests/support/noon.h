#pragma once

#include <chrono>

#include "core/deadline.h"
#include "shell/format_time.h"

namespace game {

// Tomorrow's noon on the server's clock: a few hours later it is still the same day.
inline int HoursToNoon() {
  using namespace std::chrono;
  const LocalTime now = ServerDateTime(ServerNow());
  return static_cast<int>(ceil<hours>(floor<days>(now) + hours(36) - now).count());
}

}  // namespace game
