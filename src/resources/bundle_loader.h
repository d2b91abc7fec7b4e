#pragma once

#include <functional>

#include "resources/repository.h"
#include "resources/util/load_queue.h"

namespace game {

// A package that somebody needs, with the assets that are to be loaded from it.
struct BundleLoadInfo {
  struct Dependency {
    BundleInfo* Info;
    KXTask<> Task;
  };

  BundleInfo* Info = nullptr;
  LoadPriority Priority = LoadPriority::Default;
  std::vector<std::string> PendingFiles = {};
  std::vector<Dependency> Dependencies = {};  // as far as they are still waited for
  bool DependenciesRequested = false;
  bool IsLoading = false;
  KXTask<EngineAssetBundle*> Task = nullptr;
  int Cycle = 0;        // packages of one cycle of dependencies load and arrive together
  bool Spared = false;  // stays open when the scene is left
  bool Done = false;    // handed over

  bool Loaded() const { return IsLoading && Task.IsCompleted(); }
};

// The queue of package loads. A package is loaded after those that it depends on, as many at a time as the
// limits allow, and handed over when it is there.
class AssetBundleLoader {
 public:
  // Loads a package with all that it needs.
  std::function<KXTask<>(const std::string& name, LoadPriority priority)> PreloadAssetBundle;
  std::function<BundleInfo*(std::string_view name)> GetBundleInfoByName;
  // Usually one package; a cycle of dependencies comes whole.
  std::function<void(const std::vector<BundleLoadInfo>& loaded)> OnAssetbundleLoaded;

  // Queues a package, or joins the one that waits. Without an asset the package alone is wanted.
  void AddBundleLoadInfo(BundleInfo& info, LoadPriority priority, std::string_view asset_name = {});
  void Update(bool can_load_new);
  // A package is being opened. Downloads don't count.
  bool HasLoading();
  size_t PendingBundles() const { return queue_.Count() + finished_.size(); }

  // Completes when no package is being opened any more; until then nothing new begins.
  KXTask<> TryOnLeaveScene();
  void ClearOnLeaveScene();

  int32_t MaxLoadingCount = 2;
  int32_t MaxDowningCount = 1;  // of those, how many may wait for a download

 private:
  BundleLoadInfo* FindQueued(const BundleInfo& info);
  void Raise(BundleLoadInfo& entry, LoadPriority priority);
  void RequestDependencies(BundleInfo& info);
  static bool DependenciesReady(BundleLoadInfo& entry);
  void BeginLoad(BundleLoadInfo& entry);
  void TakeFinished();
  void HandOver();
  void StartWaiting(bool can_load_new);
  void StartCycles();

  LoadQueue<BundleLoadInfo> queue_;
  std::vector<std::vector<BundleLoadInfo>> finished_;  // taken from the queue and not handed over yet
  int32_t loading_count_ = 0;
  int32_t downing_count_ = 0;
  int last_cycle_ = 0;
  bool look_for_cycles_ = false;
  Shared<KXTaskCompletionSource<>> wait_leave_scene_;
};

}  // namespace game
