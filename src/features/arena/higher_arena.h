#pragma once

#include "data/arena/arena_data_center.h"
#include "tables/rows/arena.h"

// The old arena's levels: whoever does well in one may move up to the next.
namespace game::arena {

constexpr int32_t kFirstVisit = 1, kInvited = 2;  // why the panel of a higher arena opens
// How the player's application for the next arena stands (`applyStatus`). kStays: he has declined.
constexpr int32_t kNotYet = 1, kMayMoveUp = 2, kStays = 3;

constexpr int32_t kFirstLevel = 12;  // the server's number for the level whose row is 1

// The row of the player's own level, or of one so many steps above it. Null beyond the last.
inline Ptr<const ArenaLvTemplateVO> LevelAbove(int32_t steps) {
  const int32_t row = ArenaDataCenter::State().arenaLv - kFirstLevel + 1;
  return ArenaLvTemplateVODataCenter::GetTemplateVO(row + steps, false);
}

}  // namespace game::arena
