#pragma once

#include <cstdint>

#include "engine/base/value.h"

namespace game {

// Where a profile is opened from, which decides what it shows and offers.
enum class OtherPlayerInfoType : int32_t {
  Friend,
  ArenaNew,
  Club,
  AllStar,
  Mineral,
  CrossServ,
  CrossArena,
  CrossRecruitRank,
  CrossAlliance
};

namespace profiles {

// `player` is a role key; for CrossServ it may be an AllStarRoleInfo or CrossArenaRankBean, and for
// CrossRecruitRank it is a CrossRecruitRoleRankBean. `detail` says for ArenaNew whether he is on another
// server, and is for CrossArena the GC_Other_Role_Data_Msg to show.
void Open(Value player, OtherPlayerInfoType mode = OtherPlayerInfoType::Friend, Value detail = {});

}  // namespace profiles
}  // namespace game
