#pragma once

#include <string_view>

namespace game {

// Leads the player to a place that a table, a link or a layout names: a panel's id, a page of it where there
// are several, as in "City/CombineShopPanel,4", and a tab of that page, as in "City/CombineShopPanel,0,2".
// Where the place is closed, the player is told. Dialogs that stand on that very panel close, so that its way
// back doesn't lead to them. False unless its panel opens at once.
bool GoTo(std::string_view place);

}  // namespace game
