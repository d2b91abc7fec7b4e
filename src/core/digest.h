#pragma once

#include <string>
#include <string_view>

namespace game {

// The MD5 digest as 32 small hexadecimal digits.
std::string Md5(std::string_view bytes);

}  // namespace game
