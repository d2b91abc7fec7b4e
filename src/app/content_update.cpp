/*
 * Adds a remote repository to the resource manager and synchronizes it, with this object as the
 * handler of its events. Both the completed download and a QuitGame error lead to Finish, which
 * hands the stored callback to the world.
 */
#include "app/content_update.h"

#include "engine/files.h"
#include "engine/scene/world.h"
#include "resources/bundle_resource_util.h"

namespace game {

void ContentUpdate::Start(KXResourceManager& manager, const std::string& server, std::function<void()> done) {
  done_ = std::move(done);
  RemoteAssetRepositoryConfig config;
  config.Priority = 2;  // before the content inside the application
  config.LocalPath = PackagedFolder().string();
  config.LocalBundlemapFileName = "InPackBundleMap.txt";
  config.DownloadPath = (PersistentFolder() / "content").string();
  config.RemoteURL = Join(server, "/content/", kPlatformFolder);
  config.RemoteBundlemapName = "BundleMap-sample.txt";
  IAssetRepository* remote = AseetBundleResourceUtil::AddRemoteAssetRepository(manager, config).GetResult();
  AseetBundleResourceUtil::SynchronizeRemoteAssets(remote, *this);
}

void ContentUpdate::SetUpdateInfo(int64_t total_size, DoBegin do_begin, std::function<void(bool)>,
                                  std::function<void()>) {
  if (total_size > 0) LogInfo("fetching ", total_size, " bytes of newer content");
  // Begins at once, whatever the size, without asking the player.
  do_begin(nullptr);
}

void ContentUpdate::OnNetworkError(NetErrorType type, const std::string& name, const std::string& info,
                                   std::function<void()>) {
  // This type carries a log text, not a failure, so it must not reach the warning or the check
  // below.
  if (type == NetErrorType::RecordingLogMore) return LogInfo("content update: ", info);
  LogWarning("content update: ", name, ": ", info);
  if (type == NetErrorType::QuitGame) Finish();
}

void ContentUpdate::Finish() {
  // The exchange empties done_, so a second Finish posts nothing.
  if (done_) World::Current().Post(std::exchange(done_, nullptr));
}

}  // namespace game
