#pragma once

#include "engine/base/ordered_map.h"
#include "resources/bundle_resource.h"

namespace game {

// The loaded packages by name, and the rules by which they leave memory.
class AssetBundleCache {
 public:
  BundleResource* Find(const std::string& bundle_name) const;
  // False, and nothing changes, if one of that name is cached already.
  bool CacheAssetBundle(Shared<BundleResource> bundle);
  // Caches a scene's package record with links to what it needs.
  void CacheSceneBundleDependency(BundleInfo& info);

  // The regular collection: when the cache is too large, releases packages marked for it, the longest unused
  // first, until it is small enough.
  void DoGC();
  void TryGC();    // also while the cache is small
  void ForceGC();  // and before the interval is over; goes on to the end
  // One pass of the release when a scene is left. False once there is nothing more to release.
  bool ReleaseCacheHasNoReference();
  void ForceReleaseAll();
  // Frees its name for a newer version. While it is in use it stays cached for those who hold it.
  void Supersede(BundleResource& bundle, bool in_use);
  // The loaded assets of that name in superseded packages.
  std::vector<LoadedAsset*> FindSuperseded(std::string_view asset_name) const;

  int64_t CachedSize() const { return cached_size_; }
  size_t CachedBundleCount() const { return cached_bundles_.Size(); }
  // What is in memory, as texts of some ten thousand characters.
  std::vector<std::string> DumpCacheInfo() const;
  // Names the assets whose instances died without being given back: their packages stay loaded.
  void ReportLostInstances();

  int32_t PreferedCacheSize = 16 << 20;  // bytes
  double MinimalGCInterval = 5;          // seconds
  float RegularGCFactor = 0.8f;          // of the preferred size
  float SceneGCFactor = 0.8f;

 private:
  void Collect(bool also_when_small, bool force);
  bool IsBelow(float factor) const;
  void Release(const Shared<BundleResource>& bundle, BundleResource::When when);
  // Packages that only need each other go together. False if there were none.
  bool ReleaseCycles(BundleResource::When when);

  OrderedMap<std::string, Shared<BundleResource>> cached_bundles_;
  std::vector<Shared<BundleResource>> superseded_;
  int superseded_count_ = 0;
  int64_t cached_size_ = 0;
  double last_gc_time_ = 0;
  bool need_gc_ = false;
};

}  // namespace game
