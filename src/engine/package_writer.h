#pragma once

#include <string>
#include <vector>

namespace game {

struct PackedFile {
  std::string name;
  std::string bytes;
};

// Writes a package with its files in this order. Equal content gives equal bytes. A package that cannot be
// written throws GameError and leaves the old one.
void WritePackage(const std::string& path, const std::vector<PackedFile>& files);

}  // namespace game
