#include "scripting/binding.h"
#include "widgets/grid/battle_pass_grid.h"

// The grid of script panels is the built-in one with cells that know only their index. What a script sees of
// it is `GameCustomGrid` in the prelude.
namespace game::scripting {
namespace {

class UICustomGrid : public UISuperGrid {};

const ComponentClass<UICustomGrid> kCustomGridClass;

}  // namespace
}  // namespace game::scripting
