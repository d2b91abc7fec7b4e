#include "core/deadline.h"

#include <limits>

#include "core/calendar.h"

namespace game {

// How far the server is ahead of the steady clock. The first answers of a login tell what is left of a time
// before the server has told its own, for which the device's date stands in.
static int64_t& ServerAhead() {
  static int64_t ahead = UtcNow().time_since_epoch().count() - MUtils::SteadyMilliseconds();
  return ahead;
}

int64_t ServerNow() { return MUtils::SteadyMilliseconds() + ServerAhead(); }
void SetServerNow(int64_t milliseconds) { ServerAhead() = milliseconds - MUtils::SteadyMilliseconds(); }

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
  if (end_ == 0 || end_ <= now) return 0;  // without an end, also by a clock that stands before 1970
  int64_t left = 0;
  return __builtin_sub_overflow(end_, now, &left) ? std::numeric_limits<int64_t>::max() : left;
}

}  // namespace game
