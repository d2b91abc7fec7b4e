/*
 * Measures the resource manager over a map of 5,000 packages: a request for a cached asset, an
 * update with nothing to do, and a synchronisation that finds no change. Memory answers every
 * request at once with one shared asset, so the times hold the manager's own work and no loading
 * of content. Content writes the map to a temporary folder, registers it with the manager and
 * removes the folder at the end.
 */
#include <filesystem>

#include "engine/base/random.h"
#include "engine/clock.h"
#include "engine/files.h"
#include "engine/package.h"
#include "engine/scene/world.h"
#include "ratio.h"
#include "resources/bundle_resource_util.h"

namespace game {
namespace {

constexpr int kPackages = 5000;
constexpr int kAssets = 10;  // in each

// Asset 3 of package 12 is Panel12_Picture3.png. The map, the baseline and the requests all take
// their names from here, so they always fit together.
std::string AssetName(int package, int asset) { return Join("Panel", package, "_Picture", asset, ".png"); }

// Packages whose assets are there at once.
class Memory : public ContentPlatform {
 public:
  KXTask<Shared<ContentPackage>> OpenPackage(const std::string&) override {
    // Every package is a new object, but all refer to the one asset that this platform owns.
    return Shared<ContentPackage>(new Package(asset_));
  }
  KXTask<> LoadScene(const std::string&, bool, std::shared_ptr<float>) override { return {}; }
  void SetHighPriorityLoading(bool) override {}

 private:
  struct Package : ContentPackage {
    explicit Package(Asset& asset) : asset(asset) {}
    KXTask<Ref<Asset>> LoadAsset(std::string_view) override { return Ref<Asset>(&asset); }
    std::vector<Ref<Asset>> LoadAllAssets() override { return {}; }
    void Unload(bool) override {}
    Asset& asset;
  };
  TextAsset asset_{""};
};

// A manager over a map of 5,000 packages with 50,000 assets.
struct Content {
  Content() {
    BundleMap map;
    for (int i = 0; i < kPackages; ++i) {
      auto item = std::make_shared<BundleMapItem>();
      *item = {
          Join("panel_", i, ".bundle"), Join("panel_", i, ".bundle"), 1000, Join("digest", i), false, {}, {}};
      for (int k = 0; k < kAssets; ++k) item->Assets.push_back(AssetName(i, k));
      // All packages but the first depend on the first, so loading also has to deal with a
      // dependency.
      if (i > 0) item->Dependencies = {"panel_0.bundle"};
      map.Add(item);
    }
    // The same text is kept in memory and written to the file; UnchangedMap needs them to be
    // equal.
    text = map.Write();
    WriteFile(folder / "map.txt", text);
    AseetBundleResourceUtil::AddLocalAssetRepository(manager, folder.string(), "map.txt", 1);
  }
  ~Content() { std::filesystem::remove_all(folder); }

  // The name is fixed and the destructor deletes the folder, so only one Content may exist at a
  // time.
  const Path folder = std::filesystem::temp_directory_path() / "bench_resources";
  std::string text;
  World world;
  Memory memory;
  // Declared after the platform it works with, so that it is destroyed first.
  KXResourceManager manager{memory};
};

// Makes 65,536 names before the clock starts. Their random order spreads the look-ups over the
// whole map instead of walking along it.
std::vector<std::string> RandomNames() {
  Random chance;
  std::vector<std::string> names;
  for (int i = 0; i < 1 << 16; ++i)
    names.push_back(AssetName(chance.Int(0, kPackages), chance.Int(0, kAssets)));
  return names;
}

void SixLookUps(benchmark::State& state) {
  std::unordered_map<std::string, int> map;
  // The same 50,000 names that the manager knows.
  for (int i = 0; i < kPackages; ++i) {
    for (int k = 0; k < kAssets; ++k) map.emplace(AssetName(i, k), k);
  }
  const auto names = RandomNames();
  size_t at = 0;
  for (auto _ : state) {
    // The position runs on from pass to pass and wraps around at the end of the names.
    for (int i = 0; i < 6; ++i) benchmark::DoNotOptimize(map.find(names[at++ % names.size()]));
  }
}

void CachedAsset(benchmark::State& state) {
  Content content;
  // Everything is loaded before the clock starts. Each package is finished before the next is
  // asked for, so that loads don't pile up.
  for (int i = 0; i < kPackages; ++i) {
    for (int k = 0; k < kAssets; ++k) content.manager.PreloadAsset(AssetName(i, k));
    while (content.manager.HasLoading()) content.manager.Update();
  }
  const auto names = RandomNames();
  size_t at = 0;
  for (auto _ : state) {
    // The result is read without waiting, which works because the asset was loaded above.
    const auto task = content.manager.GetAsset<TextAsset>(names[at++ % names.size()]);
    benchmark::DoNotOptimize(task.GetResult());
  }
}
const Ratio kCached("request for a cached asset", CachedAsset, SixLookUps, 1);

void EmptyFrame(benchmark::State& state) {
  World world;
  for (auto _ : state) world.Frame(0.03);
}

void IdleManager(benchmark::State& state) {
  Content content;
  // No asset has been requested, so this is the cost of looking for work and finding none.
  for (auto _ : state) content.manager.Update();
}
const Ratio kIdle("idle manager, against an empty frame", IdleManager, EmptyFrame, 0.5);

// Drops the callbacks it is given, so it only suits a synchronisation that never has to ask before
// going on.
class SilentHandler : public IRemoteSyncHandler {
  void ReportDownloadSize(int64_t, int64_t) override {}
  void ShowForceUpdate(int64_t, std::function<void()>) override {}
  void SetUpdateInfo(int64_t, DoBegin, std::function<void(bool)>, std::function<void()>) override {}
  void UpdateDownloadProgress(int64_t) override {}
  void OnGotRemoteBundleMapInfo(const std::string&) override {}
  void OnNetworkError(NetErrorType, const std::string&, const std::string&, std::function<void()>) override {}
  void OnBeginDownload() override {}
  void OnDownloadCompleted() override {}
  void OnForceDownloadCompleted() override {}
};

void FiftyMilliseconds(benchmark::State& state) {
  for (auto _ : state) {
    // Spins rather than sleeps, since the ratio compares CPU time.
    for (const double end = DeviceSeconds() + 0.05; DeviceSeconds() < end;) {
    }
  }
}

void UnchangedMap(benchmark::State& state) {
  Content content;
  SilentHandler handler;
  RemoteAssetRepositoryConfig config;
  config.LocalPath = config.DownloadPath = content.folder.string();
  config.LocalBundlemapFileName = "map.txt";
  // Equal to the map in the local file, so the comparison finds nothing to download.
  config.LastRemoteBundleMap = content.text;
  for (auto _ : state) {
    // A new repository for each pass keeps no state from the last one, and its making is part of
    // the time.
    RemoteAssetRepository repository(config, content.manager);
    repository.SynchronizeResource(handler);
  }
}
const Ratio kSynchronise("synchronise an unchanged map, against 50 ms", UnchangedMap, FiftyMilliseconds, 1);

}  // namespace
}  // namespace game
