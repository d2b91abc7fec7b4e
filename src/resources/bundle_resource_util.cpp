/*
 * Thin entry points that build a repository, register it with the manager and start its
 * initialization.
 */
#include "resources/bundle_resource_util.h"

#include "resources/repository_local.h"

namespace game {

KXTask<IAssetRepository*> AseetBundleResourceUtil::AddLocalAssetRepository(
    KXResourceManager& manager, std::string local_path, std::string_view bundlemap_filename,
    int32_t priority) {
  // Registration comes first: the manager owns the repository and already searches it while the
  // map is still being read.
  return manager
      .RegisterAssetRepository(std::make_unique<LocalAssetRepository>(
          manager.Platform(), std::move(local_path), bundlemap_filename, priority))
      .Initialize();
}

KXTask<IAssetRepository*> AseetBundleResourceUtil::AddRemoteAssetRepository(
    KXResourceManager& manager, RemoteAssetRepositoryConfig config) {
  return manager.RegisterAssetRepository(std::make_unique<RemoteAssetRepository>(std::move(config), manager))
      .Initialize();
}

void AseetBundleResourceUtil::SynchronizeRemoteAssets(IAssetRepository* repository,
                                                      IRemoteSyncHandler& handler) {
  // The cast yields null both for a null pointer and for another kind of repository.
  if (auto* remote = dynamic_cast<RemoteAssetRepository*>(repository)) remote->SynchronizeResource(handler);
}

}  // namespace game
