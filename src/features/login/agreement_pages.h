#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game::login {

// Pages of as much text as `fits` allows, broken after a blank where there is one. Each has a character at
// least.
std::vector<std::string> SplitText(std::string_view text, const std::function<bool(std::string_view)>& fits);
// Whole lines in chunks of just over 200 characters, as cells of a list. Empty lines are skipped.
std::vector<std::string> TextChunks(std::string_view text);

}  // namespace game::login
