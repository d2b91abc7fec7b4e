#include "core/deadline.h"

#include <limits>

#include "core/calendar.h"

namespace game {

static int64_t server_ahead = 0;  // of the steady clock

int64_t ServerNow() { return MUtils::GetUtcDateTimeJAVALong() + server_ahead; }
void SetServerNow(int64_t milliseconds) { server_ahead = milliseconds - MUtils::GetUtcDateTimeJAVALong(); }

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
