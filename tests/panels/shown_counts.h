#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

class Node;

// What a panel counts wrongly for its sample player, where the counts are known.
std::vector<std::string> CountFaults(std::string_view id, const Node& panel);

}  // namespace game
