#include "shell/server_clock.h"

#include <limits>

#include "engine/clock.h"

namespace game {
namespace {

int64_t DeviceMilliseconds() { return static_cast<int64_t>(DeviceSeconds() * 1000); }

int64_t (*steady_clock)() = DeviceMilliseconds;
int64_t server_ahead = 0;  // of the steady clock

}  // namespace

int64_t ServerNow() { return steady_clock() + server_ahead; }
void SetServerNow(int64_t milliseconds) { server_ahead = milliseconds - steady_clock(); }

void SetSteadyClock(int64_t (*clock)()) {
  const int64_t now = ServerNow();
  steady_clock = clock ? clock : DeviceMilliseconds;
  SetServerNow(now);
}

Deadline Deadline::In(int64_t milliseconds) {
  int64_t end = 0;
  // The server says "never" with the largest number.
  if (__builtin_add_overflow(ServerNow(), milliseconds, &end)) {
    end = milliseconds > 0 ? std::numeric_limits<int64_t>::max() : 0;
  }
  return At(end);
}

int64_t Deadline::Left() const {
  const int64_t now = ServerNow();
  return end_ > now ? end_ - now : 0;
}

}  // namespace game
