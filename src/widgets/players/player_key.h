#pragma once

#include "data/role/role_screens.h"
#include "protocol/read_fields.h"

namespace game {

// The role key in any record of a player; 0 without one.
inline int64_t PlayerKeyOf(const MessageRecord& player) {
  return ReadNumber(player, {"roleKey", "rolekey", "uid", "roleId", "humanId"});
}

// Such a player can't become a friend. Records that name no server are of the player's own.
inline bool IsFromOtherServer(const MessageRecord& player) {
  const int64_t server = ReadNumber(player, {"serverId", "serverID"});
  return server != 0 && server != RolePort::Get().ServerId();
}

}  // namespace game
