#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace game {

// Where the archives lie that come with the program, and where they are unpacked. Folders end in "/".
class ZipConf {
 public:
  static void InitPath();
  static const std::string& GetBaseZipPath() { return in_package_path_; }
  static const std::string& GetOutputPath() { return out_package_path_; }
  static std::string GetZipNameFileFullPath() { return in_package_path_ + "zipNames.txt"; }
  // The file that says that all archives of this version are unpacked.
  static std::string DoneMarkFile(std::string_view version);
  // The list that begins with the content's version, for large or small pictures; without ".txt".
  static std::string VersionFileName(bool hd_version = true);

  static inline std::string encodedPassword;  // Base64; the setting "zipPassword"
  static std::string GetPassword();

  // For packing: a folder's files and then its folders, each sorted by name.
  static std::string GetIOSZipPath() { return in_package_path_ + "IOS/"; }
  static std::string GetLanguageZipPath() { return in_package_path_ + "Language/"; }
  static std::vector<std::string> GetIOSFiles() { return ListFolder(GetIOSZipPath()); }
  static std::vector<std::string> GetLanguageFiles() { return ListFolder(GetLanguageZipPath()); }
  static std::vector<std::string> GetOtherFiles();  // what belongs to no system and no language
  static std::vector<std::string> ListFolder(const std::string& folder);
  static bool IsDescriptionFile(std::string_view name) { return name.ends_with(".meta"); }  // never packed

  static std::string GetRandomName(int length);  // a letter, then so many letters and digits

 private:
  static inline std::string in_package_path_, out_package_path_;
};

}  // namespace game
