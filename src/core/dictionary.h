#pragma once

#include <map>
#include <string>
#include <string_view>

namespace game {

using Dictionary = std::map<std::string, std::string, std::less<>>;

// Reads "key = value" lines, as in text and settings files. "\n" in a value is a line break. Lines that begin
// with "//" or lack a key or a value are skipped; a repeated key keeps its last value.
Dictionary ReadDictionary(std::string_view text);

}  // namespace game
