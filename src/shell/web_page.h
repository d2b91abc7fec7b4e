#pragma once

#include <string_view>

namespace game {

// In the player's browser. Where none opens, he gets the address to take it elsewhere; a text that is no
// address says why there is none, and is shown.
void OpenWebPage(std::string_view address);

}  // namespace game
