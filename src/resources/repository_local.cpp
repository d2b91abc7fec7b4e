/*
 * Reads and parses the whole bundle map before registering it, so that a failure leaves the
 * lookups as they were.
 */
#include "resources/repository_local.h"

#include "engine/files.h"

namespace game {

KXTask<IAssetRepository*> LocalAssetRepository::Initialize() {
  const auto text = ReadText(bundlemap_path_);
  if (!text) throw GameError(Join("cannot read ", bundlemap_path_));
  BundleMap map;
  map.ReadFrom(*text);
  RegiestBundleMap(map, folder_);
  co_return this;
}

}  // namespace game
