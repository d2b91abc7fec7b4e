#pragma once

#include <string>
#include <string_view>

namespace game {

// Tells whether a downloaded file is the expected one. `fileName` is a path or a "file://" address.
struct FileChecker {
  // In small hexadecimal digits; empty if the file cannot be read.
  static std::string GetMD5HashFromFile(std::string_view fileName);
  // False for a file that cannot be read, whatever is expected.
  static bool Equals(std::string_view fileName, std::string_view standeredMD5);
};

}  // namespace game
