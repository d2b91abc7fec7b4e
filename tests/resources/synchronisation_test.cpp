/*
 * Plays random histories of a device against a faulty server and checks which files are left after
 * each state of the server. Device makes package versions, writes the application's share of them
 * to "app" and offers the current set through a ResourceServer. Start runs the program for some
 * frames with downloads going to "data", and Check compares that folder with what the server has
 * and the application lacks. The folder outlives the single starts, so a later one continues with
 * what an interrupted one left. All choices come from one seeded generator, so the seed repeats a
 * failing run.
 */
#include <gmock/gmock.h>

#include "core/digest.h"
#include "engine/base/random.h"
#include "resource_server.h"
#include "stepped_content.h"
#include "support/scale.h"

namespace game {
namespace {

using SyncFault = ResourceServer::Fault;
using Files = std::map<std::string, std::string>;

// Agrees to everything at once.
class EagerHandler : public IRemoteSyncHandler {
 public:
  void ReportDownloadSize(int64_t, int64_t) override {}
  void ShowForceUpdate(int64_t, std::function<void()> begin) override { begin(); }
  void SetUpdateInfo(int64_t, DoBegin begin, std::function<void(bool)>, std::function<void()>) override {
    // Kept for the loop in Start, which calls it after the forced part is done.
    do_begin = std::move(begin);
  }
  void UpdateDownloadProgress(int64_t) override {}
  void OnGotRemoteBundleMapInfo(const std::string&) override {}
  void OnNetworkError(NetErrorType type, const std::string&, const std::string&,
                      std::function<void()> retry) override {
    // After all other errors the next try comes by itself.
    if (type == NetErrorType::QuitGame) do_retry = std::move(retry);
  }
  void OnBeginDownload() override {}
  void OnDownloadCompleted() override { completed = true; }
  void OnForceDownloadCompleted() override { forced = true; }

  DoBegin do_begin;
  std::function<void()> do_retry;
  bool forced = false;
  bool completed = false;
};

// One device with its files, over many starts of the program and several states of the server.
class Device {
 public:
  // The server offers p0 to p11 at first, and the application is shipped with a random part of the
  // same versions.
  explicit Device(uint64_t seed) : chance_(seed) {
    for (int i = 0; i < 12; ++i) NewVersion(Join("p", i));
    for (const auto& [name, bytes] : offered_) {
      if (chance_.Int(0, 2)) application_[name] = bytes;
    }
    for (const auto& [name, bytes] : application_) folder_.Write("app/" + name, bytes);
    folder_.Write("app/map.txt", MapOf(application_).Write());
  }

  void Live() {
    for (int state = 0; state < 3; ++state) {
      for (int changes = chance_.Int(1, 8); changes > 0; --changes) {
        // Numbers above 11 are names the application was not shipped with, so packages can also be
        // new.
        const std::string name = Join("p", chance_.Int(0, 14));
        if (chance_.Int(0, 5)) {
          NewVersion(name);
        } else {
          offered_.erase(name);
        }
      }
      // Some starts end in the middle; in the last one the network recovers.
      for (int start = chance_.Int(0, 4); start >= 0; --start) Start(start == 0);
      Check();
    }
  }

 private:
  void NewVersion(const std::string& name) {
    const std::string file = folder_.Path("made");
    std::string text(static_cast<size_t>(chance_.Int(1, 3) * 100), ' ');
    for (char& letter : text) letter = static_cast<char>(chance_.Int('a', 'z'));
    WritePackage(file, {{name + ".bytes", text}});
    offered_[name] = folder_.Read("made");
    // Older versions stay in here, so the text of a package the application still has can be found
    // after the server moved on.
    texts_[offered_[name]] = text;
  }

  static BundleMap MapOf(const Files& files) {
    BundleMap map;
    for (const auto& [name, bytes] : files) {
      auto item = std::make_shared<BundleMapItem>();
      *item = {name, name, static_cast<int32_t>(bytes.size()), Md5(bytes), false, {name + ".bytes"}, {}};
      map.Add(item);
    }
    return map;
  }

  SyncFault Misfortune() {
    constexpr SyncFault kAll[] = {SyncFault::Missing,   SyncFault::Drop,   SyncFault::Stall,
                                  SyncFault::Truncated, SyncFault::NoFile, SyncFault::Damaged};
    // Any number but 0 means no fault. The table has six entries, so the generator's upper bound
    // has to be exclusive.
    return chance_.Int(0, 3) ? SyncFault::None : kAll[chance_.Int(0, 6)];
  }

  void Start(bool to_the_end) {
    World world;
    ResourceServer server(world);
    server.files = offered_;
    server.files["map.txt"] = MapOf(offered_).Write();
    server.bytes_per_frame = chance_.Int(20, 400);
    server.fault = [this](const std::string& file) {
      const SyncFault fault = Misfortune();
      // Nothing could tell that the map itself is damaged.
      return file == "map.txt" && fault == SyncFault::Damaged ? SyncFault::Drop : fault;
    };
    SteppedContent content;
    KXResourceManager manager(content);
    EagerHandler handler;
    AseetBundleResourceUtil::AddLocalAssetRepository(manager, folder_.Path("app"), "map.txt", 1);
    RemoteAssetRepositoryConfig config;
    config.Priority = 2;
    config.LocalPath = folder_.Path("app");
    config.LocalBundlemapFileName = config.RemoteBundlemapName = "map.txt";
    config.DownloadPath = folder_.Path("data");
    // The result is taken without a frame in between, so adding the repository must complete at
    // once.
    auto* remote = AseetBundleResourceUtil::AddRemoteAssetRepository(manager, config).GetResult();
    AseetBundleResourceUtil::SynchronizeRemoteAssets(remote, handler);

    // A full start may take 20000 frames of 0.25 seconds, or 5000 seconds of game time. An
    // interrupted one stops after 300 at the latest.
    const int frames = to_the_end ? 20000 : chance_.Int(1, 300);
    for (int frame = 0; frame < frames && !handler.completed; ++frame) {
      world.Frame(0.25);
      if (chance_.Int(0, 100) == 0) server.Restart();
      // After 750 seconds files arrive without faults, which lets the last start complete.
      // Restarts of the server go on.
      if (frame == 3000) server.fault = [](const std::string&) { return SyncFault::None; };
      server.Work();
      // Loads are finished before the manager's update, which can then use them in the same frame.
      content.Finish();
      manager.Update();
      // The callback is cleared before it runs, so that a new failure during the call can store
      // the next one.
      if (handler.do_retry) std::exchange(handler.do_retry, nullptr)();
      if (handler.forced && handler.do_begin) std::exchange(handler.do_begin, nullptr)(nullptr);
      if (chance_.Int(0, 20) == 0) AskFor(manager);
      if (chance_.Int(0, 60) == 0) manager.DoLeaveScene();
    }
    EXPECT_TRUE(handler.completed || !to_the_end);
  }

  // Whatever arrives is whole, and of the version that the application or the server has.
  void AskFor(KXResourceManager& manager) {
    const std::string package = Join("p", chance_.Int(0, 14));
    // A package that no known map lists has nothing to ask for.
    if (!manager.GetBundleInfoByName(package)) return;
    manager.GetAsset<TextAsset>(package + ".bytes",
                                [=, &manager, this](const std::string& name, Ref<TextAsset> asset) {
                                  // While faults occur a load may fail, so no asset is an accepted
                                  // answer; a wrong one is not.
                                  if (!asset) return;
                                  EXPECT_TRUE(asset->Bytes() == texts_[application_[package]] ||
                                              asset->Bytes() == texts_[offered_[package]]);
                                  manager.ReleaseAsset(name);
                                });
  }

  void Check() {
    Files expected, found;
    for (const auto& [name, bytes] : offered_) {
      const auto own = application_.find(name);
      // A package that the application has with the same bytes must not be downloaded. If p3 is
      // unchanged and p4 differs, only p4 is expected.
      if (own == application_.end() || own->second != bytes) expected[name] = bytes;
    }
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder_.Path("data"))) {
      const std::string name = file.path().filename();
      // Every other file counts, so a leftover partial download or an outdated package makes the
      // comparison fail.
      if (file.is_regular_file() && name != "downloads.txt") found[name] = folder_.Read("data/" + name);
    }
    // Comparing to a bool keeps the packages' bytes out of the failure message; the two counts
    // stand in for them.
    EXPECT_EQ(found == expected, true) << found.size() << " files instead of " << expected.size();
  }

  Random chance_;
  TempFolder folder_;
  Files application_;
  Files offered_;
  Files texts_;  // what a package says, by its bytes
};

// Stops at the first seed that fails, and the trace names it.
TEST(SynchronisationTest, EndsWithExactlyTheNewFilesWhateverGoesWrong) {
  SetLogListener(nullptr);
  for (int seed = 0; seed < Runs(200) && !testing::Test::HasFailure(); ++seed) {
    SCOPED_TRACE(Join("seed ", seed));
    Device(static_cast<uint64_t>(seed)).Live();
  }
}

}  // namespace
}  // namespace game
