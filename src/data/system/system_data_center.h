#pragma once

#include <cstdint>

#include "protocol/system.h"

namespace game {

// The server's clock and calendar, as its last time answer told them. They outlive a log-out.
class SystemDataCenter {
 public:
  static void ServerTime(const GC_System_Time_Msg& answer);

  // Milliseconds since 1970, universal time. Goes on by the device's steady clock, whatever its date says.
  static int64_t GetServerTime();
  static int64_t Now() { return GetServerTime(); }

  // Milliseconds from the last answer's time to the next refresh.
  static int64_t GetServerUniformRefreshCountDown() { return refreshCountDown; }
  static int64_t GetServerUniformRefreshCountDown_Weekly() { return refreshCountDown_weekly; }

  // Outlives the login: the server's, not the player's.
  static inline int64_t receiveSerTimeMsgSerTime = 0;
  static inline int32_t serverTimeZoneOffsetHours = 0;
  static inline int32_t serverTimeZoneOffsetMinutes = 0;
  static inline int32_t isCombineServer = 0;

 private:
  // Outlives the login: as above.
  static inline int64_t refreshCountDown = 0;
  static inline int64_t refreshCountDown_weekly = 0;
};

}  // namespace game
