/*
 * Turns a piece of equipment into a Value, sharing it.
 */
#include "ui/widgets/cell_sources.h"

#include "protocol/common.h"

namespace game {

Value CellSources::CreateProp(const Shared<EquipInfoNData>& piece) { return piece; }

}  // namespace game
