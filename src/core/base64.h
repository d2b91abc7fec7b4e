#pragma once

#include <string>
#include <string_view>

namespace game {

// Base64 with the standard alphabet and "=" at the end.
std::string ToBase64(std::string_view bytes);
// Throws GameError for anything that is not such a text.
std::string FromBase64(std::string_view text);

}  // namespace game
