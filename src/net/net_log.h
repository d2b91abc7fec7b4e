#pragma once

#include "engine/base/log.h"

namespace game {

// How talkative the network channel is. Errors are always written.
enum class NetLog { Error, Warning, Info, Detail };
inline NetLog net_log_level = NetLog::Error;

template <class... Parts>
void LogNet(NetLog level, const Parts&... parts) {
  if (level == NetLog::Error) {
    LogError(parts...);
  } else if (level <= net_log_level) {
    LogInfo(parts...);
  }
}

}  // namespace game
