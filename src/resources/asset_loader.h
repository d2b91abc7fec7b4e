#pragma once

#include <functional>

#include "resources/bundle_resource.h"
#include "resources/util/load_queue.h"

namespace game {

// An asset that waits for its load or is being loaded.
struct AssetLoadInfo {
  Shared<BundleResource> Bundle;
  std::string AssetName;
  LoadPriority Priority = LoadPriority::Default;
  bool IsLoading = false;
  KXTask<Ref<Asset>> Task = Ref<Asset>();
  bool Done = false;  // handed over
};

// Loads assets from cached packages.
class AssetLoader {
 public:
  std::function<void(const AssetLoadInfo& loaded)> OnAssetLoaded;

  // Nothing if the asset is queued already.
  void AddAssetLoad(BundleResource& bundle, std::string_view asset_name, LoadPriority priority);
  void Update();
  bool HasLoading();  // some load has begun and not ended
  bool IsLoadingFrom(const BundleResource& bundle);
  size_t PendingAssets() const { return queue_.Count(); }
  void ClearOnLeaveScene();

  static constexpr int32_t kMaxLoading = 50;

 private:
  void BeginLoad(AssetLoadInfo& entry);

  LoadQueue<AssetLoadInfo> queue_;
  std::vector<AssetLoadInfo> finished_;
  int32_t loading_count_ = 0;
};

}  // namespace game
