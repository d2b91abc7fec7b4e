#pragma once

#include "protocol/read_fields.h"

namespace game {

// The role key in any record of a player; 0 without one.
inline int64_t PlayerKeyOf(const MessageRecord& player) {
  return ReadNumber(player, {"roleKey", "rolekey", "uid", "roleId", "humanId"});
}

}  // namespace game
