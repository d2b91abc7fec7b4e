#include "resources/download_record.h"

#include "engine/files.h"

namespace game {

// Lines "digest:file name"; the last one of a file counts, and half a line of a full disk does not.
void DownloadRecord::Load() {
  digests_.clear();
  const std::string text = ReadFile(path_).value_or("");
  for (size_t begin = 0, end; (end = text.find('\n', begin)) != text.npos; begin = end + 1) {
    const size_t colon = text.find(':', begin);
    if (colon < end) digests_[text.substr(colon + 1, end - colon - 1)] = text.substr(begin, colon - begin);
  }
}

bool DownloadRecord::Differs(const std::string& file_name, const std::string& digest) const {
  const auto found = digests_.find(file_name);
  return found != digests_.end() && found->second != digest;
}

void DownloadRecord::Set(const std::string& file_name, const std::string& digest) {
  digests_[file_name] = digest;
  AppendToFile(path_, digest + ":" + file_name + "\n");
}

void DownloadRecord::Save() const {
  std::string text;
  for (const auto& [name, digest] : digests_) text += digest + ":" + name + "\n";
  WriteFile(path_, text);
}

}  // namespace game
