#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "core/split.h"
#include "tables/arena.h"

namespace game {

// Numbers as tables write them, whatever the device's language: blanks around, a sign, digits; a float may
// have a fraction and an exponent. Null if that is not what the text holds.
std::optional<int32_t> ParseInt(std::string_view text);
std::optional<float> ParseFloat(std::string_view text);

// The text itself if it is UTF-8; otherwise a copy in which U+FFFD stands for what is not.
std::string_view CleanUtf8(std::string_view text, Arena& arena);

}  // namespace game
