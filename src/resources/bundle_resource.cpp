/*
 * Counts the uses of a cached package's assets, pools returned instances and decides when a
 * package may go. Instantiate takes a reference that ReleaseAssetInstance gives back, and Release
 * weighs these counts, the links between packages and the time since the last Touch. A link is
 * stored at both ends, in depends_on_ and referenced_by_, and the two must change together,
 * because they are plain pointers.
 */
#include "resources/bundle_resource.h"

#include <algorithm>

#include "engine/package.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "resources/util/real_time.h"

namespace game {
namespace {

void DestroyIfThere(const Ref<Node>& node) {
  if (node) node->Destroy();
}

}  // namespace

void LoadedAsset::SetAsset(Ref<Asset> asset) {
  // A null asset from a failed load passes here and leaves the entry invalid, so that a later load
  // can still fill it.
  if (AssetValid()) throw GameError(Join(name_, " is loaded already"));
  asset_ = asset;
}

Ref<Node> LoadedAsset::Instantiate(bool* from_pool) {
  if (from_pool) *from_pool = false;
  const Ref<Template> form = asset_.As<Template>();
  if (!form) {
    if (asset_) LogError(name_, " is no template: it has no instances");
    return {};
  }
  bundle_.Touch();
  Ref<Node> instance = pool_.Alloc();
  // A pooled instance may have been destroyed in the meantime; it is dropped and a new one made.
  if (instance && !instance->Dying()) {
    if (from_pool) *from_pool = true;
  } else {
    instance = &form->Instantiate();
  }
  // Counted only once the instance exists, so an exception from the template leaves the count as
  // it was.
  TakeReference();
  handed_out_.insert(instance);
  return instance;
}

void LoadedAsset::ReleaseAssetInstance(const Ref<Node>& instance) {
  // A dying node stays in handed_out_, where CountLost finds it.
  if (!instance || instance->Dying() || pool_.Contains(instance)) return;
  handed_out_.erase(instance);
  if (Reference() > 0) {
    ReleaseAssetReference();
    instance->SetActive(false);
    // Switching it off ran its callbacks, which may have ended it.
    if (!instance || instance->Dying()) return;
    instance->SetParent(nullptr);
    // If the pool does not take it, the node falls through to Destroy.
    if (pool_.Free(instance)) return;
  }
  instance->Destroy();
}

// With 35 pooled instances a regular trim destroys 5.
void LoadedAsset::ReleaseRedudantAsset(bool release_all) {
  while (pool_.Count() > (release_all ? 0 : OptimalCacheSize)) DestroyIfThere(pool_.Alloc());
}

void LoadedAsset::ReleaseAsset(bool with_asset) {
  ReleaseRedudantAsset(true);
  if (with_asset) UnloadAsset(asset_);
}

int LoadedAsset::CountLost() {
  return static_cast<int>(
      std::erase_if(handed_out_, [](const Ref<Node>& instance) { return !instance || instance->Dying(); }));
}

// The clock starts at creation, so a new package has its survival time before it can count as
// idle.
BundleResource::BundleResource(BundleInfo& info, EngineAssetBundle* bundle)
    : info_(info), bundle_(bundle), hit_time_(RealTime()) {}

BundleResource::~BundleResource() = default;

LoadedAsset* BundleResource::Find(std::string_view asset_name) const {
  const auto found = by_name_.find(asset_name);
  return found == by_name_.end() ? nullptr : found->second;
}

LoadedAsset& BundleResource::AddAsset(std::string_view asset_name) {
  LoadedAsset& asset = *assets_.emplace_back(std::make_unique<LoadedAsset>(std::string(asset_name), *this));
  // The key views the name inside the asset, which lies on the heap and stays put when assets_
  // grows.
  by_name_.emplace(asset.Name(), &asset);
  return asset;
}

void BundleResource::AddDependency(BundleResource& bundle) {
  depends_on_.push_back(&bundle);
  bundle.referenced_by_.insert(this);
  // RemoveDependencies does not take this mark back, and ReleaseAssetBundle leaves a package alone
  // that carries it.
  bundle.info_.IsDependency = true;
}

void BundleResource::RemoveDependencies() {
  for (BundleResource* other : std::exchange(depends_on_, {})) other->referenced_by_.erase(this);
}

void BundleResource::Touch() { hit_time_ = RealTime(); }

bool BundleResource::SurvivalTimeExpired() const { return RealTime() - hit_time_ > MinimalSurvivalTime; }

bool BundleResource::IsIdle() const { return !IsSceneBundle && CanReleaseOnLevel() && SurvivalTimeExpired(); }

// Looks neither at the last use nor at the packages that need this one; IsIdle and CanRelease add
// those conditions.
bool BundleResource::CanReleaseOnLevel() const {
  return !info_.BundlePersistent && !info_.AssetPersistent &&
         std::all_of(assets_.begin(), assets_.end(), [](const auto& asset) { return asset->CanRelease(); });
}

void BundleResource::Release(When when) {
  // When::Now passes every test but the one for a second release.
  if (released_ || (when == When::Unused && !CanRelease()) ||
      (when == When::LeavingScene && !CanReleaseOnLevel())) {
    return;
  }
  released_ = true;
  // Assets of an open package go with it.
  for (const auto& asset : assets_) asset->ReleaseAsset(!AssetBundle());
  by_name_.clear();
  RemoveDependencies();
  if (!referenced_by_.empty()) {
    LogWarning("Releasing bundle ", Name(), " while still referenced by ", referenced_by_.size(),
               " other bundles");
    // Without this the others would keep a pointer to this package and follow it in their own
    // RemoveDependencies.
    for (BundleResource* other : std::exchange(referenced_by_, {})) std::erase(other->depends_on_, this);
  }
  if (EngineAssetBundle* bundle = AssetBundle()) bundle->Unload(true);
  bundle_ = nullptr;
}

void BundleResource::ReleaseAssetBundle(bool force) {
  if (info_.BundlePersistent || info_.IsDependency || !AssetBundle()) return;
  // Force overrides the links and the survival time, but not the exceptions above.
  if (!force && (!referenced_by_.empty() || !SurvivalTimeExpired())) return;
  bundle_->Unload(false);
  bundle_ = nullptr;
}

void BundleResource::ReleaseRedudantInstance(bool release_all) {
  for (const auto& asset : assets_) asset->ReleaseRedudantAsset(release_all);
}

}  // namespace game
