#pragma once

#include <string>
#include <unordered_map>

namespace game {

// Which content each downloaded file holds, kept beside the files: new content may come under an old name and
// with an old size.
class DownloadRecord {
 public:
  explicit DownloadRecord(std::string folder) : path_(std::move(folder) + "/downloads.txt") {}

  void Load();
  // A file without a record is taken as it is.
  bool Differs(const std::string& file_name, const std::string& digest) const;
  void Set(const std::string& file_name, const std::string& digest);
  const std::unordered_map<std::string, std::string>& Digests() const { return digests_; }
  void Erase(const std::string& file_name) { digests_.erase(file_name); }
  // Writes the record anew, without what was replaced.
  void Save() const;

 private:
  const std::string path_;
  std::unordered_map<std::string, std::string> digests_;  // by file name
};

}  // namespace game
