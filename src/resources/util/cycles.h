#pragma once

#include <cstddef>
#include <vector>

namespace game {

// Groups of at least two nodes that all reach each other. needs[i] lists the nodes that i points to.
std::vector<std::vector<size_t>> FindCycles(const std::vector<std::vector<size_t>>& needs);

}  // namespace game
