#pragma once

#include <string_view>

namespace game {

// The game text of a key without a copy, valid until the language changes. An unknown key stands for itself.
std::string_view ViewOfText(std::string_view key);

}  // namespace game
