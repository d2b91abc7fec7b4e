/*
 * Opens the .bundle files of a folder and keeps them, each under its own guard, so that a failing
 * one doesn't stop the rest.
 */
#include "engine/packed_content.h"

#include <algorithm>
#include <filesystem>

namespace game {

PackedContent::PackedContent(const std::string& folder) {
  std::vector<std::string> files;
  std::error_code error;
  for (const auto& file : std::filesystem::directory_iterator(folder, error)) {
    if (file.path().extension() == ".bundle") files.push_back(file.path().string());
  }
  if (error) LogError("no content in ", folder, ": ", error.message());
  // Directory iteration has no fixed order.
  std::sort(files.begin(), files.end());
  for (const std::string& file : files) {
    Guarded("content", [&] { packages_.push_back(MakeShared<Package>(file)); });
  }
}

}  // namespace game
