#pragma once

#include <string>
#include <string_view>

namespace game {

// An INI file. Names of sections and keys ignore the case of ASCII letters.
class ConfigIni {
 public:
  explicit ConfigIni(std::string path) : path_(std::move(path)) {}

  bool FileThere() const;  // false also for a folder
  std::string ReadIniContent(std::string_view section, std::string_view key) const;  // at most 254 characters
  // Keeps all other lines. False if the file can't be written, or a text holds a line end.
  bool WriteIniContent(std::string_view section, std::string_view key, std::string_view value) const;

 private:
  std::string path_;
};

}  // namespace game
