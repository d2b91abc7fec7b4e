#pragma once

#include "engine/base/shared.h"

namespace game {
enum class EmEquipPosition : int32_t;
struct HeroData;
}  // namespace game

namespace game::formation {

// Opens the choice of what the hero wears from the bag, or says where to get something for that position.
void ChooseGear(const Shared<HeroData>& hero, EmEquipPosition position);

}  // namespace game::formation
