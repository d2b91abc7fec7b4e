/*
 * Checks how long GameContent keeps packages loaded. The fixture writes two real packages and
 * their map to a temporary folder. A test then takes assets with Keep, which holds them for good,
 * or through an AssetUse, which holds them until Drop, and looks into the cache after frames or a
 * change of scene.
 */
#include "shell/game_content.h"

#include <gmock/gmock.h>

#include "engine/draw/atlas.h"
#include "engine/package_writer.h"
#include "engine/scene/template.h"
#include "support/log.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::IsEmpty;

class GameContentTest : public testing::Test {
 protected:
  // Runs in the initializer of content, so the files are there before it is built. The map lists
  // the assets of each package, which lets a request name an asset without its package.
  static std::string Pack(const TempFolder& folder) {
    BundleMap map;
    const auto add = [&](const std::string& name, const std::vector<PackedFile>& files) {
      WritePackage(folder.Path(name), files);
      auto item = std::make_shared<BundleMapItem>();
      *item = {name, name, 1000, "", false, {}, {}};
      for (const PackedFile& file : files) item->Assets.push_back(file.name);
      map.Add(item);
    };
    add("shared", {{"rules.txt", "be kind"}});
    // The atlas is cut off on purpose: it can be found but not read.
    add("mail", {{"Mail.prefab", R"({"name": "mail"})"}, {"torn.atlas", "{"}});
    folder.Write("InPackBundleMap.txt", map.Write());
    return folder.Path();
  }
  // Loads are finished after the world's frame, so what was asked for before has arrived on
  // return.
  void Frame(double seconds = 0.05) {
    world.Frame(seconds);
    content.FinishLoads();
  }
  bool IsLoaded(const std::string& package) { return content.Manager().Cache().Find(package); }
  // With a preferred size of 0 the cache keeps nothing merely for later use. Leaving has two
  // steps, and the first may need frames, so the world runs until its task is done.
  void LeaveScene() {
    content.Manager().Cache().PreferedCacheSize = 0;
    const KXTask<> ready = content.Manager().TryDoLeaveScene();
    while (!ready.IsCompleted()) world.Frame(0.05);
    content.Manager().DoLeaveScene();
  }

  TempFolder folder;
  World world;
  GameContent content{world, Pack(folder)};
  AssetUse mail{ClassOf<Template>()};
};

TEST_F(GameContentTest, WhatIsInUseStaysAndTheRestLeavesWithItsScene) {
  const Ref<TextAsset> rules = content.Keep<TextAsset>({"rules.txt"})[0];
  EXPECT_FALSE(IsLoaded("mail"));
  mail.Ask("Mail", [](const Ref<Asset>&) {});
  Frame();
  EXPECT_TRUE(mail.Holds("Mail"));
  LeaveScene();
  EXPECT_EQ(mail.Held()->Name(), "Mail");

  mail.Drop();
  LeaveScene();
  EXPECT_FALSE(IsLoaded("mail"));
  EXPECT_EQ(rules->Bytes(), "be kind");
}

TEST_F(GameContentTest, WhatIsClosedLeavesAfterAWhile) {
  content.Manager().Cache().PreferedCacheSize = 0;
  mail.Ask("Mail", [](const Ref<Asset>&) {});
  Frame();
  EXPECT_TRUE(mail.Holds("Mail"));
  mail.Drop();
  Frame(60);
  // The result is thrown away, yet shared stays loaded below, since content itself holds what it
  // keeps.
  content.Keep<TextAsset>({"rules.txt"});
  Frame(60);
  EXPECT_FALSE(IsLoaded("mail"));
  EXPECT_TRUE(IsLoaded("shared"));
}

// The interface outlives scenes, so what it waits for comes all the same.
TEST_F(GameContentTest, ASceneChangeLosesNoRequest) {
  mail.Ask("Mail", [](const Ref<Asset>&) {});
  LeaveScene();
  Frame();
  EXPECT_TRUE(mail.Holds("Mail"));
}

TEST_F(GameContentTest, WhatIsMissingBrokenOrOfAnotherClassIsNoneAndHeldByNobody) {
  LoggedLines log;
  EXPECT_FALSE(content.Keep<Template>({"Nothing"})[0]);
  EXPECT_FALSE(content.Keep<TextAsset>({"Mail.prefab"})[0]);
  EXPECT_THAT(log.Take(), IsEmpty());
  EXPECT_FALSE(content.Keep<Atlas>({"torn"})[0]);
  // Only the broken asset is logged; a missing one and one of another class are quiet.
  EXPECT_EQ(log.Take().size(), 1);
  LeaveScene();
  EXPECT_FALSE(IsLoaded("mail"));
}

}  // namespace
}  // namespace game
