/*
 * Makes a uniquely named folder under the system's temporary one, and deletes it with all it holds
 * when the object goes.
 */
#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <string>

// An empty folder that goes away with its test.
class TempFolder {
 public:
  TempFolder() {
    std::string name = (std::filesystem::temp_directory_path() / "test-XXXXXX").string();
    // mkdtemp writes the unique part over the six X in place, so it needs a buffer that it may
    // change.
    path_ = ::mkdtemp(name.data());
  }
  TempFolder(const TempFolder&) = delete;
  ~TempFolder() {
    // Takes the error in place of an exception, which must not leave a destructor.
    std::error_code ignored;
    std::filesystem::remove_all(path_, ignored);
  }

  std::string Path(const std::string& file = "") const { return file.empty() ? path_ : path_ + "/" + file; }
  void Write(const std::string& file, const std::string& bytes) const {
    std::filesystem::create_directories(std::filesystem::path(Path(file)).parent_path());
    std::ofstream(Path(file), std::ios::binary) << bytes;
  }
  std::string Read(const std::string& file) const {
    // A file that is missing reads as an empty string.
    std::ifstream in(Path(file), std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
  }

 private:
  std::string path_;
};
