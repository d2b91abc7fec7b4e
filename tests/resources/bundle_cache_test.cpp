/*
 * Checks when the asset bundle cache lets packages go: in the regular collection, when forced, and
 * when a scene is left. All tests but the last put packages of made-up sizes straight into a
 * cache, let world time pass and compare the names that remain. The last one opens a package
 * through the manager instead, to watch the pooled instances of its asset.
 */
#include "resources/bundle_cache.h"

#include <gmock/gmock.h>

#include "resources/repository_local.h"
#include "stepped_content.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr int32_t kMegabyte = 1 << 20;

// A package may go 15 s after its last use. A collection begins above 16 MB and at least 5 s after the one
// before, and ends below 80% of that size.
class BundleCacheTest : public testing::Test, protected ContentFixture {
 protected:
  // Caches a package that nobody has opened.
  BundleResource& Put(const std::string& name, int32_t megabytes, bool can_force_release = true) {
    auto item = std::make_shared<BundleMapItem>();
    item->Name = name;
    item->Size = megabytes * kMegabyte;
    infos.emplace_back(item, "", repository).CanForceRelease = can_force_release;
    EXPECT_TRUE(cache.CacheAssetBundle(MakeShared<BundleResource>(infos.back(), nullptr)));
    return *cache.Find(name);
  }
  // Names come in the order of Put, whatever order the cache keeps.
  std::vector<std::string> Cached() {
    std::vector<std::string> names;
    for (const BundleInfo& info : infos) {
      if (cache.Find(info.Name())) names.push_back(info.Name());
    }
    return names;
  }
  void Pass(double seconds) { world.Frame(seconds); }

  // A deque leaves its elements in place as it grows, so references to earlier infos stay valid.
  // The cache is declared last and so destroyed first, before the infos that its packages were
  // made from.
  std::deque<BundleInfo> infos;
  LocalAssetRepository repository{content, "", "", 1};
  AssetBundleCache cache;
};

TEST_F(BundleCacheTest, TheRegularCollectionTakesTheLongestUnusedThatAreMarked) {
  Put("kept", 5, false);
  Put("old", 5);
  Pass(1);
  BundleResource& middle = Put("middle", 5);
  Pass(1);
  Put("young", 5);
  Pass(14.5);
  middle.Touch();
  // By now old has been idle for 16.5 s and young for 14.5 s. Only old may go, although the 15 MB
  // left are still above 80% of 16 MB, which is 12.8 MB.
  cache.DoGC();
  EXPECT_THAT(Cached(), ElementsAre("kept", "middle", "young"));
  EXPECT_EQ(cache.CachedSize(), 15 * kMegabyte);
  // A second package of a name that is already cached is refused, and its size isn't counted.
  EXPECT_FALSE(cache.CacheAssetBundle(MakeShared<BundleResource>(infos[0], nullptr)));
  EXPECT_EQ(cache.CachedSize(), 15 * kMegabyte);

  Pass(20);
  Put("new", 5);
  cache.DoGC();
  EXPECT_THAT(Cached(), ElementsAre("kept", "new")) << "15 MB were still too much";
}

TEST_F(BundleCacheTest, CollectionsKeepTheirDistance) {
  Put("a", 20);
  Pass(16);
  cache.DoGC();
  EXPECT_THAT(Cached(), IsEmpty());
  Put("b", 20);
  cache.DoGC();
  Pass(5.5);
  cache.DoGC();  // looked, and found it in use
  Pass(16);
  // The package has been idle for 21.5 s here, but after a collection that found nothing to free,
  // DoGC waits until another one is cached. ForceGC doesn't.
  cache.DoGC();
  EXPECT_THAT(Cached(), ElementsAre("b")) << "nothing came since";
  cache.ForceGC();
  EXPECT_THAT(Cached(), IsEmpty());
}

TEST_F(BundleCacheTest, ReleasingAPackageFreesWhatItNeeded) {
  BundleResource& base = Put("base", 9);
  Put("user", 9).AddDependency(base);
  Pass(16);
  EXPECT_FALSE(base.CanRelease());
  // Without user, 9 MB are left, which is already below the mark, yet base goes in the same call:
  // a forced collection doesn't stop at 80%.
  cache.ForceGC();
  EXPECT_THAT(Cached(), IsEmpty());
}

TEST_F(BundleCacheTest, PackagesThatOnlyNeedEachOtherGoTogether) {
  for (const bool by_scene : {false, true}) {
    const auto collect = [&] {
      Pass(16);
      if (!by_scene) cache.ForceGC();
      while (by_scene && cache.ReleaseCacheHasNoReference()) {
      }
    };
    infos.clear();
    BundleResource &a = Put("a", 20), &b = Put("b", 20), &user = Put("user", 20);
    // These two refer to each other, so counting references alone would never free them. They can
    // go once nobody outside the pair holds them, which user does as long as it is persistent.
    a.AddDependency(b);
    b.AddDependency(a);
    b.AddDependency(Put("base", 20));
    user.AddDependency(a);
    user.Info().BundlePersistent = true;
    collect();
    EXPECT_EQ(cache.CachedBundleCount(), 4u);
    user.Info().BundlePersistent = false;
    collect();
    EXPECT_THAT(Cached(), IsEmpty()) << by_scene;
  }
}

TEST_F(BundleCacheTest, LeavingASceneGoesDownToItsTarget) {
  BundleResource& scene = Put("scene", 5, false);
  scene.IsSceneBundle = true;
  EXPECT_FALSE(cache.ReleaseCacheHasNoReference()) << "far below the target";
  EXPECT_FALSE(scene.IsSceneBundle);
  scene.IsSceneBundle = true;
  BundleResource& base = Put("base", 5, false);
  Put("user", 5, false).AddDependency(base);
  Put("fixed", 5, false).Info().BundlePersistent = true;
  // Neither the 15 s nor the release mark counts here: scene and user go at once. The 10 MB left
  // are little enough for base to stay, although nobody needs it any more.
  EXPECT_TRUE(cache.ReleaseCacheHasNoReference());
  EXPECT_THAT(Cached(), ElementsAre("base", "fixed"));
  EXPECT_FALSE(cache.ReleaseCacheHasNoReference());
  cache.ForceReleaseAll();
  EXPECT_EQ(cache.CachedSize(), 0);
  EXPECT_EQ(cache.CachedBundleCount(), 0u);
}

TEST_F(BundleCacheTest, TellsWhatItHolds) {
  EXPECT_THAT(cache.DumpCacheInfo(),
              ElementsAre("Current Cache:0MB\nCached Bundles: 0\nCanReleaseCount:0\nGroups:\n"));
  BundleResource& base = Put("ui_base", 1);
  Put("ui_mail", 2).AddDependency(base);
  EXPECT_THAT(cache.DumpCacheInfo(),
              ElementsAre("Current Cache:3MB\nCached Bundles: 2\nCanReleaseCount:0\n"
                          "1 AssetBundle:ui_mail Size:2MB CanRelease:False AssetCount:0 HasAssetBundle:False "
                          "ReferenceCount:0 SurvivalTimeExpired:False IsSceneBundle:False\n"
                          "2 AssetBundle:ui_base Size:1MB CanRelease:False AssetCount:0 HasAssetBundle:False "
                          "ReferenceCount:1 SurvivalTimeExpired:False IsSceneBundle:False\n"
                          "    -ui_mail  2MB\nGroups:\n Name:ui Size:3MB Count:2\n"));
  // With 102 packages the text is too long for one string and comes in two.
  for (int i = 0; i < 100; ++i) Put(Join("many_", i), 1);
  EXPECT_EQ(cache.DumpCacheInfo().size(), 2u);
}

TEST_F(BundleCacheTest, AnAssetPoolsAFewOfItsInstances) {
  AddPackage("fx", {{"Spark.prefab", "{}"}});
  Open();
  const auto first = manager.PreloadAsset("Spark.prefab");
  Wait(4);
  LoadedAsset& spark = *manager.Cache().Find("fx")->Find("Spark.prefab");
  std::vector<Ref<Node>> sparks;
  for (int i = 0; i < 60; ++i) sparks.push_back(spark.Instantiate());
  for (const Ref<Node>& node : sparks) spark.ReleaseAssetInstance(node);
  // The pool takes sparks 0 to 49 and turns away 50 to 59. The release below then drops the oldest
  // 20, so 20 to 49 live on and 20 is the first to be handed out again.
  EXPECT_EQ(spark.PoolCount(), 50u);
  EXPECT_EQ(spark.Reference(), 0);
  spark.ReleaseRedudantAsset(false);
  EXPECT_EQ(spark.PoolCount(), 30u);
  Frame();
  EXPECT_EQ(std::count_if(sparks.begin(), sparks.end(), [](const auto& node) { return bool(node); }), 30);
  EXPECT_EQ(spark.Instantiate(), sparks[20]) << "the longest unused";

  manager.Cache().Find("fx")->ReleaseAssetBundle(true);
  EXPECT_TRUE(spark.AssetValid()) << "lives on without its package";
  manager.Cache().ForceReleaseAll();
  Frame();
  EXPECT_FALSE(sparks[25]);
}

}  // namespace
}  // namespace game
