#pragma once

#include "data/arena/arena_data_center.h"
#include "tables/rows/arena.h"

// The old arena's levels: whoever does well in one may move up to the next.
namespace game::arena {

constexpr int32_t kFirstVisit = 1, kMayMoveUp = 2;  // why the panel of a higher arena opens
constexpr int32_t kNotYet = 1, kStays = 3;          // beside kMayMoveUp, how the player's application stands

// The row of the player's own level, or of one so many steps above it. Null beyond the last.
inline Ptr<const ArenaLvTemplateVO> LevelAbove(int32_t steps) {
  constexpr int32_t kLevelBefore = 11;  // the first one's
  return ArenaLvTemplateVODataCenter::GetTemplateVO(ArenaDataCenter::State().arenaLv - kLevelBefore + steps,
                                                    false);
}

}  // namespace game::arena
