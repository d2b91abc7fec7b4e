#pragma once

#include <string>
#include <string_view>

#include "resources/bundle_info.h"

namespace game {

class LoadedAsset;

// What a repository knows of one asset name.
struct AssetEntry {
  BundleInfo* Bundle = nullptr;
  Ref<LoadedAsset> Loaded = {};  // the way to it, once it was found
};

// Knows a set of packages and raw files, and turns the name of a package into an open one.
class IAssetRepository : public Object {
 public:
  virtual int32_t Priority() const = 0;  // higher is asked first
  // Null for a name that it does not know.
  virtual AssetEntry* FindAsset(std::string_view asset_name) = 0;
  virtual BundleInfo* GetBundleInfoByName(std::string_view bundle_name) = 0;  // also raw files
  // The full path, or null (empty).
  virtual std::string GetRawFilePath(std::string_view file_name) = 0;
  virtual int32_t GetBundleDownloadedBytes(std::string_view bundle_name) = 0;
  // Null for a name that it does not know, and for a file that is no package.
  virtual KXTask<EngineAssetBundle*> LoadAssetbundle(std::string_view bundle_name) = 0;
  virtual KXTask<IAssetRepository*> Initialize() = 0;
  virtual void Dispose() = 0;
  virtual KXTask<> LoadScene(std::string_view name, bool additive) = 0;
  virtual float GetLoadSceneProgress() const = 0;  // 0 to 1; -1 before the first
  virtual void SetAssetBundleInvalid(std::string_view bundle_name) = 0;
  virtual void Update() = 0;
  virtual bool IsAssetbundleInDowning(std::string_view bundle_name) = 0;
  virtual bool NeedDownload(std::string_view bundle_name) = 0;
  virtual void TryLeaveScene() = 0;
  // Whether its files lie in the application, so that they never count as downloads.
  virtual bool IsLocal() const = 0;
};

}  // namespace game
