#pragma once

#include <string>
#include <vector>

namespace game {

class Node;

// What is wrong with the texts that are shown at or below a node, one line each.
std::vector<std::string> TextFaults(const Node& root);

}  // namespace game
