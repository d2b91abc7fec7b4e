#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace game {

// What is wrong with the layouts in content/panels, each with its file and node. The engine's components are
// checked exactly. The packer links no others: their names and fields only have to occur below `sources`, and
// the check of all panels does the rest.
std::vector<std::string> CheckLayouts(const std::filesystem::path& content,
                                      const std::filesystem::path& sources);

}  // namespace game
