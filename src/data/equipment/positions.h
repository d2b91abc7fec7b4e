#pragma once

#include "enums/heroes.h"

namespace game::MUtils {

// Weapon, helmet, armour or shoes.
constexpr bool IsEquip(EmEquipPosition type) {
  return type >= EmEquipPosition::WUQI && type <= EmEquipPosition::XIEZI;
}

}  // namespace game::MUtils
