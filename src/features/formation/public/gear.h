#pragma once

#include "engine/base/shared.h"
#include "enums/heroes.h"

namespace game {
struct HeroData;
}

namespace game::formation {

// Opens the choice of what the hero wears from the bag, or says where to get something for that position.
void ChooseGear(const Shared<HeroData>& hero, EmEquipPosition position);

}  // namespace game::formation
