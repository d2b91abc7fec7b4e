#pragma once

#include <string>

namespace game {

// Opens the content that the program came with, makes what all screens share, and opens a panel, which is
// there in the first frame. With the address of a server it first fetches what that has newer. If the panel
// does not open, the program ends with a failure.
void StartInterface(const std::string& first_panel, const std::string& server);

}  // namespace game
