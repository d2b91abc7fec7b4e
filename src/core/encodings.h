#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

// Unicode is UTF-16, low byte first. GB2312 and GBK are both code page 936.
enum class Encoding { UTF8, Unicode, GB2312, GBK };
std::string Encode(std::string_view text, Encoding encoding);
std::string Decode(std::string_view bytes, Encoding encoding);

namespace MUtils {

std::string EncodeBase64(Encoding encode, std::string_view source);
std::string DecodeBase64(Encoding encode, std::string_view result);  // throws GameError for what is no Base64
inline std::string EncodeBase64(std::string_view source) { return EncodeBase64(Encoding::UTF8, source); }
inline std::string DecodeBase64(std::string_view result) { return DecodeBase64(Encoding::UTF8, result); }

// The number that a Java server makes of the same text.
int32_t JavaHashCode(std::string_view value);

// For what players send to the support: a text as gzip bytes; a PNG image made small, as Base64 of the gzip
// of its Base64.
std::string ZipCompress(std::string_view content);
std::string ZipCompressImage(std::string_view png);
std::string Image_Resize(std::string_view png);  // to an opaque PNG of 600 by 300

}  // namespace MUtils
}  // namespace game
