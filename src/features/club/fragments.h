#pragma once

#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"

namespace game::club {

// The hero whose fragment this is. Messages call fragments "chips".
inline Ptr<const HeroTemplateVO> HeroOf(int32_t fragment) {
  return HeroTemplateVODataCenter::GetTemplateVO(HeroOfFragment(fragment), true);
}

}  // namespace game::club
