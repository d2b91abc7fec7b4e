#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "engine/scene/node.h"
#include "resources/bundle_info.h"
#include "resources/util/memory_pool.h"

namespace game {

class BundleResource;

// One loaded asset of a cached package: who holds it, and the instances that were given back.
class LoadedAsset : public Object {
 public:
  static constexpr size_t OptimalCacheSize = 30;  // instances that a regular trim keeps
  static constexpr size_t kMaxPooled = 50;

  LoadedAsset(std::string name, BundleResource& bundle) : name_(std::move(name)), bundle_(bundle) {}

  const std::string& Name() const { return name_; }
  BundleResource& Bundle() const { return bundle_; }
  const Ref<Asset>& Object() const { return asset_; }
  bool AssetValid() const { return bool(asset_); }
  int32_t Reference() const { return *reference_; }
  size_t PoolCount() const { return pool_.Count(); }
  bool CanRelease() const { return !AssetValid() || Reference() < 1; }

  // Only once the old object is gone.
  void SetAsset(Ref<Asset> asset);
  void TakeReference() { ++*reference_; }
  void ReleaseAssetReference() { *reference_ = std::max(0, Reference() - 1); }
  // Assets are released by name, so two versions of one share a count and both stay while it is above 0.
  void ShareReferences(const LoadedAsset& other) { reference_ = other.reference_; }
  bool HandedOut(const Ref<Node>& instance) const { return handed_out_.contains(instance); }

  // A used instance, switched off and without parent, or a new one. Null if the asset is gone or no template.
  Ref<Node> Instantiate(bool* from_pool = nullptr);
  // Keeps it for the next user, or destroys it. What comes back twice is ignored the second time.
  void ReleaseAssetInstance(const Ref<Node>& instance);
  void ReleaseRedudantAsset(bool release_all);
  // Frees the pool, and the object unless it goes with its package.
  void ReleaseAsset(bool with_asset);
  // Instances that died without being given back since the last call: their references are never returned.
  int CountLost();

 private:
  std::string name_;
  BundleResource& bundle_;
  Ref<Asset> asset_;
  std::shared_ptr<int32_t> reference_ = std::make_shared<int32_t>(0);
  MemoryPool<Ref<Node>> pool_{kMaxPooled};
  std::unordered_set<Ref<Node>> handed_out_;
};

// A cached package with its loaded assets and its links to other cached packages.
class BundleResource : public Record {
 public:
  static constexpr double MinimalSurvivalTime = 15;  // seconds after the last use

  BundleResource(BundleInfo& info, EngineAssetBundle* bundle);
  ~BundleResource() override;

  BundleInfo& Info() const { return info_; }
  const std::string& Name() const { return info_.Name(); }
  // Null once unloaded.
  EngineAssetBundle* AssetBundle() const { return bundle_ && bundle_->IsLoaded() ? bundle_ : nullptr; }
  void SetAssetBundle(EngineAssetBundle* bundle) { bundle_ = bundle; }

  LoadedAsset* Find(std::string_view asset_name) const;
  const std::vector<std::unique_ptr<LoadedAsset>>& Assets() const { return assets_; }
  LoadedAsset& AddAsset(std::string_view asset_name);

  void AddDependency(BundleResource& bundle);
  void RemoveDependencies();
  const std::unordered_set<BundleResource*>& ReferencedBy() const { return referenced_by_; }

  void Touch();
  double HitTime() const { return hit_time_; }
  bool SurvivalTimeExpired() const;
  bool IsIdle() const;  // apart from the packages that need it
  bool CanRelease() const { return IsIdle() && referenced_by_.empty(); }
  bool CanReleaseOnLevel() const;  // when a scene is left
  bool Released() const { return released_; }

  enum class When { Unused, LeavingScene, Now };
  // Releases it if the occasion allows.
  void Release(When when);
  // Closes the package and keeps its loaded assets.
  void ReleaseAssetBundle(bool force);
  void ReleaseRedudantInstance(bool release_all);

  bool IsSceneBundle = false;  // holds a loaded scene
  std::string CacheKey;        // its name, until newer content replaces it

 private:
  BundleInfo& info_;
  EngineAssetBundle* bundle_;
  std::vector<std::unique_ptr<LoadedAsset>> assets_;
  std::unordered_map<std::string_view, LoadedAsset*> by_name_;
  std::unordered_set<BundleResource*> referenced_by_;
  std::vector<BundleResource*> depends_on_;
  double hit_time_;
  bool released_ = false;
};

}  // namespace game
