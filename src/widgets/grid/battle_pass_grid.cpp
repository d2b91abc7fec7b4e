/*
 * Brings an item to the rest point by moving the strip by the distance between them.
 */
#include "widgets/grid/battle_pass_grid.h"

#include "engine/scene/component_class.h"

namespace game {

static const ComponentClass<UISuperGridForBattlePass> kBattlePassGridClass;

void UISuperGridForBattlePass::SpringbackItem(int index, bool /*effectOn*/) {
  MoveBy(RestPoint() - MarkerPosition(index), 0);
}

}  // namespace game
