#pragma once

#include "data/heroes/hero_data.h"

namespace game {

struct HeroState;

// The store of the player's heroes consists of several classes, as HeroGear and HeroSkills. This is what they
// share.
class HeroStore {
 public:
  using Bean = Shared<HeroAttributeBean>;

  static HeroState& State();
};

}  // namespace game
