#pragma once

#include <filesystem>

namespace game {

struct PackingResult {
  int packed = 0;
  int unchanged = 0;
  int failed = 0;
};

// Packs the folder of content into packages, atlases and the map of all packages. Only what changed since the
// last time is done again. What is wrong with a file is logged; its package then keeps its old state.
PackingResult PackContent(const std::filesystem::path& content, const std::filesystem::path& out);

}  // namespace game
