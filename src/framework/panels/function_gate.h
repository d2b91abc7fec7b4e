#pragma once

#include <string_view>

namespace game {

// Some screens belong to a game function and stay shut until that is opened for the player. With a tip the
// player is told why.
bool IsPanelFunctionOpen(std::string_view panelName, bool showOpenTip);
bool IsClubPanel(std::string_view panelName);
bool IsClubPanelFunctionOpen(std::string_view panelName, bool showOpenTip);

}  // namespace game
