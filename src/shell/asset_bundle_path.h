#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// The folders of the installed and the downloaded content, each ending in "/". With the file head they are
// addresses for web requests.
struct AssetBundlePath {
  using Text = std::string_view;
  static constexpr Text fileHeader = "file://";
  static constexpr Text LEVEL_ASSETBUNDLE_PREFIX = "Level_";

  static std::string FilePathJoin(const std::vector<Text>& parts);
  static std::string RemoveFileHeader(Text path);

  static std::string GetStreamingAssetsPath(bool withFileHead);
  static std::string GetStreamingAssetsUrl() { return GetStreamingAssetsPath(true); }
  static std::string GetStreamingAssetFilePath() { return GetStreamingAssetsPath(false); }
  static std::string GetInstalledFileUrl(Text name);
  static std::string GetSettingAssetPath() { return GetInstalledFileUrl("Setting.txt"); }

  // This system's packages, in the installed content and on the resource server.
  static std::string GetPlatformDirectoryName();
  static std::string GetStreamingAssetDepResName() { return GetPlatformDirectoryName(); }
  static std::string GetStreamingAssetbuddleResourcePath(bool withFileHead);
  static std::string GetStreamingAssetbuddleResourceUrl() {
    return GetStreamingAssetbuddleResourcePath(true);
  }
  static std::string GetStreamingAssetbundleResourceFilePath() {
    return GetStreamingAssetbuddleResourcePath(false);
  }

  // The downloaded content.
  static std::string GetOutPackagePath(bool withFileHead);
  static std::string GetOutPackageUrl() { return GetOutPackagePath(true); }
  static std::string GetOutPackageFilePath();
  static std::string GetDownloadedFileUrl(Text name);
  static std::string GetSettingConfigPath() { return GetDownloadedFileUrl("Setting.txt"); }

  // On the host of the setting "countryCodeHost"; the date keeps caches from serving an old one.
  static std::string GetCenterServConfigUrl();
};

enum class LoadArea : int32_t { None, Package, Persistent };

// One file of a download list.
struct AssetSheetOneLine {
  std::string GetFullPath() const { return path + fileName; }
  std::string GetDownLoadMd5Path() const { return path + md5; }

  std::string path, fileName, md5;
  int32_t size = 0;
  LoadArea loadType = LoadArea::Package;
};

}  // namespace game
