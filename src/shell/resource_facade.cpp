/*
 * Gives the game one door to its content. Loads, preloads and releases go straight to the
 * content's asset manager, with template names completed on the way. The link to the resource
 * server runs in steps: InitRemoteRepository() fetches the branch's bundle map, the reply records
 * the version and raises versionChecked, and SyncRemote() then adds the server as a repository and
 * starts synchronising. Placeholder nodes are kept here by id until they are given back.
 */
#include "shell/resource_facade.h"

#include "engine/files.h"
#include "engine/http.h"
#include "engine/package.h"
#include "engine/scene/template.h"
#include "resources/bundle_resource_util.h"
#include "resources/web_loader.h"
#include "shell/download_manager.h"
#include "shell/game_content.h"

namespace game {

KXTask<Ref<Node>> ResourceManagerNew::Instantiate(std::string_view name, LoadPriority priority,
                                                  bool frameLimit) {
  return content_.Manager().Instantiate(GetAssetNameWithExt(name, ClassOf<Template>()), priority, frameLimit);
}

KXTask<> ResourceManagerNew::PreloadAsset(std::string_view fullName, LoadPriority priority) {
  return content_.Manager().PreloadAsset(fullName, priority);
}

KXTask<> ResourceManagerNew::PreloadAssetBundle(std::string_view name, LoadPriority priority) {
  return content_.Manager().PreloadAssetBundle(name, priority);
}

bool ResourceManagerNew::HasAsset(std::string_view fullName) const {
  return content_.Manager().HasAsset(fullName);
}

bool ResourceManagerNew::IsDownloaded(std::string_view fullName) const {
  // The manager fills in the byte counts for this one asset. Equal counts mean downloaded, so an
  // asset with nothing to fetch passes as well.
  DoweloadProgressInfo progress{.RequestedAssets = {std::string(fullName)}};
  content_.Manager().UpdateAssetDownloadProgress(progress);
  return progress.CurrentBytes >= progress.TotalBytes;
}

void ResourceManagerNew::ReleaseAsset(std::string_view fullName) {
  if (HasAsset(fullName)) content_.Manager().ReleaseAsset(fullName);
}

void ResourceManagerNew::ReleaseInstance(std::string_view name, const Ref<Node>& instance) {
  // Completed in the same way as in Instantiate(), so that an instance goes back under the name it
  // was made from.
  const std::string full_name = GetAssetNameWithExt(name, ClassOf<Template>());
  if (HasAsset(full_name)) content_.Manager().ReleaseInstance(full_name, instance);
}

std::string ResourceManagerNew::GetAssetNameWithExt(std::string_view name, const ClassInfo& type) {
  return AssetKind::FullName(name, type);
}

bool ResourceManagerNew::NoAssetLoading() const { return content_.Manager().NoAssetLoading(); }
bool ResourceManagerNew::HasLoading() const { return content_.Manager().HasLoading(); }
KXTask<> ResourceManagerNew::WaitForLoadCompletion() { return content_.Manager().WaitForLoadCompletion(); }

// The cache counts packed bytes and spares what was used lately, but a scene's images take ten times as
// much.
void ResourceManagerNew::ForceGC() {
  AssetBundleCache& cache = content_.Manager().Cache();
  // With a preferred size of 0 the cache has nothing to spare, and the loop goes on until a pass
  // returns false. The old size has to be put back, or the cache would work with 0 from then on.
  const auto preferred = std::exchange(cache.PreferedCacheSize, 0);
  while (cache.ReleaseCacheHasNoReference()) {
  }
  cache.PreferedCacheSize = preferred;
  cache.ForceGC();
}

void ResourceManagerNew::Hurry() {
  constexpr double kSecondsAFrame = 0.02;
  content_.LoadFor(kSecondsAFrame);
}

void ResourceManagerNew::DoLeaveScene() {
  content_.Manager().TryDoLeaveScene();
  content_.Manager().DoLeaveScene();
}

std::string ResourceManagerNew::remoteURL() const {
  // Ends in a slash, so a file name can be appended as it is.
  return Join(DownloadManager::Instance().resouceServer, "/", kPlatformFolder, "/");
}

std::string ResourceManagerNew::remoteBundlemapName() const {
  return Join("BundleMap-", DownloadManager::Instance().resoruceBanch, ".txt");
}

void ResourceManagerNew::InitRemoteRepository(IRemoteSyncHandler& handler, Callback<> failed) {
  // The handler is held by reference until the reply arrives and on into SyncRemote(), so it has
  // to outlive the request.
  const auto checked = [this, &handler, failed](const HttpReply& reply) {
    if (!reply.Ok()) {
      LogInfo("the server has no list of resources");
      return failed();
    }
    // Recorded before the signal, so that whoever listens to versionChecked already reads the new
    // ResVersionCode().
    localVersionCode_ = DownloadManager::Instance().resoruceBanch;
    versionChecked();
    SyncRemote(handler, reply.body);
  };
  Http::Current().Send({.url = remoteURL() + remoteBundlemapName(), .timeout = 15}, {this, checked});
}

// The coroutine owns the map, since the reply that it came from may be gone when the coroutine
// resumes.
KXTask<> ResourceManagerNew::SyncRemote(IRemoteSyncHandler& handler, std::string map) {
  DownLoaderInfoConfig::RecordMoreSize = 0;  // small downloads are reported, too
  RemoteAssetRepositoryConfig config;
  config.Priority = 2;  // before the content inside the application
  config.LocalPath = PackagedFolder().string();
  config.LocalBundlemapFileName = "InPackBundleMap.txt";
  config.DownloadPath = (PersistentFolder() / "content").string();
  config.RemoteURL = remoteURL();
  config.RemoteBundlemapName = remoteBundlemapName();
  config.LastRemoteBundleMap = std::move(map);
  const auto adding = AseetBundleResourceUtil::AddRemoteAssetRepository(content_.Manager(), config);
  IAssetRepository* remote = co_await adding;
  AseetBundleResourceUtil::SynchronizeRemoteAssets(remote, handler);
}

bool ResourceManagerNew::CompareVersion(bool contentEqual) const {
  // Compared as text. "1.3" on the server against "1.2" here is newer either way, while two equal
  // branches pass only with contentEqual. Before the check the local version is empty and thus
  // older than any named branch.
  const int order = DownloadManager::Instance().resoruceBanch.compare(localVersionCode_);
  return contentEqual ? order >= 0 : order > 0;
}

int32_t ResourceManagerNew::RegistTemporaryAsset(Node& placeholder) {
  // A node that is already known keeps its id. New ids count up from 1 and are not used again
  // after a removal.
  for (const auto& [id, known] : placeholders_) {
    if (known.Get() == &placeholder) return id;
  }
  placeholders_[++last_placeholder_] = &placeholder;
  return last_placeholder_;
}

void ResourceManagerNew::UnRegistTemporaryAsset(int32_t uniqueID) {
  // The entry leaves the map before its node is destroyed. An unknown id yields an empty handle,
  // and a reference that is null by now is passed over.
  const auto entry = placeholders_.extract(uniqueID);
  if (entry && entry.mapped()) entry.mapped()->Destroy();
}

}  // namespace game
