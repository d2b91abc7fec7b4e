#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// Both follow the marks of the lists through the loaded tables and return a line for each dead end.
std::vector<std::string> LostIds();
std::vector<std::string> LostTextKeys(const std::function<bool(std::string_view key)>& has_text);

}  // namespace game
