#pragma once

#include <cstdint>
#include <span>

#include "data/heroes/hero_data.h"

namespace game {

struct HeroState;

// What the parts of the store share.
class HeroStore {
 public:
  using Bean = Shared<HeroAttributeBean>;
  using Keys = std::span<const int64_t>;

  static HeroState& State();
};

}  // namespace game
