#pragma once

#include "resources/manager.h"
#include "resources/repository_remote.h"

namespace game {

// How the game adds its content.
struct AseetBundleResourceUtil {
  // Completes once the map is read.
  static KXTask<IAssetRepository*> AddLocalAssetRepository(KXResourceManager& manager, std::string local_path,
                                                           std::string_view bundlemap_filename,
                                                           int32_t priority);
  static KXTask<IAssetRepository*> AddRemoteAssetRepository(KXResourceManager& manager,
                                                            RemoteAssetRepositoryConfig config);
  // Nothing for any other repository, or null.
  static void SynchronizeRemoteAssets(IAssetRepository* repository, IRemoteSyncHandler& handler);
  static void RemoveAssetRepository(KXResourceManager& manager, IAssetRepository& repository) {
    manager.RemoveAssetRepository(repository);
  }
};

}  // namespace game
