#pragma once

#include <string>

namespace game {

// Opens the content that the program came with and makes what all screens share.
void StartInterface();

// Opens a panel by its id, such as "City/HeroPanel".
void ShowPanel(const std::string& id);

}  // namespace game
