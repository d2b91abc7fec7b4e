/*
 * Runs asset loads from a queue and passes each ended one to OnAssetLoaded. AddAssetLoad starts a
 * load at once while loading_count_ is below kMaxLoading; otherwise the entry waits for Update,
 * which collects ended loads in finished_, hands them over and then fills the free places from the
 * queue.
 */
#include "resources/asset_loader.h"

namespace game {

void AssetLoader::AddAssetLoad(BundleResource& bundle, std::string_view asset_name, LoadPriority priority) {
  const auto same = [&](const AssetLoadInfo& entry) {
    return !entry.Done && entry.Bundle.Get() == &bundle && entry.AssetName == asset_name;
  };
  if (queue_.Find(same) || std::any_of(finished_.begin(), finished_.end(), same)) return;
  AssetLoadInfo& entry = queue_.Add({.Bundle = Shared<BundleResource>(&bundle),
                                     .AssetName = std::string(asset_name),
                                     .Priority = priority});
  if (loading_count_ < kMaxLoading) BeginLoad(entry);
}

// One that cannot start ends at once without an object, so that nobody waits for it.
void AssetLoader::BeginLoad(AssetLoadInfo& entry) {
  ++loading_count_;
  entry.IsLoading = true;
  // If this throws, Task keeps its initial value, a completed null asset, and the next Update
  // hands it over like other ended loads.
  Guarded("asset", [&] {
    const EngineAssetBundle* package = entry.Bundle->AssetBundle();
    if (!package)
      throw GameError(
          Join(entry.Bundle->Name(), " is not loaded yet, and neither is its asset ", entry.AssetName));
    entry.Task = package->LoadAsset(entry.AssetName);
  });
}

void AssetLoader::Update() {
  loading_count_ = 0;
  if (queue_.Count() == 0) return;
  queue_.Walk([&](AssetLoadInfo& entry) {
    if (!entry.IsLoading || !entry.Task.IsCompleted()) return true;
    // The copy is taken before Done is set, so AddAssetLoad still finds it in finished_ and adds
    // no second entry until it is handed over.
    finished_.push_back(entry);
    entry.Done = true;
    return true;
  });
  while (!finished_.empty()) {  // leaving the scene empties it
    // Taken out before the call: the handler may clear finished_ or ask for the same asset again.
    const AssetLoadInfo loaded = std::move(finished_.front());
    finished_.erase(finished_.begin());
    Guarded("loaded asset", [&] { OnAssetLoaded(loaded); });
  }
  // Counts anew, since handlers may have begun loads of their own.
  loading_count_ = 0;
  queue_.Walk([&](AssetLoadInfo& entry) {
    if (loading_count_ >= kMaxLoading) return false;
    if (entry.IsLoading) {
      ++loading_count_;
    } else {
      BeginLoad(entry);
    }
    return true;
  });
}

bool AssetLoader::HasLoading() {
  return queue_.Find([](const AssetLoadInfo& entry) { return entry.IsLoading && !entry.Task.IsCompleted(); });
}

bool AssetLoader::IsLoadingFrom(const BundleResource& bundle) {
  return queue_.Find([&](const AssetLoadInfo& entry) { return entry.Bundle.Get() == &bundle; });
}

void AssetLoader::ClearOnLeaveScene() {
  queue_.Clear();
  finished_.clear();
}

}  // namespace game
