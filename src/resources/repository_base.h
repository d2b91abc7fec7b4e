#pragma once

#include <deque>
#include <memory>
#include <unordered_map>

#include "resources/repository.h"

namespace game {

// A repository over files that are already on the device.
class BaseAssetRepository : public IAssetRepository {
 public:
  BaseAssetRepository(ContentPlatform& platform, std::string folder, std::string_view map_file_name);

  int32_t Priority() const override { return 0; }
  AssetEntry* FindAsset(std::string_view asset_name) override;
  BundleInfo* GetBundleInfoByName(std::string_view bundle_name) override;
  std::string GetRawFilePath(std::string_view file_name) override;
  int32_t GetBundleDownloadedBytes(std::string_view bundle_name) override;
  KXTask<EngineAssetBundle*> LoadAssetbundle(std::string_view bundle_name) override;
  KXTask<IAssetRepository*> Initialize() override { return this; }
  void Dispose() override;
  KXTask<> LoadScene(std::string_view name, bool additive) override;
  float GetLoadSceneProgress() const override { return scene_progress_ ? *scene_progress_ : -1; }
  void SetAssetBundleInvalid(std::string_view bundle_name) override;
  void Update() override {}
  bool IsAssetbundleInDowning(std::string_view) override { return false; }
  bool NeedDownload(std::string_view) override { return false; }
  void TryLeaveScene() override {}
  bool IsLocal() const override { return false; }

 protected:
  // Registers the entries of a map whose files lie in the folder, in place of those registered before. Of two
  // entries that name the same asset or package the later one counts. Returns the new records.
  std::vector<BundleInfo*> RegiestBundleMap(const BundleMap& map, const std::string& folder);
  EngineAssetBundle* FindBundle(std::string_view name) const;
  BundleInfo* FindRawFile(std::string_view name) const;

  ContentPlatform& platform_;
  const std::string bundlemap_path_;
  const std::string folder_;

 private:
  // Records stay for the whole run, also replaced ones: the cache may still refer to them. Their texts are
  // the keys of the maps.
  std::deque<BundleInfo> infos_;
  std::deque<EngineAssetBundle> bundles_;
  std::unordered_map<std::string_view, AssetEntry> bundle_file_map_;  // by asset name
  std::unordered_map<std::string_view, BundleInfo*> raw_file_mapping_;
  std::unordered_map<std::string_view, EngineAssetBundle*> bundle_map_;
  std::shared_ptr<float> scene_progress_;
  KXTask<> scene_load_;
};

}  // namespace game
