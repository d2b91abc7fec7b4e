#include "core/archives/zip_conf.h"

#include <algorithm>
#include <random>

#include "core/encodings.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/files.h"

namespace game {

void ZipConf::InitPath() {
  in_package_path_ = (PackagedFolder() / "").string();
  out_package_path_ = (PersistentFolder() / "").string();
}

std::string ZipConf::DoneMarkFile(std::string_view version) {
  return Join(out_package_path_, "UnZipAllFlag____Over", version);
}

std::string ZipConf::VersionFileName(bool hd_version) {
  return Join(kPlatformFolder, hd_version ? "HDmd5" : "LDmd5");
}
std::string ZipConf::GetPassword() { return MUtils::DecodeBase64(encodedPassword); }

std::vector<std::string> ZipConf::ListFolder(const std::string& folder) {
  std::vector<std::string> files, folders;
  for (const auto& entry : std::filesystem::directory_iterator(folder)) {
    if (entry.is_directory()) {
      folders.push_back(entry.path().string());
    } else if (!IsDescriptionFile(entry.path().string())) {
      files.push_back(entry.path().string());
    }
  }
  std::ranges::sort(files);
  std::ranges::sort(folders);
  files.insert(files.end(), folders.begin(), folders.end());
  return files;
}

std::vector<std::string> ZipConf::GetOtherFiles() {
  constexpr std::string_view kOwnFolders[] = {".svn", "Android", "Windows", "IOS", "Language"};
  std::vector<std::string> paths = ListFolder(in_package_path_);
  // By name only: the folders above may well be called so.
  std::erase_if(paths, [&](const std::string& path) {
    const auto has = [name = Path(path).filename().string()](std::string_view word) {
      return name.find(word) != name.npos;
    };
    return std::filesystem::is_directory(path) ? std::ranges::any_of(kOwnFolders, has) : has("zipNames");
  });
  return paths;
}

std::string ZipConf::GetRandomName(int length) {
  constexpr std::string_view kAlphabet = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
  Random random(std::random_device{}());
  std::string name(1, static_cast<char>(random.Int('a', 'z')));
  while (length-- > 0) name += kAlphabet[random.Int(0, kAlphabet.size() - 1)];
  return name;
}

}  // namespace game
