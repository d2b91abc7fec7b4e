#pragma once

#include <string_view>

namespace game {

// Some screens belong to a game function and stay shut until that is opened for the player, who is then told
// why.
bool CheckPanelFunction(std::string_view panelName);
int FunctionOfPanel(std::string_view panelName);  // 0 for one that is always open
bool IsClubPanel(std::string_view panelName);
// The same within the player's club, also for pages, as in "City/CombineShopPanel,4".
int ClubFunctionOfPlace(std::string_view place);
bool IsClubPanelFunctionOpen(std::string_view place, bool showOpenTip);

}  // namespace game
