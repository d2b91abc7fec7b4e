#pragma once

#include <string>

namespace game {

// Opens the content that the program came with, makes what all screens share, and opens a panel, which is
// there in the first frame. With the address of a server it first fetches what that has newer.
void StartInterface(const std::string& first_panel, const std::string& server);

// Opens a panel by its id, such as "City/HeroPanel".
void ShowPanel(const std::string& id);

}  // namespace game
