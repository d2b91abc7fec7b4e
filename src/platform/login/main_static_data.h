#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>

#include "data/login/game_servers.h"
#include "engine/clock.h"

namespace game {

// The time from `now` until the clock face next shows `time_of_day`.
std::chrono::milliseconds TimeUntil(LocalTime now, std::chrono::seconds time_of_day);

// Services around the login that belong to no screen.
class MainStaticData {
 public:
  // Sends the player back to the login once a day, just after the server's day has turned.
  static void LogOutAtNewDay();
  static int64_t GetLoginOutCountdown();  // in steps of 100 ns

  static Shared<GameServerVO> GetGameServerDataByID(int32_t serverID) {
    return GameServers::Current().GetGameServers(serverID);
  }
  // The last entry of the exception file; none if that is the one that the first call has returned.
  static std::optional<std::string> TakeNewException();
  // Portrait is always off; unlocked, the screen turns between the two landscapes.
  static void LockScreenOrientation(bool islock);
};

}  // namespace game
