#pragma once

#include "tables/rows/heroes.h"

namespace game::club {

// The hero whose fragment this is.
inline Ptr<const HeroTemplateVO> HeroOf(int32_t fragment) {
  return HeroTemplateVODataCenter::GetTemplateVO(fragment / 100, true);
}

}  // namespace game::club
