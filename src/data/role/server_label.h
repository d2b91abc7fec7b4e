#pragma once

#include "data/role/role_data_center.h"
#include "engine/base/log.h"

namespace game::MUtils {

// "S" and the server's number, counted from the player's first server.
inline std::string ServerIdFormatString(int32_t serverId) {
  return Join("S", serverId - RoleDataCenter::Info().beginServerId);
}

}  // namespace game::MUtils
