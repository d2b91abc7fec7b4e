#pragma once

#include <string>
#include <string_view>

namespace game {

// The MD5 digest as 32 small hexadecimal digits.
std::string Md5(std::string_view bytes);
bool IsMd5(std::string_view text);

namespace MUtils {

// The middle 16 digits of the digest, with which requests are signed.
inline std::string Get16Md5Str(std::string_view text) { return Md5(text).substr(8, 16); }
std::string Get16Md5Capitals(std::string_view text);  // the same in capitals
// The whole digest in capitals, but of a byte below 16 only its second digit: it may lack some of the 32.
std::string GetMd5WithoutZeros(std::string_view text);

}  // namespace MUtils
}  // namespace game
