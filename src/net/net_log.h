#pragma once

#include "engine/base/log.h"

namespace game {

enum class NetLog { Error, Warning, Info, Detail };

// How talkative the network channel is. Errors are always written.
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
