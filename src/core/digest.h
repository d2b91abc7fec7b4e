#pragma once

#include <string>
#include <string_view>

namespace game {

// The MD5 digest as 32 small hexadecimal digits.
std::string Md5(std::string_view bytes);
bool IsMd5(std::string_view text);

namespace MUtils {

// The middle 16 digits of the digest, with which requests are signed.
inline std::string Get16Md5Str(std::string_view ConvertString) { return Md5(ConvertString).substr(8, 16); }
std::string GetMd5Str(std::string_view ConvertString);  // the same in capitals
// In capitals, and without the leading zero of a byte, so it may be shorter than 32 digits.
std::string Get32Md5Str(std::string_view str);

}  // namespace MUtils
}  // namespace game
