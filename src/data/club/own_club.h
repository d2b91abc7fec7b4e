#pragma once

#include "data/club/club_data_center.h"
#include "data/role/role_data_center.h"

namespace game {

// The player's club, as the dungeon, the war, the dice and the red packets call it.
inline int32_t OwnShortClubId() { return ShortClubId(RoleDataCenter::Info().clubId); }

}  // namespace game
