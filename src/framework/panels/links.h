#pragma once

#include <string_view>

namespace game {

// Opens the panel that a link in a text leads to.
void OpenGotoLink(std::string_view target);

}  // namespace game
