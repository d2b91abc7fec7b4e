#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// A column of schema/tables may be marked as holding ids of another table ("-> ItemTemplateVO") or text keys
// ("-> text"). These look up each such value of the loaded tables and return a line for each that is missing.
std::vector<std::string> LostIds();
std::vector<std::string> LostTextKeys(const std::function<bool(std::string_view key)>& has_text);

}  // namespace game
