#pragma once

#include <cstdint>

namespace game {
enum class EmEquipPosition : int32_t;
}

namespace game::MUtils {

// Weapon, helmet, armour or shoes.
bool IsEquip(EmEquipPosition type);

}  // namespace game::MUtils
