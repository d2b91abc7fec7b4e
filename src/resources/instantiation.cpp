/*
 * Answers requests for instances through OnAssetInstantiated. A request without an asset waits
 * until OnAssetLoaded supplies it or OnAssetMissing answers with null; Update then makes the
 * instances within a limit per call.
 */
#include "resources/instantiation.h"

namespace game {

void AssetInstantiationManager::TryInstantiate(std::string_view name, LoadedAsset* asset,
                                               LoadPriority priority, bool frame_limit) {
  if (asset && asset->PoolCount() > 0 && !frame_limit) {
    // The answer comes inside this call, so the caller must have its waiter registered before.
    OnAssetInstantiated(asset->Name(), asset, asset->Instantiate());
    return;
  }
  queue_.Add({.Name = std::string(name),
              .Bundle = Shared<BundleResource>(asset ? &asset->Bundle() : nullptr),
              .Asset = asset,
              .Priority = priority,
              .FrameLimit = frame_limit});
}

void AssetInstantiationManager::OnAssetLoaded(LoadedAsset& asset) {
  queue_.ForEach([&](InstantiateInfo& entry) {
    if (entry.Name != asset.Name()) return;
    entry.Bundle = Shared<BundleResource>(&asset.Bundle());
    entry.Asset = &asset;
  });
}

void AssetInstantiationManager::OnAssetMissing(const std::string& name) {
  int waiting = 0;
  queue_.ForEach([&](InstantiateInfo& entry) {
    if (entry.Done || entry.Name != name) return;
    entry.Done = true;
    ++waiting;
  });
  // The answers go out after the walk, since a callback may queue new requests.
  for (; waiting > 0; --waiting) OnAssetInstantiated(name, nullptr, {});
}

void AssetInstantiationManager::Update() {
  if (queue_.Count() == 0) return;
  int32_t made = 0;
  queue_.Walk([&](InstantiateInfo& entry) {
    if (entry.Done || !entry.Asset) return true;
    // With a limit of 2, a third new instance waits for the next update, while a pooled one behind
    // it still goes out.
    if ((entry.Asset->PoolCount() == 0 || entry.FrameLimit) && made >= MaximalInstantiatePerFrame)
      return true;
    // Marked before the callback, so that a nested OnAssetMissing does not answer it twice.
    entry.Done = true;
    bool from_pool = false;
    Ref<Node> instance;
    Guarded("instance", [&] { instance = entry.Asset->Instantiate(&from_pool); });
    if (!from_pool || entry.FrameLimit) ++made;
    OnAssetInstantiated(entry.Name, entry.Asset, instance);
    return true;
  });
}

}  // namespace game
