#pragma once

#include <string_view>

#include "tables/arena.h"

namespace game {

// The text itself if it is UTF-8; otherwise a copy in which U+FFFD stands for what is not.
std::string_view CleanUtf8(std::string_view text, Arena& arena);

}  // namespace game
