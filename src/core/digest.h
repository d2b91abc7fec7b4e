#pragma once

#include <string>
#include <string_view>

namespace game {

// The MD5 digest as 32 small hexadecimal digits.
std::string Md5(std::string_view bytes);
bool IsMd5(std::string_view text);

}  // namespace game
