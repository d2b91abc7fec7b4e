#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game::MUtils {

// The display width: a UTF-16 unit above 254 counts 2, any other 1.
int32_t DisplayWidth(std::string_view text);
// A text that is wider than that ends in `suffix` after the last whole character that fits.
std::string TruncateString(std::string_view orgText, int32_t max_width, std::string_view suffix);
bool EndsInChinese(std::string_view text);
bool IsEmailAddress(std::string_view text);
bool IsTelePhone(std::string_view text);  // eleven digits, the first a 1
bool IsNumber(std::string_view text);     // digits only; an empty text passes

}  // namespace game::MUtils
