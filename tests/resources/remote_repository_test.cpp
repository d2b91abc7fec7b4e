/*
 * Plays a device whose built-in content is older than a server's, and checks what is downloaded,
 * when, and which version a request gets. Offer puts packages on the server, Synchronize publishes
 * their map and starts a repository on it, and Pass moves world, server, content and manager on
 * together. The handler records events and gives the answers a player would give. Calling
 * Synchronize again stands for a later start with the same download folder, so files and records
 * carry over. Faults on the server show which failures are retried, reported or final.
 */
#include "resources/repository_remote.h"

#include <gmock/gmock.h>

#include "core/digest.h"
#include "resource_server.h"
#include "stepped_content.h"
#include "support/log.h"
#include "sync_handler.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::UnorderedElementsAre;
using Fault = ResourceServer::Fault;
using Names = std::vector<std::string>;

// A device with content inside the application, and a server with newer one. Text assets tell which version
// they come from.
class RemoteRepositoryTest : public testing::Test, protected ContentFixture {
 protected:
  // The version text stands in the field for the digest, so equal text means equal content. That
  // leaves one package unchanged, one changed and two that only the server has. The built-in
  // entries get theirs before Open.
  RemoteRepositoryTest() {
    AddPackage("same", {{"same.txt", "app"}});
    AddPackage("changed", {{"changed.txt", "app"}});
    for (auto& item : map.Bundles()) item->MD5 = "app";
    Open();
    Offer("same", "app");
    Offer("changed", "new");
    Offer("fresh", "new", {"needed"});
    Offer("needed", "new");
  }
  void Offer(const std::string& name, const std::string& version,
             std::vector<std::string> dependencies = {}) {
    // Each package passes through the same file; its bytes are read into the server before the
    // next call overwrites it. Offering a name again replaces both bytes and entry.
    const std::string file = folder.Path("made");
    WritePackage(file, {{name + ".txt", version}});
    server.files[name] = folder.Read("made");
    auto item = std::make_shared<BundleMapItem>();
    *item = {name,
             name,
             static_cast<int32_t>(server.files[name].size()),
             version,
             false,
             {name + ".txt"},
             std::move(dependencies)};
    offered[name] = item;
  }
  RemoteAssetRepository& Synchronize() {
    BundleMap remote;
    for (const auto& [name, item] : offered) remote.Add(item);
    server.files["BundleMap-1.txt"] = remote.Write();
    RemoteAssetRepositoryConfig config;
    config.Priority = 2;
    config.LocalPath = folder.Path();
    config.LocalBundlemapFileName = "map.txt";
    config.DownloadPath = downloads.Path();
    // The address already ends in a slash and another is added before the file name, hence the
    // double slash in the expected addresses. The server looks only at what follows the last one.
    config.RemoteURL = "http://server/Windows/";
    config.RemoteBundlemapName = "BundleMap-1.txt";
    config.LastRemoteBundleMap = map_at_hand;
    auto* repository = AseetBundleResourceUtil::AddRemoteAssetRepository(manager, config).GetResult();
    AseetBundleResourceUtil::SynchronizeRemoteAssets(repository, handler);
    // Enough frames for the map to arrive and be compared, but the content still waits for the
    // handler's consent.
    Pass(3);
    return static_cast<RemoteAssetRepository&>(*repository);
  }
  // By default a frame is a tenth of a second, so 600 frames are a minute. The server works after
  // the world's frame, and the manager updates last, when the frame's arrivals are in.
  void Pass(int frames, double seconds = 0.1) {
    for (int i = 0; i < frames; ++i) {
      world.Frame(seconds);
      server.Work();
      content.Finish();
      manager.Update();
    }
  }
  std::string Text(const std::string& name) {
    const auto task = manager.GetAsset<TextAsset>(name);
    Pass(10);
    // An unfinished task and an empty result both read as "nothing". A delivered text keeps its
    // reference, which tests that count holders must release.
    const Ref<TextAsset> text = task.IsCompleted() ? task.GetResult() : Ref<TextAsset>();
    return text ? text->Bytes() : "nothing";
  }
  Names Stored() {
    Names names;
    // Leaves out folders and the record of downloads. The order is whatever the file system gives,
    // so several names have to be compared unordered.
    for (const auto& file : std::filesystem::directory_iterator(downloads.Path()))
      if (file.is_regular_file() && file.path().filename() != "downloads.txt")
        names.push_back(file.path().filename());
    return names;
  }

  ResourceServer server{world};
  TempFolder downloads;
  SyncHandler handler;
  std::string map_at_hand;
  std::map<std::string, std::shared_ptr<BundleMapItem>> offered;
};

TEST_F(RemoteRepositoryTest, ChangedContentComesBeforeTheGameAndNewContentLater) {
  const int32_t changed = offered["changed"]->Size;
  const int32_t all = changed + offered["fresh"]->Size + offered["needed"]->Size;
  Synchronize();
  EXPECT_EQ(server.asked[0], "http://server/Windows//BundleMap-1.txt");
  // The unchanged package does not count. The changed one must come before the game starts; the
  // full sum includes it and the two new ones.
  EXPECT_THAT(handler.Take(),
              ElementsAre(Join("size 0/", all), Join("force ", changed), Join("update ", all)));
  EXPECT_THAT(Stored(), IsEmpty()) << "nothing without the player's consent";
  handler.begin_force();
  Pass(5);
  EXPECT_THAT(handler.Take(), ElementsAre("forced"));
  EXPECT_THAT(Stored(), ElementsAre("changed"));

  const auto missing_bytes = [&](const std::string& asset) {
    // Measures the package of the asset together with those it depends on. For fresh.txt that is
    // fresh and needed, which is the total less the changed one.
    DoweloadProgressInfo progress{.RequestedAssets = {asset}};
    manager.UpdateAssetDownloadProgress(progress);
    return progress.TotalBytes - progress.CurrentBytes;
  };
  EXPECT_EQ(missing_bytes("same.txt"), 0);
  EXPECT_EQ(missing_bytes("changed.txt"), 0);
  EXPECT_EQ(missing_bytes("fresh.txt"), all - changed);

  // Only one package is named, but the one it depends on has to come along, or it could not be
  // used.
  const std::unordered_set<std::string> wanted = {"fresh"};
  handler.do_begin(&wanted);
  Pass(10);
  EXPECT_EQ(missing_bytes("fresh.txt"), 0);
  EXPECT_THAT(handler.Take(), ElementsAre("begin", "completed")) << "with what it needs";
  EXPECT_THAT(Stored(), UnorderedElementsAre("changed", "fresh", "needed"));
  // Includes the bytes fetched in the forced part, so the progress ends at the full total.
  EXPECT_EQ(handler.progress, all);
  EXPECT_EQ(Text("same.txt"), "app");
  EXPECT_EQ(Text("changed.txt"), "new");
  EXPECT_EQ(Text("fresh.txt"), "new");
  EXPECT_TRUE(manager.Cache().Find("needed"));
}

TEST_F(RemoteRepositoryTest, AMapAtHandSavesARequestButNoFailureTwice) {
  // A map passed in with the configuration is used without asking the server. This one cannot be
  // read, and the retry must turn to the server instead of failing on the same text again.
  map_at_hand = "<html>Welcome; please pay</html>";
  Synchronize();
  EXPECT_THAT(server.asked, IsEmpty());
  EXPECT_THAT(handler.Take(), ElementsAre("error: map "));
  handler.do_retry();
  Pass(3);
  EXPECT_THAT(server.asked, testing::SizeIs(1));
  EXPECT_THAT(handler.Take(), Contains(HasSubstr("update ")));
}

TEST_F(RemoteRepositoryTest, UnchangedContentNeedsNothing) {
  offered = {{"same", offered["same"]}};
  Synchronize();
  // With nothing to force, that stage reports itself done without begin_force, and beginning the
  // update completes it at once. The map is the only request.
  EXPECT_THAT(handler.Take(), ElementsAre("size 0/0", "forced", "update 0"));
  handler.do_begin(nullptr);
  EXPECT_THAT(handler.Take(), ElementsAre("completed"));
  EXPECT_THAT(server.asked, testing::SizeIs(1));
}

TEST_F(RemoteRepositoryTest, TheNextStartFetchesOnlyWhatChangedSince) {
  Synchronize();
  handler.do_begin(nullptr);
  Pass(20);
  handler.Take();
  server.asked.clear();

  // Only the version differs, so a comparison of sizes would miss it. This offer also no longer
  // depends on the needed package.
  Offer("fresh", "NEW");  // the same name and size
  Offer("later", "new");
  offered.erase("needed");
  std::filesystem::remove(downloads.Path("changed"));
  downloads.Write("changed", "half a fi");
  Synchronize();
  EXPECT_THAT(Stored(), IsEmpty()) << "the old, the half and the unlisted are gone";
  EXPECT_THAT(handler.Take(), Contains(Join("force ", offered["changed"]->Size)));
  handler.do_begin(nullptr);
  Pass(20);
  // The map, then changed, fresh and later.
  EXPECT_EQ(server.asked.size(), 4u);
  EXPECT_EQ(Text("fresh.txt"), "NEW");
  EXPECT_THAT(Stored(), UnorderedElementsAre("changed", "fresh", "later"));
  EXPECT_THROW(manager.GetAsset<TextAsset>("needed.txt"), GameError);

  offered.erase("changed");  // the server goes back to what the application has
  Offer("changed", "app");
  Synchronize();
  // Drops the newer copy from the cache; otherwise the request would be answered from there and
  // tell nothing about which source is chosen.
  manager.Cache().ForceReleaseAll();
  EXPECT_EQ(Text("changed.txt"), "app");
}

TEST_F(RemoteRepositoryTest, NewRequestsGetNewContentWhileHoldersKeepTheOld) {
  // Held from before the synchronisation, so it comes from the application. The request after it
  // gets the new version, and two packages of the same name are then open.
  const auto held = manager.GetAsset<TextAsset>("changed.txt");
  Pass(10);
  Synchronize();
  EXPECT_EQ(Text("changed.txt"), "new");
  // With no room for unused packages, leaving the scene closes whatever nobody holds.
  manager.Cache().PreferedCacheSize = 0;
  manager.ReleaseAsset("changed.txt");
  manager.DoLeaveScene();
  EXPECT_EQ(held.GetResult()->Bytes(), "app");
  // A release gives only the name, so it cannot tell the old holder from the new one. Both
  // packages stay until the second release.
  EXPECT_EQ(manager.Cache().CachedBundleCount(), 2u) << "either holder may be the one that is left";
  manager.ReleaseAsset("changed.txt");
  manager.DoLeaveScene();
  EXPECT_EQ(manager.Cache().CachedBundleCount(), 0u);
}

TEST_F(RemoteRepositoryTest, AMapWithoutEntriesDeletesNothing) {
  // Put there directly, so no record of a download exists for it.
  downloads.Write("changed", server.files["changed"]);
  offered.clear();
  Synchronize();
  // An empty map would make every stored file unlisted. It is treated as an error, before anything
  // is deleted.
  EXPECT_THAT(handler.error, HasSubstr("the map is empty"));
  EXPECT_THAT(Stored(), ElementsAre("changed"));
}

TEST_F(RemoteRepositoryTest, AFileWithoutARecordIsTakenAsItIs) {
  downloads.Write("changed", server.files["changed"]);
  Synchronize();
  // The stored file satisfies the forced part without begin_force being called.
  EXPECT_THAT(handler.Take(), Contains("forced"));
}

TEST_F(RemoteRepositoryTest, WhatTheGameNeedsComesAtOnceAlsoWhileOthersArePaused) {
  Synchronize();
  handler.do_begin(nullptr);
  // Paused before a frame has passed, so the update has asked for nothing yet. The one address
  // below comes from the request of the game alone.
  handler.do_pause(true);
  server.asked.clear();
  EXPECT_EQ(Text("needed.txt"), "new");
  EXPECT_THAT(server.asked, ElementsAre("http://server/Windows//needed"));
  handler.do_pause(false);
  Pass(10);
  EXPECT_EQ(handler.events.back(), "completed");
}

TEST_F(RemoteRepositoryTest, ALostConnectionIsReportedAndOutlived) {
  Synchronize();
  handler.Take();
  server.fault = [](const std::string&) { return Fault::Drop; };
  handler.do_begin(nullptr);
  const auto urgent = manager.GetAsset<TextAsset>("fresh.txt");
  Pass(150);
  // The missing package fails twice over, once for the update and once for the asset that depends
  // on it, and each is reported under its own heading.
  EXPECT_THAT(handler.Take(),
              testing::AllOf(Contains("error: update needed"), Contains("error: urgent needed")));
  EXPECT_EQ(handler.error, "connection reset");
  EXPECT_TRUE(manager.NoAssetLoading());
  server.fault = [](const std::string&) { return Fault::None; };
  // Nobody calls do_retry: both the update and the urgent load try again by themselves once the
  // server answers.
  Pass(400);
  EXPECT_TRUE(urgent.IsCompleted());
  EXPECT_EQ(handler.events.back(), "completed");
}

TEST_F(RemoteRepositoryTest, ALoadThatSomebodyWaitsForNeverGivesUp) {
  server.fault = [](const std::string& file) { return file == "needed" ? Fault::Missing : Fault::None; };
  Synchronize();
  const auto text = manager.GetAsset<TextAsset>("needed.txt");
  // Twelve minutes of failures. Afterwards ten seconds must be enough, so the pause between tries
  // may not grow without limit.
  Pass(7200);
  EXPECT_FALSE(text.IsCompleted());
  server.fault = [](const std::string&) { return Fault::None; };
  Pass(100);
  ASSERT_TRUE(text.IsCompleted());
  EXPECT_EQ(text.GetResult()->Bytes(), "new");
}

TEST_F(RemoteRepositoryTest, ALoadEndsWithTheSceneThatWaitsForIt) {
  server.fault = [](const std::string& file) { return file == "needed" ? Fault::Missing : Fault::None; };
  Synchronize();
  const auto text = manager.GetAsset<TextAsset>("needed.txt");
  Pass(200);
  // Holds a value while somebody waits for a download. It is emptied after the scene has been
  // left.
  EXPECT_TRUE(handler.still);
  manager.TryDoLeaveScene();
  manager.DoLeaveScene();
  Pass(200);
  EXPECT_FALSE(handler.still);
  server.asked.clear();
  // A whole minute without a request: the tries have ended with the scene, not merely slowed down.
  Pass(600);
  EXPECT_THAT(server.asked, IsEmpty());
}

TEST_F(RemoteRepositoryTest, AWaitTellsHowLongNothingHasCome) {
  Synchronize();
  EXPECT_FALSE(handler.still);
  server.fault = [](const std::string&) { return Fault::Stall; };
  // In two seconds 20 bytes arrive, each of which starts the count of silence anew.
  server.bytes_per_frame = 1;
  const auto text = manager.GetAsset<TextAsset>("needed.txt");
  Pass(20);
  EXPECT_LT(handler.still.value(), 0.5) << "byte by byte is slow, but it comes";
  server.bytes_per_frame = 0;
  // Six seconds without a byte, so the time told must pass 5.
  Pass(60);
  EXPECT_GT(handler.still.value(), 5);
  server.fault = [](const std::string&) { return Fault::None; };
  server.bytes_per_frame = INT64_MAX;
  // A transfer keeps the fault it was started with. Lifting the fault helps only new requests, so
  // the stalled one has to be broken off.
  server.Restart();
  Pass(100);
  EXPECT_TRUE(text.IsCompleted());
  EXPECT_FALSE(handler.still);
}

TEST_F(RemoteRepositoryTest, ALoadThatRestsEndsWhenANewerSynchronisationTakesOver) {
  server.fault = [](const std::string& file) { return file == "needed" ? Fault::Missing : Fault::None; };
  // Asks the repository itself, so the load belongs to this synchronisation and not to the next.
  const auto resting = Synchronize().LoadAssetbundle("needed");
  Pass(60);
  ASSERT_THAT(handler.Take(), Contains(HasSubstr("error: urgent")));
  server.fault = [](const std::string&) { return Fault::None; };
  Offer("needed", "newest");
  Synchronize();
  Pass(10);
  ASSERT_TRUE(resting.IsCompleted());
  // The server is well again, yet the old load ends empty instead of fetching a version that the
  // new map has replaced.
  EXPECT_FALSE(resting.GetResult());
  EXPECT_THAT(Stored(), IsEmpty()) << "nothing is fetched by the old map";
  EXPECT_EQ(Text("needed.txt"), "newest");
}

TEST_F(RemoteRepositoryTest, ADamagedPackageIsFetchedAnew) {
  const std::string good = server.files["needed"];
  // The size is right and only the content is wrong, so the damage cannot show in the length.
  server.files["needed"] = std::string(good.size(), '?');
  Synchronize();
  EXPECT_EQ(Text("needed.txt"), "nothing");
  server.files["needed"] = good;
  // The bad copy must not be kept, or this second request would open it again.
  EXPECT_EQ(Text("needed.txt"), "new");
}

TEST_F(RemoteRepositoryTest, AFileThatTheDeviceHasDamagedIsFetchedAnewBeforeItsUse) {
  // The digest of the real bytes takes the place of the version text, so that a changed file can
  // be recognised by its content.
  offered["fresh"]->MD5 = Md5(server.files["fresh"]);
  std::string damaged = server.files["fresh"];
  // Flips one bit and leaves the length as it was.
  damaged[damaged.size() / 3] ^= 1;
  downloads.Write("fresh", damaged);
  Synchronize();
  EXPECT_EQ(Text("fresh.txt"), "new");
  EXPECT_EQ(downloads.Read("fresh"), server.files["fresh"]);
}

TEST_F(RemoteRepositoryTest, ABadMapEndsTheSynchronisationWithAWayOn) {
  // Expects a map error to be the first event not yet taken, then lifts the fault and shows that a
  // retry reaches the update stage.
  const auto expect_retry = [&] {
    EXPECT_THAT(handler.Take().front(), testing::StartsWith("error: map"));
    server.fault = [](const std::string&) { return Fault::None; };
    handler.do_retry();
    Pass(3);
    EXPECT_THAT(handler.Take(), Contains(HasSubstr("update ")));
  };
  server.fault = [](const std::string&) { return Fault::Missing; };
  Synchronize();
  expect_retry();

  // A name that leads out of the download folder makes the map fail, and the error quotes it.
  offered["fresh"]->FinalName = "../../outside";
  Synchronize();
  EXPECT_THAT(handler.error, HasSubstr("../../outside"));
  server.files["BundleMap-1.txt"] = "fresh:fresh:1:d:0\n";  // cut off before the assets
  handler.do_retry();
  Pass(3);
  EXPECT_EQ(handler.error, "the map ends early");
  server.files["BundleMap-1.txt"] = "fresh:fresh:1:d:1\n";
  expect_retry();

  const std::string local = folder.Read("map.txt");
  offered["fresh"]->FinalName = "fresh";
  // The built-in map is needed for the comparison, so an empty one fails in the same way. It is
  // restored before the retry, which therefore has to read it again.
  folder.Write("map.txt", "");
  Synchronize();
  folder.Write("map.txt", local);
  expect_retry();
}

}  // namespace
}  // namespace game
