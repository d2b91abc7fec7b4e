#pragma once

#include "protocol/common.h"

namespace game {

// The skin in which everybody sees the hero; 0 if he wears none or hides its look.
inline int32_t ShownSkin(const HeroAttributeBean& hero) { return hero.isHide == 1 ? 0 : hero.skinId; }

}  // namespace game
