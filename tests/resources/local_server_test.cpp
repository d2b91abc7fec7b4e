/*
 * Runs a content update from end to end, with old packages in the app's folder, new ones on a
 * local server and a third folder for downloads. Faults set on the server make the download fail
 * in several ways, until they are lifted and the new content takes over. Frames and transfers move
 * on only while Until or Misbehave drives them.
 */
#include <gmock/gmock.h>

#include "core/digest.h"
#include "engine/files.h"
#include "resources/package_platform.h"
#include "stepped_content.h"
#include "support/local_server.h"
#include "support/small_device.h"
#include "sync_handler.h"

namespace game {
namespace {

// The whole way: real packages, read by a worker thread, fetched from the local game server.
class LocalServerTest : public testing::Test {
 protected:
  LocalServerTest() {
    AseetBundleResourceUtil::AddLocalAssetRepository(manager, app.Path(), "InPackBundleMap.txt", 1)
        .GetResult();
    RemoteAssetRepositoryConfig config;
    // Higher than the 1 of the app's own repository, so a downloaded package is preferred to the
    // one that came with the app.
    config.Priority = 2;
    config.LocalPath = app.Path();
    config.LocalBundlemapFileName = "InPackBundleMap.txt";
    config.DownloadPath = data.Path();
    config.RemoteURL = server.url + "/content/Windows/";
    config.RemoteBundlemapName = "BundleMap-sample.txt";
    remote = AseetBundleResourceUtil::AddRemoteAssetRepository(manager, config).GetResult();
  }
  // Size and digest in the map are taken from the bytes just written, so a download can be checked
  // against them. The path is returned so that members can be initialised with the call.
  static std::string Offer(const TempFolder& folder, const std::string& text) {
    BundleMap map;
    for (const char* name : {"panels", "texts"}) {
      WritePackage(folder.Path(name), {{name == std::string("panels") ? "Mail.prefab" : "mail.txt", text},
                                       {Join(name, ".txt"), ""}});
      const std::string bytes = folder.Read(name);
      const Package package(folder.Path(name));
      auto item = std::make_shared<BundleMapItem>();
      *item = {name, name, static_cast<int32_t>(bytes.size()), Md5(bytes), false, package.Names(), {}};
      map.Add(item);
    }
    folder.Write("InPackBundleMap.txt", map.Write());
    return folder.Path();
  }
  // Faults by name, with the file that they befall. They last until they are given no file.
  void Misbehave(const std::string& how) {
    // Waits for the answer, so that the fault is in force before the next download begins.
    const Shared<HttpTransfer> request = http.Send({.url = server.url + "/misbehave?" + how});
    while (!request->Done()) {
      http.Work(0.01);
      world.Frame(0);
    }
  }
  template <class Condition>
  bool Until(Condition holds) {
    // At most 3000 frames of 0.05 s, which is 150 s of game time. The condition is asked once more
    // after the loop, so it must bear repeated calls.
    for (int frame = 0; frame < 3000 && !holds(); ++frame) {
      world.Frame(0.05);
      manager.Update();
      http.Work(0.001);
    }
    return holds();
  }

  // The order matters: both folders are filled while the members are initialised, before the
  // server starts and before the constructor's body reads the app's map.
  TempFolder app, offered, data;
  const std::string old_content = Offer(app, R"({"name": "old"})");
  LocalServer server{{"--content", Offer(offered, R"({"name": "new"})")}};
  World world;
  SmallDevice device;
  CurlHttp http{world};
  PackagePlatform platform{world};
  KXResourceManager manager{platform};
  SyncHandler handler;
  IAssetRepository* remote = nullptr;
};

TEST_F(LocalServerTest, NewContentArrivesHoweverTheServerBehaves) {
  const auto before = manager.Instantiate("Mail.prefab");
  EXPECT_TRUE(Until([&] { return before.IsCompleted(); }));
  EXPECT_EQ(before.GetResult()->Name(), "old");
  manager.ReleaseInstance("Mail.prefab", before.GetResult());

  AseetBundleResourceUtil::SynchronizeRemoteAssets(remote, handler);
  EXPECT_TRUE(Until([&] { return bool(handler.begin_force); }));
  // Each step after the first also lifts the fault before it, by naming no file for it.
  for (const char* fault : {"stop=panels", "missing=panels&stop=", "change=panels&missing="}) {
    handler.Take();
    Misbehave(fault);
    handler.begin_force();
    EXPECT_TRUE(Until([&] { return !handler.events.empty(); })) << fault;
    EXPECT_EQ(handler.Take().front(), "error: update panels") << fault;
    // A failed download may not leave a file under the package's name, where it could pass for a
    // finished one.
    EXPECT_FALSE(FileExists(data.Path("panels"))) << fault;
  }
  Misbehave("change=");
  // There is no begin_force here: after the last error the update is expected to try again by
  // itself.
  EXPECT_TRUE(Until([&] { return !handler.events.empty() && handler.events.back() == "completed"; }));
  EXPECT_EQ(data.Read("panels"), offered.Read("panels"));
  EXPECT_EQ(data.Read("texts"), offered.Read("texts"));
  const auto after = manager.Instantiate("Mail.prefab");
  EXPECT_TRUE(Until([&] { return after.IsCompleted(); }));
  EXPECT_EQ(after.GetResult()->Name(), "new");
}

}  // namespace
}  // namespace game
