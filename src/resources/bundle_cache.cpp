/*
 * Holds packages under their CacheKey and keeps cached_size_ as the sum of their recorded sizes,
 * which CacheAssetBundle raises and Release lowers. DoGC, TryGC and ForceGC all lead to Collect,
 * which releases the longest unused candidates first; leaving a scene has its own pass and limit
 * and also takes scene packages. Both turn to ReleaseCycles when no single package is left to
 * release. A superseded package lives on under a numbered key and in superseded_ until Release
 * removes it from both.
 */
#include "resources/bundle_cache.h"

#include <algorithm>

#include "engine/format.h"
#include "engine/scene/world.h"
#include "resources/util/cycles.h"
#include "resources/util/real_time.h"

namespace game {
namespace {

using When = BundleResource::When;
using Bundles = std::vector<Shared<BundleResource>>;

constexpr size_t kMaxText = 10000;

// Packages with equal hit times keep their order in the cache.
void SortLongestUnusedFirst(Bundles& bundles) {
  std::stable_sort(bundles.begin(), bundles.end(),
                   [](const auto& a, const auto& b) { return a->HitTime() < b->HitTime(); });
}

std::string Megabytes(int64_t bytes) {
  return Format("{0:0.##}MB", static_cast<float>(bytes) * (1.0f / 1024) * (1.0f / 1024));
}

std::string YesNo(bool value) { return value ? "True" : "False"; }

}  // namespace

BundleResource* AssetBundleCache::Find(const std::string& bundle_name) const {
  const Shared<BundleResource>* found = cached_bundles_.Find(bundle_name);
  return found ? found->Get() : nullptr;
}

bool AssetBundleCache::CacheAssetBundle(Shared<BundleResource> bundle) {
  if (Find(bundle->Name())) return false;
  cached_size_ += bundle->Info().Size();
  bundle->Touch();
  need_gc_ = true;
  // The reference is to CacheKey inside the package, not to the pointer, so it stays valid when
  // the pointer is moved into the map.
  const std::string& name = bundle->CacheKey = bundle->Name();
  cached_bundles_.Set(name, std::move(bundle));
  return true;
}

// Links only to packages cached at this moment, so they have to be cached before the scene; a
// missing one is passed over. The record has no engine package, yet its size counts towards
// cached_size_.
void AssetBundleCache::CacheSceneBundleDependency(BundleInfo& info) {
  auto scene = MakeShared<BundleResource>(info, nullptr);
  scene->IsSceneBundle = true;
  for (const std::string& name : info.DependsOn()) {
    if (BundleResource* needed = Find(name)) scene->AddDependency(*needed);
  }
  CacheAssetBundle(scene);
}

// With the initial settings the limit is 0.8 of 16 MB, about 12.8 MB; a size exactly at the limit
// is not below it.
bool AssetBundleCache::IsBelow(float factor) const {
  return static_cast<float>(cached_size_) < factor * static_cast<float>(PreferedCacheSize);
}

// The package may refuse, and then it stays cached and counted. The first check keeps a size from
// being subtracted twice. Callers must pass a pointer of their own, because Erase destroys the one
// in the map.
void AssetBundleCache::Release(const Shared<BundleResource>& bundle, When when) {
  if (bundle->Released()) return;
  bundle->Release(when);
  if (!bundle->Released()) return;
  cached_size_ -= bundle->Info().Size();
  std::erase(superseded_, bundle);
  cached_bundles_.Erase(bundle->CacheKey);
}

bool AssetBundleCache::ReleaseCycles(When when) {
  Bundles unheld;
  std::unordered_map<const BundleResource*, size_t> places;
  for (const auto& [name, bundle] : cached_bundles_) {
    // The regular collection takes only idle packages marked for it; leaving a scene goes by
    // CanReleaseOnLevel and passes over scene packages.
    const bool free = when == When::Unused ? bundle->Info().CanForceRelease && bundle->IsIdle()
                                           : !bundle->IsSceneBundle && bundle->CanReleaseOnLevel();
    if (!free) continue;
    places.emplace(bundle.Get(), unheld.size());
    unheld.push_back(bundle);
  }
  if (unheld.empty()) return false;
  // The last place stands for every package that stays.
  std::vector<std::vector<size_t>> users(unheld.size() + 1);
  // Two packages that use only each other give users {1} and {0}, a closed cycle that can go. If a
  // package that stays also uses the first, its list becomes {1, 2}; 2 lies outside the cycle, so
  // both stay.
  for (size_t i = 0; i < unheld.size(); ++i) {
    for (const BundleResource* user : unheld[i]->ReferencedBy())
      users[i].push_back(places.contains(user) ? places[user] : unheld.size());
  }
  bool released = false;
  for (const std::vector<size_t>& cycle : FindCycles(users)) {
    const auto inside = [&](size_t i) { return std::find(cycle.begin(), cycle.end(), i) != cycle.end(); };
    const auto closed = [&](size_t i) { return std::all_of(users[i].begin(), users[i].end(), inside); };
    if (!std::all_of(cycle.begin(), cycle.end(), closed)) continue;
    // All members drop their dependencies before the first release; in a single loop the first one
    // would be released while others still refer to it.
    for (const size_t i : cycle) unheld[i]->RemoveDependencies();
    for (const size_t i : cycle) Release(unheld[i], when);
    released = true;
  }
  return released;
}

void AssetBundleCache::DoGC() { Collect(false, false); }

void AssetBundleCache::Collect(bool also_when_small, bool force) {
  if (!need_gc_ && !force) return;
  // Returning here leaves need_gc_ set, so a later call makes up for it. With an interval of 5 and
  // a last collection at 100, a call at 105 still returns.
  if (!force && RealTime() - last_gc_time_ <= MinimalGCInterval) return;
  const bool collect = also_when_small || cached_size_ > PreferedCacheSize;
  // Releasing a package may free those that it needed, so passes go on until one finds nothing.
  for (bool again = true; again;) {
    Bundles candidates;
    for (const auto& [name, bundle] : cached_bundles_) {
      if (!bundle->Info().CanForceRelease) continue;
      if (collect && bundle->CanRelease()) {
        candidates.push_back(bundle);
      } else if (collect || force) {
        bundle->ReleaseRedudantInstance(force);
      }
    }
    SortLongestUnusedFirst(candidates);
    // Cycles are sought only in a pass without candidates and, unless forced, only while the cache
    // is not below the limit. A cycle released here brings another pass, since it may free what it
    // needed.
    again = !candidates.empty() ||
            (collect && (force || !IsBelow(RegularGCFactor)) && ReleaseCycles(When::Unused));
    for (const auto& bundle : candidates) {
      Release(bundle, When::Unused);
      // Checked after the release, so TryGC on a cache that is already small still gives up its
      // longest unused candidate before it stops. A forced run ignores the limit.
      if (!force && IsBelow(RegularGCFactor)) {
        again = false;
        break;
      }
    }
  }
  // A plain DoGC on a small cache ends here without releasing packages. It clears the request but
  // does not restart the interval.
  need_gc_ = false;
  if (collect) last_gc_time_ = RealTime();
}

void AssetBundleCache::TryGC() {
  need_gc_ = true;
  Collect(true, false);
}

void AssetBundleCache::ForceGC() {
  need_gc_ = true;
  Collect(true, true);
}

bool AssetBundleCache::ReleaseCacheHasNoReference() {
  const size_t before = cached_bundles_.Size();
  // Decided once for the whole pass. Below the limit nothing is released, so the result is false
  // and the caller's passes can end.
  const bool over = !IsBelow(SceneGCFactor);
  Bundles candidates;
  for (const auto& [name, kept] : cached_bundles_) {
    // A copy, because Release erases the map's pointer while the package is still in use here.
    const Shared<BundleResource> bundle = kept;
    if (bundle->IsSceneBundle) {
      if (over) {
        Release(bundle, When::LeavingScene);
      } else {
        // The record stays cached, but from now on under the rules for ordinary packages.
        bundle->IsSceneBundle = false;
        bundle->Touch();
      }
    } else if (over) {
      if (bundle->ReferencedBy().empty() && bundle->CanReleaseOnLevel()) {
        candidates.push_back(bundle);
      } else {
        bundle->ReleaseRedudantInstance(true);
      }
    }
  }
  SortLongestUnusedFirst(candidates);
  for (const auto& bundle : candidates) {
    Release(bundle, When::LeavingScene);
    if (IsBelow(SceneGCFactor)) break;
  }
  // With no candidates left, only cycles can still give memory back in this pass.
  if (over && candidates.empty()) ReleaseCycles(When::LeavingScene);
  return cached_bundles_.Size() < before;
}

void AssetBundleCache::ForceReleaseAll() {
  for (const auto& [name, kept] : cached_bundles_) {
    const Shared<BundleResource> bundle = kept;
    Release(bundle, When::Now);
  }
}

// The pointer taken first keeps the package alive while it leaves the map. If it is in use or
// refuses release, it returns under a new key, such as "hero#1" for "hero". The counter is shared
// by all packages, so two old versions of one package get different keys. Its size stays counted
// throughout.
void AssetBundleCache::Supersede(BundleResource& bundle, bool in_use) {
  const Shared<BundleResource> old(&bundle);
  if (!in_use) Release(old, When::LeavingScene);
  if (old->Released()) return;
  cached_bundles_.Erase(old->CacheKey);
  old->CacheKey = Join(old->Name(), "#", ++superseded_count_);
  cached_bundles_.Set(old->CacheKey, old);
  superseded_.push_back(old);
}

std::vector<LoadedAsset*> AssetBundleCache::FindSuperseded(std::string_view asset_name) const {
  std::vector<LoadedAsset*> assets;
  for (const auto& bundle : superseded_) {
    if (LoadedAsset* asset = bundle->Find(asset_name)) assets.push_back(asset);
  }
  return assets;
}

void AssetBundleCache::ReportLostInstances() {
  for (const auto& [name, bundle] : cached_bundles_) {
    for (const auto& asset : bundle->Assets()) {
      const int lost = asset->CountLost();
      if (lost == 0) continue;
      LogWarning(lost, " instances of ", asset->Name(), " were destroyed, not given back: ", name,
                 " stays in memory");
    }
  }
}

std::vector<std::string> AssetBundleCache::DumpCacheInfo() const {
  struct Group {
    int64_t size = 0;
    int count = 0;
  };
  Bundles bundles;
  OrderedMap<std::string, Group> groups;
  for (const auto& [name, bundle] : cached_bundles_) {
    bundles.push_back(bundle);
    // The group is the key up to its first underscore: "ui_shop" counts under "ui". A key without
    // one forms a group by its whole text.
    Group& group = groups[name.substr(0, name.find('_'))];
    group.size += bundle->Info().Size();
    ++group.count;
  }
  const auto can_release =
      std::count_if(bundles.begin(), bundles.end(), [](const auto& bundle) { return bundle->CanRelease(); });
  std::stable_sort(bundles.begin(), bundles.end(),
                   [](const auto& a, const auto& b) { return a->Info().Size() > b->Info().Size(); });

  std::vector<std::string> texts = {Join("Current Cache:", Megabytes(cached_size_), "\nCached Bundles: ",
                                         bundles.size(), "\nCanReleaseCount:", can_release, "\n")};
  int number = 0;
  for (const auto& bundle : bundles) {
    std::string& text = texts.back();
    text += Join(++number, " AssetBundle:", bundle->Name(), " Size:", Megabytes(bundle->Info().Size()),
                 " CanRelease:", YesNo(bundle->CanRelease()), " AssetCount:", bundle->Assets().size(),
                 " HasAssetBundle:", YesNo(bundle->AssetBundle()),
                 " ReferenceCount:", bundle->ReferencedBy().size(),
                 " SurvivalTimeExpired:", YesNo(bundle->SurvivalTimeExpired()),
                 " IsSceneBundle:", YesNo(bundle->IsSceneBundle), "\n");
    for (const BundleResource* other : bundle->ReferencedBy())
      text += Join("    -", other->Name(), "  ", Megabytes(other->Info().Size()), "\n");
    // The length is checked after a whole package entry, so no entry is split and a text can run
    // past kMaxText. The last text may still be empty when the groups are added.
    if (text.size() > kMaxText) texts.emplace_back();
  }
  texts.back() += "Groups:\n";
  for (const auto& [name, group] : groups)
    texts.back() += Join(" Name:", name, " Size:", Megabytes(group.size), " Count:", group.count, "\n");
  return texts;
}

}  // namespace game
