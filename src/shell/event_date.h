#pragma once

#include <cstdint>
#include <string>

#include "shell/format_time.h"

namespace game {

// "24 Dec", or "24 Dec 2025" in another year; the second adds the time of the day. A time stamp is read on
// the server's clock face.
std::string DateText(LocalTime time);
std::string MomentText(LocalTime time);
inline std::string DateText(int64_t time_stamp) { return DateText(ServerDateTime(time_stamp)); }
inline std::string MomentText(int64_t time_stamp) { return MomentText(ServerDateTime(time_stamp)); }

// The name of a day of the week, from 1 for Monday.
std::string WeekdayText(int32_t day);

// When something for a limited time begins or ends.
inline std::string EventDate(int64_t time) { return MomentText(time); }

}  // namespace game
