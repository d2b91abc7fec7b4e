/*
 * Checks in which order packages load, how many load at once, and what becomes of a load when its
 * scene is left. Packages are declared with Add before Open writes the map; the tests then finish
 * loads by hand or with Wait. They compare content.opened, the files that were begun, with
 * arrived, the packages that were reported as loaded.
 */
#include "resources/bundle_loader.h"

#include <gmock/gmock.h>

#include "resources/repository_local.h"
#include "resources/util/cycles.h"
#include "stepped_content.h"
#include "support/log.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Names = std::vector<std::string>;

// Some of its packages must be downloaded first, which takes until they are open.
class DownloadingRepository : public LocalAssetRepository {
 public:
  using LocalAssetRepository::LocalAssetRepository;
  bool NeedDownload(std::string_view name) override { return name.starts_with("far"); }
  // True until the package is open, so finishing its file ends the download and the load together.
  bool IsAssetbundleInDowning(std::string_view name) override {
    const auto* bundle = FindBundle(name);
    return NeedDownload(name) && bundle && !bundle->IsLoaded();
  }
};

class BundleLoaderTest : public testing::Test, protected ContentFixture {
 protected:
  void Add(const std::string& name, std::vector<std::string> dependencies = {}) {
    AddPackage(name, {{name + ".txt", ""}}, std::move(dependencies));
  }
  void Open() {
    folder.Write("map.txt", map.Write());
    manager
        .RegisterAssetRepository(
            std::make_unique<DownloadingRepository>(content, folder.Path(), "map.txt", 1))
        .Initialize();
    manager.OnBundleLoaded = [this](const std::string& name) { arrived.push_back(name); };
  }
  Names arrived;
};

TEST_F(BundleLoaderTest, PackagesComeAfterWhatTheyNeedAndAreLinked) {
  Add("panel", {"atlas", "font", "gone"});
  Add("atlas", {"font"});
  Add("font");
  Open();
  LoggedLines log;
  manager.PreloadAssetBundle("panel");
  Wait();
  // The font comes first because both others need it. The dependency that is in no map is logged,
  // and the panel loads without it.
  EXPECT_THAT(arrived, ElementsAre("font", "atlas", "panel"));
  EXPECT_THAT(log.Take(), ElementsAre("Cannot find dependency bundle gone for bundle panel."));
  const BundleResource* font = manager.Cache().Find("font");
  EXPECT_EQ(font->ReferencedBy().size(), 2u);
  EXPECT_FALSE(font->CanRelease());
}

// Two packages load at once, one of which may wait for a download.
TEST_F(BundleLoaderTest, LimitsCountLoadsAndDownloadsApart) {
  for (const char* name : {"far-x", "far-y", "near", "other"}) Add(name);
  Open();
  manager.PreloadAssetBundle("far-x", LoadPriority::MiddlePrior);
  manager.PreloadAssetBundle("far-y");
  manager.PreloadAssetBundle("near");
  manager.PreloadAssetBundle("other", LoadPriority::HighPrior);
  // The first download and near take both places. A second download may not begin beside the
  // first, and other must wait despite its high priority, as a running load isn't pushed aside.
  EXPECT_THAT(content.opened, ElementsAre("far-x", "near"));
  EXPECT_FALSE(manager.NoAssetLoading());
  content.Finish("near");
  Frame();
  EXPECT_THAT(content.opened, ElementsAre("far-x", "near", "other"));
  content.Finish("other");
  Frame();
  // A place is free again, but far-y stays back while far-x is still downloading.
  EXPECT_THAT(content.opened, ElementsAre("far-x", "near", "other"));
  EXPECT_TRUE(manager.NoAssetLoading()) << "downloads don't count";
  content.Finish("far-x");
  Frame();
  EXPECT_EQ(content.opened.back(), "far-y");
}

TEST_F(BundleLoaderTest, AnUrgentRequestCarriesItsPackagesAlong) {
  for (const char* name : {"a", "b", "c", "d"}) Add(name);
  Add("panel", {"atlas"});
  Add("atlas", {"font"});
  Add("font");
  Open();
  manager.BundleMaxLoadCount() = 1;
  for (const char* name : {"a", "panel", "b", "c", "d"}) manager.PreloadAssetBundle(name);
  Frame();
  Frame();
  // The new priority passes on to font and atlas, which must be open before panel can be. The
  // LowLoad request after it doesn't lower it again.
  manager.PreloadAssetBundle("panel", LoadPriority::HighestPrior);
  manager.PreloadAssetBundle("panel", LoadPriority::LowLoad);
  Wait(20);
  EXPECT_THAT(content.opened, ElementsAre("a", "font", "atlas", "panel", "b", "c", "d"));
}

TEST_F(BundleLoaderTest, CyclesOfDependenciesDontWaitForEver) {
  Add("self", {"self"});
  Add("left", {"right"});
  Add("right", {"left"});
  // The packages one, two and three form a ring, two also needs itself, and below hangs from the
  // ring. Members can't wait for each other to arrive, while above stands outside and comes after
  // the whole ring.
  Add("one", {"two"});
  Add("two", {"three", "two"});
  Add("three", {"one", "below"});
  Add("below");
  Add("above", {"two"});
  Open();
  LoggedLines log;
  std::vector<KXTask<Ref<TextAsset>>> tasks;
  for (const char* name :
       {"self.txt", "left.txt", "right.txt", "one.txt", "two.txt", "three.txt", "above.txt"})
    tasks.push_back(manager.GetAsset<TextAsset>(name));
  Wait(12);
  for (const auto& task : tasks) EXPECT_TRUE(task.IsCompleted() && task.GetResult());
  EXPECT_FALSE(manager.HasLoading());
  EXPECT_THAT(log.Take(), IsEmpty());
  EXPECT_EQ(arrived.back(), "above");
  EXPECT_EQ(content.opened.size(), 8u);
}

TEST_F(BundleLoaderTest, ALoadUnderWaySurvivesTheSceneAndServesTheNextRequest) {
  Add("a");
  Add("b");
  Add("c");
  Open();
  LoggedLines log;
  manager.PreloadAssetBundle("a");
  const auto left = manager.TryDoLeaveScene();
  EXPECT_FALSE(left.IsCompleted());
  manager.PreloadAssetBundle("b");
  Frame();
  EXPECT_THAT(content.opened, ElementsAre("a")) << "nothing new begins";
  content.Finish();
  Frame();
  EXPECT_TRUE(left.IsCompleted());
  manager.DoLeaveScene();
  EXPECT_TRUE(manager.TryDoLeaveScene().IsCompleted());

  manager.PreloadAssetBundle("b");
  manager.DoLeaveScene();
  // The load begun before the scene was left goes on, and this request joins it: the file appears
  // only once in the list at the end.
  const auto again = manager.PreloadAssetBundle("b");
  EXPECT_FALSE(again.IsCompleted());
  Wait(2);
  EXPECT_TRUE(again.IsCompleted());

  manager.PreloadAssetBundle("c");
  // The file is open, but no frame has passed, so the manager hasn't taken it yet when the scene
  // is left. The next request still gets it without a second opening.
  content.Finish();
  manager.TryDoLeaveScene();
  manager.DoLeaveScene();
  const auto open = manager.PreloadAssetBundle("c");
  Wait(2);
  EXPECT_TRUE(open.IsCompleted());
  EXPECT_THAT(content.opened, ElementsAre("a", "b", "c"));
  EXPECT_THAT(log.Take(), IsEmpty());
}

TEST(CyclesTest, AreFoundInLongChains) {
  std::vector<std::vector<size_t>> needs(100000);
  // A search that calls itself for each link would go 100000 calls deep here and could run out of
  // stack.
  for (size_t i = 0; i + 1 < needs.size(); ++i) needs[i] = {i + 1};
  EXPECT_THAT(FindCycles(needs), IsEmpty());
  // Now 99999 leads back to 99997, and 5 leads back to 2 while still leading on to 6. The lower
  // ring thus needs the upper one, and the one that is needed comes first in the result.
  needs.back() = {needs.size() - 3};
  needs[5].push_back(2);
  const auto cycles = FindCycles(needs);
  ASSERT_EQ(cycles.size(), 2u);
  EXPECT_THAT(cycles[0], UnorderedElementsAre(99997, 99998, 99999));
  EXPECT_THAT(cycles[1], UnorderedElementsAre(2, 3, 4, 5));
}

}  // namespace
}  // namespace game
