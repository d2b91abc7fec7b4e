#include "scripting/binding.h"
#include "widgets/grid/battle_pass_grid.h"

// It waits for a battle pass that a script builds.
namespace game::scripting {
namespace {

class UICustomGridForBattlePass : public UISuperGridForBattlePass {};
const ComponentClass<UICustomGridForBattlePass> kCustomPassGridClass;

}  // namespace
}  // namespace game::scripting
