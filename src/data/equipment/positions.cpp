/*
 * Recognises equipment positions by an inclusive range, relying on the enumerators' numeric order.
 */
#include "data/equipment/positions.h"

#include "enums/heroes.h"

namespace game::MUtils {

bool IsEquip(EmEquipPosition type) { return type >= EmEquipPosition::WUQI && type <= EmEquipPosition::XIEZI; }

}  // namespace game::MUtils
