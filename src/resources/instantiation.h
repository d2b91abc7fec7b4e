#pragma once

#include <functional>

#include "resources/bundle_resource.h"
#include "resources/util/load_queue.h"

namespace game {

// An instance that is still to be made.
struct InstantiateInfo {
  std::string Name;
  Shared<BundleResource> Bundle = nullptr;  // keeps the asset
  LoadedAsset* Asset = nullptr;             // null until it is loaded
  LoadPriority Priority = LoadPriority::Default;
  bool FrameLimit = false;
  bool Done = false;
};

// Makes instances of loaded assets: used ones at once, new ones a few in each update.
class AssetInstantiationManager {
 public:
  // The asset is null if it could not be loaded; then there is no instance either.
  std::function<void(const std::string& name, LoadedAsset* asset, Ref<Node> instance)> OnAssetInstantiated;

  // `asset` is none while it is being loaded. With `frame_limit` used instances count as new ones.
  void TryInstantiate(std::string_view name, LoadedAsset* asset, LoadPriority priority, bool frame_limit);
  void OnAssetLoaded(LoadedAsset& asset);
  // The asset will not come: whoever waits for an instance gets null.
  void OnAssetMissing(const std::string& name);
  void Update();
  size_t PendingAssets() const { return queue_.Count(); }
  void ClearOnLeaveScene() { queue_.Clear(); }

  int32_t MaximalInstantiatePerFrame = 2;

 private:
  LoadQueue<InstantiateInfo> queue_;
};

}  // namespace game
