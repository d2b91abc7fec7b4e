/*
 * Builds the paths and addresses of installed and downloaded content from two roots,
 * PackagedFolder and PersistentFolder. The flag withFileHead chooses between an address for web
 * requests and a plain path for file access.
 */
#include "shell/asset_bundle_path.h"

#include "core/kx_debug.h"
#include "core/strings/editing.h"
#include "engine/files.h"
#include "engine/format.h"
#include "shell/download_manager.h"

namespace game {
namespace {

// Joining with an empty name ends the path in a separator, "base" becoming "base/", so callers can
// append a file name directly.
std::string FolderText(const Path& folder, bool withFileHead) {
  return withFileHead ? AddressOf(folder / "") : (folder / "").string();
}

}  // namespace

// Adds no separators: {"a/", "b"} gives "a/b", but {"a", "b"} gives "ab".
std::string AssetBundlePath::FilePathJoin(const std::vector<Text>& parts) {
  std::string path;
  for (const Text part : parts) path += part;
  return path;
}

std::string AssetBundlePath::RemoveFileHeader(Text path) {
  return StringUtility::removeStartString(path, fileHeader);
}
std::string AssetBundlePath::GetStreamingAssetsPath(bool withFileHead) {
  return FolderText(PackagedFolder(), withFileHead);
}
std::string AssetBundlePath::GetInstalledFileUrl(Text name) { return AddressOf(PackagedFolder() / name); }
std::string AssetBundlePath::GetPlatformDirectoryName() { return std::string(kPlatformFolder); }

std::string AssetBundlePath::GetStreamingAssetbuddleResourcePath(bool withFileHead) {
  return FolderText(PackagedFolder() / kPlatformFolder, withFileHead);
}

std::string AssetBundlePath::GetOutPackagePath(bool withFileHead) {
  return FolderText(PersistentFolder(), withFileHead);
}

// The same folder as GetOutPackagePath(false), with a line in the download log.
std::string AssetBundlePath::GetOutPackageFilePath() {
  const std::string folder = GetOutPackagePath(false);
  KXDebug::LogDownLoad("GetOutPackagePath : " + folder, DebugLevel::Detail);
  return folder;
}

std::string AssetBundlePath::GetDownloadedFileUrl(Text name) { return AddressOf(PersistentFolder() / name); }

// The query changes once per local day, so requests within a day share one address.
std::string AssetBundlePath::GetCenterServConfigUrl() {
  return Format("{0}/CountryCode.txt?{1:MM/dd/yyyy}", DownloadManager::Instance().Setting("countryCodeHost"),
                LocalTime(UtcNow().time_since_epoch()));
}

}  // namespace game
