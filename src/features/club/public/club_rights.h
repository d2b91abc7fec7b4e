#pragma once

#include "data/club/club_data_center.h"
#include "tables/rows/clubs.h"

namespace game::club {

// Whether the player's post has this right: HasRight(&JobTemplateVO::expel).
inline bool HasRight(int32_t JobTemplateVO::*right) {
  const auto post = ClubDataCenter::State().myJobTempData;
  return post && (*post).*right == 1;
}

}  // namespace game::club
