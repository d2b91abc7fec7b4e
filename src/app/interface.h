#pragma once

#include <string>

namespace game {

// Opens the content that the program came with, makes what all screens share, and opens a panel, which is
// there in the first frame.
void StartInterface(const std::string& first_panel);

// Opens a panel by its id, such as "City/HeroPanel".
void ShowPanel(const std::string& id);

}  // namespace game
