#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/singular.h"
#include "resources/asset_loader.h"
#include "resources/asset_waiter.h"
#include "resources/bundle_cache.h"
#include "resources/bundle_loader.h"
#include "resources/download_progress.h"
#include "resources/instantiation.h"

namespace game {

// The one entry to all that the game shows: assets, instances, packages and scenes, by name and priority. It
// finds the package that holds a name, loads it with all that it needs, and keeps what is in use. Names have
// their ending, such as "MailPanel.prefab".
class KXResourceManager : public Object, public Singular<KXResourceManager> {
 public:
  template <class T>
  using AssetCallback = Callback<const std::string&, Ref<T>>;

  explicit KXResourceManager(ContentPlatform& platform);
  ~KXResourceManager() override;
  static KXResourceManager& Instance() { return Current(); }

  // The loaded asset with one reference, to be given back by ReleaseAsset(). Null if it is broken. An unknown
  // name throws here; in the tasks of the other requests it is a failure.
  template <class T>
  KXTask<Ref<T>> GetAsset(std::string_view name, LoadPriority priority = LoadPriority::Default);
  // A new or used instance of a template, to be given back by ReleaseInstance(). With `frame_limit` it always
  // takes its turn among the few that are made in a frame.
  KXTask<Ref<Node>> Instantiate(std::string_view name, LoadPriority priority = LoadPriority::Default,
                                bool frame_limit = false);
  // Loads without taking a reference.
  KXTask<> PreloadAsset(std::string_view name, LoadPriority priority = LoadPriority::Default);
  KXTask<> PreloadAssetBundle(std::string_view bundle_name, LoadPriority priority = LoadPriority::Default);

  // The same for callbacks. A failure is logged, and the callback not run. What arrives for an owner who is
  // gone is given back.
  template <class T>
  void GetAsset(std::string_view name, AssetCallback<T> callback,
                LoadPriority priority = LoadPriority::Default);
  void Instantiate(std::string_view name, AssetCallback<Node> callback,
                   LoadPriority priority = LoadPriority::Default, bool frame_limit = false);
  void PreloadAsset(std::string_view name, Callback<const std::string&> callback,
                    LoadPriority priority = LoadPriority::Default);
  void PreloadAssetBundle(std::string_view bundle_name, Callback<const std::string&> callback,
                          LoadPriority priority = LoadPriority::Default);

  bool HasAsset(std::string_view name) const { return GetBundleInfo(name) != nullptr; }
  // Both throw for an unknown name.
  void ReleaseAsset(std::string_view name);
  void ReleaseInstance(std::string_view name, const Ref<Node>& instance);

  // Straight from the repositories, outside queue and cache.
  KXTask<EngineAssetBundle*> LoadAssetbundle(std::string bundle_name);
  KXTask<std::vector<Ref<Asset>>> LoadAssetBundleAllAssets(std::string bundle_name);
  void SetAssetBundlePersistent(std::string_view bundle_name);
  // Empty, with a line in the log, if no repository knows the file.
  std::string GetRawFilePath(std::string_view file_name) const;

  KXTask<> LoadScene(std::string name, bool additive);
  float GetSceneLoadProgress() const;  // -1 while no scene is loading

  void Update();  // once a frame
  bool HasLoading() const;
  bool NoAssetLoading() { return !bundle_loader_.HasLoading(); }
  // The same task for everybody who waits.
  KXTask<> WaitForLoadCompletion();
  KXTask<> TryDoLeaveScene();
  // Releases what the scene held and drops every request under way; whoever waits for one is dropped too.
  void DoLeaveScene();

  void UpdateAssetDownloadProgress(DoweloadProgressInfo& info);
  void SetAsyncHighPriorityLoading(bool enabled) { platform_.SetHighPriorityLoading(enabled); }

  // The highest priority is asked first; of equal ones the newest.
  IAssetRepository& RegisterAssetRepository(std::unique_ptr<IAssetRepository> repository);
  void RemoveAssetRepository(IAssetRepository& repository);
  const std::vector<IAssetRepository*>& AssetRepositories() const { return repositories_; }
  // The package that holds the asset, or null.
  BundleInfo* GetBundleInfo(std::string_view asset_name) const;
  BundleInfo* GetBundleInfoByName(std::string_view bundle_name) const;
  ContentPlatform& Platform() const { return platform_; }

  AssetBundleCache& Cache() { return bundle_cache_; }
  int32_t& BundleMaxLoadCount() { return bundle_loader_.MaxLoadingCount; }
  int32_t& BundleMaxDowningCount() { return bundle_loader_.MaxDowningCount; }
  int32_t& MaximalInstantiationCount() { return instantiate_mgr_.MaximalInstantiatePerFrame; }

  std::function<void(const std::string& bundle_name)> OnBundleLoaded;

 private:
  template <class T>
  using Waiters = std::unordered_map<std::string, std::vector<T>>;

  AssetEntry* FindAsset(std::string_view asset_name) const;
  AssetEntry& Require(std::string_view asset_name) const;  // throws if nobody knows it
  BundleResource* FindCached(const BundleInfo& info);
  LoadedAsset* FindLoaded(AssetEntry& entry, std::string_view asset_name);
  void RequestAsset(BundleInfo& info, std::string_view name, LoadPriority priority);

  void OnAssetBundlesLoaded(const std::vector<BundleLoadInfo>& loaded);
  void MarkBundleDependency(BundleResource& bundle);
  void OnAssetLoaded(const AssetLoadInfo& loaded);
  void InvokeAssetLoaded(const std::string& name, LoadedAsset* asset);
  void InvokeAssetInstantiated(const std::string& name, LoadedAsset* asset, const Ref<Node>& instance);
  void AbandonWaiters();
  void AddBundleDownloadInfo(DoweloadProgressInfo& progress, BundleInfo* info) const;

  ContentPlatform& platform_;
  std::vector<std::unique_ptr<IAssetRepository>> owned_;  // also removed ones: the cache knows their records
  std::vector<IAssetRepository*> repositories_;
  AssetBundleLoader bundle_loader_;
  AssetBundleCache bundle_cache_;
  AssetLoader asset_loader_;
  AssetInstantiationManager instantiate_mgr_;
  Waiters<Shared<KXTaskCompletionSource<>>> bundle_waiters_;
  Waiters<AssetLoadTaskCompletionSource> asset_waiters_;
  Waiters<AssetLoadTaskCompletionSource> instance_waiters_;
  Shared<KXTaskCompletionSource<>> loading_tcs_;
  IAssetRepository* scene_repository_ = nullptr;  // loads the scene under way
  int scenes_left_ = 0;                           // how many the game has gone out of so far
};

template <class T>
KXTask<Ref<T>> KXResourceManager::GetAsset(std::string_view name, LoadPriority priority) {
  AssetEntry& entry = Require(name);
  LoadedAsset* loaded = FindLoaded(entry, name);
  if (loaded && loaded->AssetValid()) {
    const Ref<T> asset = loaded->Object().template As<T>();
    if (!asset) throw GameError(Join(name, " is no ", TypeName(typeid(T))));
    loaded->TakeReference();
    return asset;
  }
  const auto source = MakeShared<KXTaskCompletionSource<Ref<T>>>();
  asset_waiters_[std::string(name)].emplace_back(source);
  RequestAsset(*entry.Bundle, name, priority);
  return source->Task();
}

template <class T>
void KXResourceManager::GetAsset(std::string_view name, AssetCallback<T> callback, LoadPriority priority) {
  Guarded("GetAsset", [&] {
    const KXTask<Ref<T>> task = GetAsset<T>(name, priority);
    task.OnCompleted([this, task, name = std::string(name), callback = std::move(callback)] {
      const Ref<T> asset = task.GetResult();
      if (callback) {
        callback(name, asset);
      } else if (asset) {
        ReleaseAsset(name);
      }
    });
  });
}

}  // namespace game
