#pragma once

#include <cstdint>
#include <limits>
#include <string>

#include "engine/clock.h"
#include "protocol/system.h"

namespace game {

// The server's clock and calendar, as its last time answer gave them. They outlive a log-out.
class SystemDataCenter {
 public:
  static void ServerTime(const GC_System_Time_Msg& answer);

  // Milliseconds since 1970, universal time. Goes on by the device's steady clock, whatever its date says.
  static int64_t GetServerTime();
  static int64_t Now() { return GetServerTime(); }

  // The same moment on the device's clock face, and on the server's.
  static int64_t GetServerLocalTime() { return GetServerDateTime().time_since_epoch().count(); }
  static LocalTime GetServerDateTime() { return ConvertTimeSpanToDateTime(GetServerTime()); }
  static LocalTime GetRemoteServerDateTime();
  static LocalTime ConvertTimeSpanToDateTime(int64_t timeStamp);

  // Whether the last time answer was the role's first on this device in a calendar day, or in a day that
  // begins at 05:00 of the server's zone. They are decided once both the time and the role have come.
  static bool newDay();
  static bool newDayByHour5();
  static void NoteRole();

  static void SetworldRedPacketRequestTime(int64_t timestamp);
  static LocalTime worldRedPacketRequestTime();

  // Names as they are shown. On a merged server a name begins with its first server and a dot.
  static std::string CombineClubAndName(const std::string& nickname, const std::string& clubFlag);
  static std::string CombineLadderPlayerName(const std::string& nickname, int32_t serverId);
  static bool IsBlankName(std::string_view name) { return name.find_first_not_of(' ') == name.npos; }

  // Outlives the login: the server's, not the player's.
  static inline Deadline dailyRefresh, weeklyRefresh;
  static inline int32_t serverTimeZoneOffsetHours = 0;
  static inline int32_t serverTimeZoneOffsetMinutes = 0;
  static inline int32_t CSTimeOffsetHours = 0;  // the device's zone minus the server's
  static inline int32_t CSTimeOffsetMinutes = 0;
  static inline int32_t isCombineServer = 0;
  static inline int64_t minProcessTime = std::numeric_limits<int64_t>::max();  // of its replies, milliseconds
};

}  // namespace game
