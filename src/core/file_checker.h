#pragma once

#include <string>
#include <string_view>

namespace game {

// `fileName` is a path or a file address.
struct FileChecker {
  // In lower case; empty if the file cannot be read.
  static std::string GetMD5HashFromFile(std::string_view fileName);
  // False for a file that cannot be read, whatever is expected.
  static bool Equals(std::string_view fileName, std::string_view standeredMD5);
};

}  // namespace game
