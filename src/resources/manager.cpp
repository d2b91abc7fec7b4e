/*
 * Serves requests for assets, instances, packages and scenes by name. A request leaves a waiter
 * under its name and passes through the queues for packages, assets and instances as far as it
 * needs them; the callbacks set in the constructor bring the results back to the waiters. Update
 * drives these stages and lets the cache collect garbage only when nothing is pending. Waiters may
 * run code that asks for more or leaves the scene, so lists are taken out of their maps before
 * they are walked, and scenes_left_ tells a running loop that its remaining waiters are obsolete.
 */
#include "resources/manager.h"

#include <algorithm>

#include "resources/tasks/synchronization_context.h"

namespace game {
namespace {

GameError UnknownAsset(std::string_view name) { return GameError(Join("There is no asset ", name)); }

template <class T>
T Take(std::unordered_map<std::string, T>& map, const std::string& name) {
  // Removes the whole list before anybody is told: a waiter that asks for the same name again
  // starts a new list instead of changing the one being walked. An unknown name gives an empty
  // one.
  auto node = map.extract(name);
  return node ? std::move(node.mapped()) : T();
}

}  // namespace

KXResourceManager::KXResourceManager(ContentPlatform& platform) : platform_(platform) {
  // This callback and those below keep the address of the manager, so it must not move.
  bundle_loader_.PreloadAssetBundle = [this](const std::string& name, LoadPriority priority) {
    return PreloadAssetBundle(name, priority);
  };
  bundle_loader_.GetBundleInfoByName = [this](std::string_view name) { return GetBundleInfoByName(name); };
  bundle_loader_.OnAssetbundleLoaded = [this](const auto& loaded) { OnAssetBundlesLoaded(loaded); };
  asset_loader_.OnAssetLoaded = [this](const auto& loaded) { OnAssetLoaded(loaded); };
  instantiate_mgr_.OnAssetInstantiated = [this](const auto& name, LoadedAsset* asset, Ref<Node> instance) {
    InvokeAssetInstantiated(name, asset, instance);
  };
}

KXResourceManager::~KXResourceManager() {
  // Waiters are let go while the repositories still exist.
  AbandonWaiters();
  if (loading_tcs_) loading_tcs_->Abandon();
  for (IAssetRepository* repository : repositories_) repository->Dispose();
}

IAssetRepository& KXResourceManager::RegisterAssetRepository(std::unique_ptr<IAssetRepository> repository) {
  IAssetRepository& added = *owned_.emplace_back(std::move(repository));
  // Finds the first repository that does not rank higher. With priorities 20, 10, 10 a new one of
  // 10 lands right behind the 20, so among equals the latest is searched first, and lookups take
  // the first hit.
  const auto place = std::find_if(repositories_.begin(), repositories_.end(),
                                  [&](auto* other) { return other->Priority() <= added.Priority(); });
  repositories_.insert(place, &added);
  return added;
}

void KXResourceManager::RemoveAssetRepository(IAssetRepository& repository) {
  // The object stays in owned_, so pointers to it, such as the one in a BundleInfo, remain valid.
  // A second removal finds nothing to erase and does nothing.
  if (std::erase(repositories_, &repository) > 0) repository.Dispose();
}

AssetEntry* KXResourceManager::FindAsset(std::string_view asset_name) const {
  for (IAssetRepository* repository : repositories_) {
    if (AssetEntry* entry = repository->FindAsset(asset_name)) return entry;
  }
  return nullptr;
}

BundleInfo* KXResourceManager::GetBundleInfo(std::string_view asset_name) const {
  const AssetEntry* entry = FindAsset(asset_name);
  return entry ? entry->Bundle : nullptr;
}

BundleInfo* KXResourceManager::GetBundleInfoByName(std::string_view bundle_name) const {
  for (IAssetRepository* repository : repositories_) {
    if (BundleInfo* info = repository->GetBundleInfoByName(bundle_name)) return info;
  }
  return nullptr;
}

std::string KXResourceManager::GetRawFilePath(std::string_view file_name) const {
  for (IAssetRepository* repository : repositories_) {
    // An empty path means that this repository lacks the file, and the next one is asked.
    if (std::string path = repository->GetRawFilePath(file_name); !path.empty()) return path;
  }
  LogError("There is no asset ", file_name);
  return {};
}

// For callers that cannot go on without the entry. The preloads and Instantiate don't use it,
// because they report an unknown name through their task.
AssetEntry& KXResourceManager::Require(std::string_view asset_name) const {
  AssetEntry* entry = FindAsset(asset_name);
  if (!entry) throw UnknownAsset(asset_name);
  return *entry;
}

// A package that newer content has replaced serves those who hold it, and nobody else.
BundleResource* KXResourceManager::FindCached(const BundleInfo& info) {
  BundleResource* bundle = bundle_cache_.Find(info.Name());
  // Compared by address: the same name with another BundleInfo means that the content was
  // replaced.
  if (!bundle || &bundle->Info() == &info) return bundle;
  // The flag tells whether other packages still link to the old one or assets are still being
  // loaded from it. The caller gets null and so loads the new package.
  bundle_cache_.Supersede(*bundle, !bundle->ReferencedBy().empty() || asset_loader_.IsLoadingFrom(*bundle));
  return nullptr;
}

LoadedAsset* KXResourceManager::FindLoaded(AssetEntry& entry, std::string_view asset_name) {
  // The entry remembers its last result as a shortcut. It serves only while the asset is there;
  // otherwise the cache is searched.
  if (LoadedAsset* known = entry.Loaded.Get(); known && known->AssetValid()) return known;
  const BundleResource* bundle = FindCached(*entry.Bundle);
  LoadedAsset* loaded = bundle ? bundle->Find(asset_name) : nullptr;
  if (loaded) entry.Loaded = loaded;
  // May be an entry whose load failed, so callers still have to ask AssetValid().
  return loaded;
}

// Loads the asset from its package, or the package first. One that was closed while its assets lived on is
// opened anew.
void KXResourceManager::RequestAsset(BundleInfo& info, std::string_view name, LoadPriority priority) {
  BundleResource* bundle = FindCached(info);
  if (bundle && bundle->AssetBundle()) {
    asset_loader_.AddAssetLoad(*bundle, name, priority);
  } else {
    bundle_loader_.AddBundleLoadInfo(info, priority, name);
  }
}

KXTask<> KXResourceManager::PreloadAsset(std::string_view name, LoadPriority priority) {
  AssetEntry* entry = FindAsset(name);
  if (!entry) return KXTask<>::FromException(std::make_exception_ptr(UnknownAsset(name)));
  const LoadedAsset* loaded = FindLoaded(*entry, name);
  // Nothing to wait for: the task is complete from the start, and no reference is taken.
  if (loaded && loaded->AssetValid()) return {};
  const auto source = MakeShared<KXTaskCompletionSource<Ref<Object>>>();
  asset_waiters_[std::string(name)].emplace_back(source, true);
  RequestAsset(*entry->Bundle, name, priority);
  return source->Task();
}

KXTask<Ref<Node>> KXResourceManager::Instantiate(std::string_view name, LoadPriority priority,
                                                 bool frame_limit) {
  AssetEntry* entry = FindAsset(name);
  if (!entry) return KXTask<Ref<Node>>::FromException(std::make_exception_ptr(UnknownAsset(name)));
  const auto source = MakeShared<KXTaskCompletionSource<Ref<Node>>>();
  // The waiter must be in place before TryInstantiate, which answers inside the call if a pooled
  // instance is at hand. Registered later, it would miss that instance, which would go back to the
  // pool.
  instance_waiters_[std::string(name)].emplace_back(source);
  LoadedAsset* loaded = FindLoaded(*entry, name);
  // An entry without its object counts as not loaded. Passed on as it is, it would yield a null
  // instance at once instead of waiting for the new load.
  if (loaded && !loaded->AssetValid()) loaded = nullptr;
  if (!loaded) RequestAsset(*entry->Bundle, name, priority);
  instantiate_mgr_.TryInstantiate(name, loaded, priority, frame_limit);
  return source->Task();
}

KXTask<> KXResourceManager::PreloadAssetBundle(std::string_view bundle_name, LoadPriority priority) {
  const std::string name(bundle_name);
  BundleInfo* info = GetBundleInfoByName(name);
  if (!info) {
    return KXTask<>::FromException(std::make_exception_ptr(GameError("There is no package " + name)));
  }
  const BundleResource* cached = FindCached(*info);
  // A cached package may have been closed while its assets lived on; then it is queued again.
  if (cached && cached->AssetBundle()) return {};
  const auto source = MakeShared<KXTaskCompletionSource<>>();
  bundle_waiters_[name].push_back(source);
  bundle_loader_.AddBundleLoadInfo(*info, priority);
  return source->Task();
}

void KXResourceManager::Instantiate(std::string_view name, AssetCallback<Node> callback,
                                    LoadPriority priority, bool frame_limit) {
  const KXTask<Ref<Node>> task = Instantiate(name, priority, frame_limit);
  // The task is captured by its own continuation because the result is read from it there. If it
  // failed, GetResult throws inside Guarded and the callback is not called.
  task.OnCompleted([this, task, name = std::string(name), callback = std::move(callback)] {
    Guarded("Instantiate", [&] {
      const Ref<Node> instance = task.GetResult();
      if (callback) {
        callback(name, instance);
      } else {
        // Without a callback nobody would own the instance. Giving it back returns its reference
        // and leaves it in the pool for the next request.
        ReleaseInstance(name, instance);
      }
    });
  });
}

namespace {

void CallBack(const KXTask<>& task, std::string_view name, Callback<const std::string&> callback) {
  task.OnCompleted([task, name = std::string(name), callback = std::move(callback)] {
    Guarded("preload", [&] {
      // Only here to throw if the preload failed, so that the callback is skipped.
      task.GetResult();
      callback(name);
    });
  });
}

}  // namespace

void KXResourceManager::PreloadAsset(std::string_view name, Callback<const std::string&> callback,
                                     LoadPriority priority) {
  CallBack(PreloadAsset(name, priority), name, std::move(callback));
}

void KXResourceManager::PreloadAssetBundle(std::string_view bundle_name,
                                           Callback<const std::string&> callback, LoadPriority priority) {
  CallBack(PreloadAssetBundle(bundle_name, priority), bundle_name, std::move(callback));
}

void KXResourceManager::ReleaseAsset(std::string_view name) {
  LoadedAsset* loaded = FindLoaded(Require(name), name);
  if (!loaded) {
    // The asset may be loaded only in a package that has been replaced. Versions share their
    // count, so the first one found will do.
    const std::vector<LoadedAsset*> older = bundle_cache_.FindSuperseded(name);
    if (!older.empty()) loaded = older.front();
  }
  if (loaded && loaded->AssetValid()) loaded->ReleaseAssetReference();
}

void KXResourceManager::ReleaseInstance(std::string_view name, const Ref<Node>& instance) {
  LoadedAsset* loaded = FindLoaded(Require(name), name);
  for (LoadedAsset* older : bundle_cache_.FindSuperseded(name)) {
    // An instance must go back to the version that made it, since each version has its own pool
    // and its own set of handed out nodes.
    if (older->HandedOut(instance)) loaded = older;
  }
  if (loaded) {
    loaded->ReleaseAssetInstance(instance);
  } else if (instance) {
    // With no entry left there is neither a count nor a pool, so the node is simply destroyed.
    instance->Destroy();
  }
}

// Works in three passes: all packages enter the cache, then they are linked, then the waiters hear
// of them. The packages of a cycle need one another, so linking any of them before all are cached
// would miss some.
void KXResourceManager::OnAssetBundlesLoaded(const std::vector<BundleLoadInfo>& loaded) {
  std::vector<Shared<BundleResource>> bundles;  // null for a package that could not be opened
  for (const BundleLoadInfo& entry : loaded) {
    EngineAssetBundle* package = nullptr;
    // GetResult throws for a failed load; package then stays null and the entry is treated as one
    // that could not be opened.
    Guarded(entry.Info->Name(), [&] { package = entry.Task.GetResult(); });
    Shared<BundleResource> bundle(FindCached(*entry.Info));
    if (!package) {
      bundle = nullptr;
    } else if (bundle) {
      // The cached entry had been closed and kept its assets; it gets the new package and keeps
      // its references and pools.
      bundle->SetAssetBundle(package);
    } else {
      bundle = MakeShared<BundleResource>(*entry.Info, package);
      bundle_cache_.CacheAssetBundle(bundle);
    }
    bundles.push_back(bundle);
  }
  for (const auto& bundle : bundles) {
    if (bundle) MarkBundleDependency(*bundle);
  }
  const int scene = scenes_left_;  // once a waiter leaves the scene, nobody wants the rest
  for (size_t i = 0; i < loaded.size(); ++i) {
    const std::string& name = loaded[i].Info->Name();
    for (const auto& waiter : Take(bundle_waiters_, name)) {
      if (scene != scenes_left_) {
        waiter->Abandon();
      } else {
        // Also reached for a package that could not be opened: the task says that the attempt is
        // over, not that it succeeded.
        waiter->TrySetResult();
      }
    }
    if (OnBundleLoaded) Guarded("OnBundleLoaded", [&] { OnBundleLoaded(name); });
    for (const std::string& asset : loaded[i].PendingFiles) {
      // Nobody is left hanging by this return, because DoLeaveScene has abandoned the waiters that
      // were still in the maps.
      if (scene != scenes_left_) return;
      if (bundles[i]) {
        asset_loader_.AddAssetLoad(*bundles[i], asset, loaded[i].Priority);
      } else {
        // Asset waiters and instance requests are kept apart, so both have to be told that nothing
        // will come.
        InvokeAssetLoaded(asset, nullptr);
        instantiate_mgr_.OnAssetMissing(asset);
      }
    }
  }
}

// A missing dependency is logged and the package used all the same. A package that names itself
// gets no link, since it would then count as needed for as long as it lives and CanRelease would
// stay false.
void KXResourceManager::MarkBundleDependency(BundleResource& bundle) {
  for (const std::string& name : bundle.Info().DependsOn()) {
    BundleResource* needed = bundle_cache_.Find(name);
    if (!needed) {
      LogError("Cannot find dependency bundle ", name, " for bundle ", bundle.Name(), ".");
    } else if (needed != &bundle) {
      bundle.AddDependency(*needed);
    }
  }
}

void KXResourceManager::OnAssetLoaded(const AssetLoadInfo& loaded) {
  BundleResource& bundle = *loaded.Bundle;
  Ref<Asset> object;
  // A failed load leaves the object null. The entry is added nevertheless and stays invalid, so
  // the next request loads again.
  Guarded(loaded.AssetName, [&] { object = loaded.Task.GetResult(); });
  LoadedAsset* asset = bundle.Find(loaded.AssetName);
  if (!asset) {
    // Looked up so that the new version joins the count of the old one: a release by name cannot
    // tell which version its caller holds.
    const std::vector<LoadedAsset*> older = bundle_cache_.FindSuperseded(loaded.AssetName);
    asset = &bundle.AddAsset(loaded.AssetName);
    if (!older.empty()) asset->ShareReferences(*older.front());
  }
  // Another request may have filled the entry already, and SetAsset throws on a second object.
  if (!asset->AssetValid()) asset->SetAsset(object);
  bundle.Touch();
  InvokeAssetLoaded(loaded.AssetName, asset);
  // This only attaches the asset to the waiting requests; the instances are made in a later
  // Update. For an asset without an object they come out null.
  instantiate_mgr_.OnAssetLoaded(*asset);
}

void KXResourceManager::InvokeAssetLoaded(const std::string& name, LoadedAsset* asset) {
  const int scene = scenes_left_;
  for (const AssetLoadTaskCompletionSource& waiter : Take(asset_waiters_, name)) {
    // The scene is compared for each waiter, since the one before may have left it.
    if (scene != scenes_left_ || waiter.Deserted()) {
      waiter.Abandon();
      continue;
    }
    // Taken before, so that the waiter may already give it back.
    const bool takes = asset && asset->AssetValid() && !waiter.NoReference();
    if (takes) asset->TakeReference();
    // A null asset completes the task with a null object, not with an error. If the waiter no
    // longer accepts a result, the reference just taken for it is returned.
    if (!waiter.TrySetResult(asset ? asset->Object() : Ref<Asset>()) && takes) asset->ReleaseAssetReference();
  }
}

// One instance goes to one waiter, the oldest; without any it goes back.
void KXResourceManager::InvokeAssetInstantiated(const std::string& name, LoadedAsset* asset,
                                                const Ref<Node>& instance) {
  // The map is searched anew in each round, because abandoning a waiter may run code that changes
  // it. With a deserted waiter in front of a live one, the first is abandoned and the second gets
  // the instance.
  for (auto found = instance_waiters_.find(name); found != instance_waiters_.end();
       found = instance_waiters_.find(name)) {
    auto& waiters = found->second;
    // Copied and removed before it is told, for its code may ask for the same name again.
    const AssetLoadTaskCompletionSource waiter = waiters.front();
    waiters.erase(waiters.begin());
    if (waiters.empty()) instance_waiters_.erase(found);
    if (!waiter.Deserted()) {
      waiter.TrySetResult(instance);
      return;
    }
    waiter.Abandon();
  }
  // Also returns the reference that was taken when the instance was made.
  if (asset) asset->ReleaseAssetInstance(instance);
}

void KXResourceManager::Update() {
  SingleThreadSynchronizationContext::Instance().Update();
  // Read once, before anything moves: while assets load, no instances are made and no new package
  // is begun.
  const bool assets_load = asset_loader_.HasLoading();
  if (!assets_load) instantiate_mgr_.Update();
  bundle_loader_.Update(!assets_load);
  // Asked after the package queue has moved, so an asset load waits for a package whose opening
  // has only just begun.
  if (!bundle_loader_.HasLoading()) asset_loader_.Update();
  // By index: an update may register another one.
  for (size_t i = 0; i < repositories_.size(); ++i) repositories_[i]->Update();
  if (HasLoading()) return;
  // The source is taken out first: a waiter that calls WaitForLoadCompletion again then gets a new
  // one instead of the one being completed.
  if (loading_tcs_) std::exchange(loading_tcs_, nullptr)->TrySetResult();
  bundle_cache_.DoGC();
}

bool KXResourceManager::HasLoading() const {
  return bundle_loader_.PendingBundles() + asset_loader_.PendingAssets() + instantiate_mgr_.PendingAssets() >
         0;
}

KXTask<> KXResourceManager::WaitForLoadCompletion() {
  if (!HasLoading()) return {};
  // All who wait share one source, which Update completes once the three queues are empty.
  if (!loading_tcs_) loading_tcs_ = MakeShared<KXTaskCompletionSource<>>();
  return loading_tcs_->Task();
}

// First step of leaving: the repositories are told, and the task completes when no package is
// being opened any more. The clearing itself is left to DoLeaveScene.
KXTask<> KXResourceManager::TryDoLeaveScene() {
  for (IAssetRepository* repository : repositories_) repository->TryLeaveScene();
  return bundle_loader_.TryOnLeaveScene();
}

void KXResourceManager::DoLeaveScene() {
  // Raised first, so that a loop that is handing out results further up the call stack sees that
  // its scene is gone.
  ++scenes_left_;
  bundle_cache_.ReportLostInstances();
  // Repeated because releasing one package removes its links, which may free those that it needed.
  while (bundle_cache_.ReleaseCacheHasNoReference()) {
  }
  bundle_loader_.ClearOnLeaveScene();
  instantiate_mgr_.ClearOnLeaveScene();
  asset_loader_.ClearOnLeaveScene();
  AbandonWaiters();
}

void KXResourceManager::AbandonWaiters() {
  // The maps are emptied before the walk, so whatever an abandoned waiter sets off cannot disturb
  // it.
  for (const auto& [name, waiters] : std::exchange(bundle_waiters_, {})) {
    for (const auto& waiter : waiters) waiter->Abandon();
  }
  for (auto* map : {&asset_waiters_, &instance_waiters_}) {
    for (const auto& [name, waiters] : std::exchange(*map, {})) {
      for (const auto& waiter : waiters) waiter.Abandon();
    }
  }
}

KXTask<EngineAssetBundle*> KXResourceManager::LoadAssetbundle(std::string bundle_name) {
  // A copy, because repositories may be added or removed while the coroutine is suspended. A
  // removed one is still alive in owned_.
  const std::vector<IAssetRepository*> repositories = repositories_;
  for (IAssetRepository* repository : repositories) {
    const KXTask<EngineAssetBundle*> task = repository->LoadAssetbundle(bundle_name);
    EngineAssetBundle* bundle = co_await task;
    // Null means that this repository could not supply the package, so the one next in rank gets
    // its turn.
    if (bundle) co_return bundle;
  }
  co_return nullptr;
}

KXTask<std::vector<Ref<Asset>>> KXResourceManager::LoadAssetBundleAllAssets(std::string bundle_name) {
  const KXTask<EngineAssetBundle*> task = LoadAssetbundle(std::move(bundle_name));
  EngineAssetBundle* bundle = co_await task;
  std::vector<Ref<Asset>> assets;
  // A package that cannot be opened, or is closed again by now, gives an empty list instead of an
  // error.
  if (bundle && bundle->IsLoaded()) assets = bundle->Ab().LoadAllAssets();
  co_return assets;
}

void KXResourceManager::SetAssetBundlePersistent(std::string_view bundle_name) {
  // Works only for a package that is in the cache; for another name nothing happens. The mark sits
  // in the BundleInfo, so it also holds for a resource that is later built from the same info.
  if (BundleResource* bundle = bundle_cache_.Find(std::string(bundle_name)))
    bundle->Info().BundlePersistent = true;
}

KXTask<> KXResourceManager::LoadScene(std::string name, bool additive) {
  BundleInfo& info = *Require(name).Bundle;
  // Until the package has arrived, GetSceneLoadProgress thus reports -1 and not the progress of
  // the scene before.
  scene_repository_ = nullptr;
  const KXTask<> package = PreloadAssetBundle(info.Name());
  co_await package;
  // The shared pointer keeps the resource alive across the waits below, even if the cache drops
  // it. It is null if the package could not be opened.
  const Shared<BundleResource> bundle(bundle_cache_.Find(info.Name()));
  scene_repository_ = info.Repository;
  const KXTask<> loads = WaitForLoadCompletion();
  // The scene starts only when all three queues have run empty.
  co_await loads;
  const KXTask<> scene = info.Repository->LoadScene(name, additive);
  co_await scene;
  // From now on IsIdle is false, so the package is not released as unused while its scene is open.
  // Leaving the scene does not look at this mark.
  if (bundle) bundle->IsSceneBundle = true;
}

float KXResourceManager::GetSceneLoadProgress() const {
  return scene_repository_ ? scene_repository_->GetLoadSceneProgress() : -1;
}

void KXResourceManager::AddBundleDownloadInfo(DoweloadProgressInfo& progress, BundleInfo* info) const {
  auto& included = progress.IncludedBundles;
  // Stops at an unknown name and at a package that is listed already. The latter also ends the
  // recursion in a cycle: if A needs B and B needs A, the second visit to A returns here.
  if (!info || std::any_of(included.begin(), included.end(),
                           [&](const BundleProgressInfo& other) { return other.Bundle == info; })) {
    return;
  }
  const int32_t downloaded = info->Repository->GetBundleDownloadedBytes(info->Name());
  // NeedDownload is fixed at this moment and stays true after the download, so that TotalBytes
  // does not shrink on the way.
  included.push_back({info, downloaded, info->Size(), downloaded < info->Size()});
  for (const std::string& name : info->DependsOn())
    AddBundleDownloadInfo(progress, GetBundleInfoByName(name));
}

void KXResourceManager::UpdateAssetDownloadProgress(DoweloadProgressInfo& progress) {
  auto& included = progress.IncludedBundles;
  // The list and the totals are made in the first call; later calls only refresh the current
  // bytes.
  if (!std::exchange(progress.Initialized, true)) {
    for (const std::string& name : progress.RequestedAssets)
      AddBundleDownloadInfo(progress, GetBundleInfo(name));
    for (const std::string& name : progress.RequestedBundles)
      AddBundleDownloadInfo(progress, GetBundleInfoByName(name));
    // Local packages go only after the walk, because they may depend on remote ones that have to
    // be counted.
    std::erase_if(included,
                  [](const BundleProgressInfo& info) { return info.Bundle->Repository->IsLocal(); });
    for (const BundleProgressInfo& info : included) {
      progress.TotalBytesAll += info.TotalBytes;
      // With one package of 100 bytes already there and one of 80 of which 20 are there,
      // TotalBytesAll is 180 and TotalBytes 80; below, CurrentBytesAll becomes 120 and
      // CurrentBytes 20.
      if (info.NeedDownload) progress.TotalBytes += info.TotalBytes;
    }
  }
  // Summed anew in each call, since adding to the old values would count the same bytes again.
  progress.CurrentBytes = progress.CurrentBytesAll = 0;
  for (BundleProgressInfo& info : included) {
    // A package that is complete is not asked about again.
    if (info.CurrentBytes < info.TotalBytes)
      info.CurrentBytes = info.Bundle->Repository->GetBundleDownloadedBytes(info.Bundle->Name());
    progress.CurrentBytesAll += info.CurrentBytes;
    if (info.NeedDownload) progress.CurrentBytes += info.CurrentBytes;
  }
}

}  // namespace game
