#pragma once

#include <string_view>

namespace game {

// Some screens belong to a game function and stay shut until that is opened for the player, who is then told
// why.
bool CheckPanelFunction(std::string_view panelName);
int FunctionOfPanel(std::string_view panelName);  // 0 for one that is always open
bool IsClubPanel(std::string_view panelName);
bool IsClubPanelFunctionOpen(std::string_view panelName, bool showOpenTip);

}  // namespace game
