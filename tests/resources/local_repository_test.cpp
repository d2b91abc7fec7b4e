/*
 * Checks how a manager answers from local repositories: which package or raw file a name leads to,
 * what a bad map does, and which repository is asked first.
 */
#include <gmock/gmock.h>

#include "stepped_content.h"
#include "support/log.h"

namespace game {
namespace {

using testing::HasSubstr;

class LocalRepositoryTest : public testing::Test, protected ContentFixture {};

TEST_F(LocalRepositoryTest, AnswersFromItsMap) {
  // name:file:size:digest, and 1 for a raw file
  map.ReadFrom("film:video/film.mp4:7:d:1\nboth:both.raw:1:d:1\n");
  AddPackage("old", {{"a.txt", "old"}, {"b.txt", ""}});
  AddPackage("new", {{"a.txt", "new"}});
  AddPackage("both", {{"c.txt", ""}}, {}, 9);
  Open();
  EXPECT_EQ(manager.GetBundleInfo("a.txt")->Name(), "new") << "the later one counts";
  EXPECT_EQ(manager.GetBundleInfo("b.txt")->Name(), "old");
  EXPECT_EQ(manager.GetRawFilePath("film"), folder.Path("video/film.mp4"));
  EXPECT_EQ(manager.GetBundleInfoByName("film")->Size(), 7);
  EXPECT_EQ(manager.GetBundleInfoByName("both")->Size(), 9) << "a package before a raw file";
  LoggedLines log;
  // The name belongs to a package and not to a raw file, so the path is empty and the log tells of
  // it.
  EXPECT_EQ(manager.GetRawFilePath("old"), "");
  EXPECT_THAT(log.Take(), testing::ElementsAre("There is no asset old"));
}

TEST_F(LocalRepositoryTest, AMissingOrMalformedMapFailsWhole) {
  EXPECT_THROW(
      AseetBundleResourceUtil::AddLocalAssetRepository(manager, folder.Path(), "none.txt", 1).GetResult(),
      GameError);
  folder.Write("map.txt", "a:a:1:d:0\nb:b\n");
  EXPECT_THROW(
      AseetBundleResourceUtil::AddLocalAssetRepository(manager, folder.Path(), "map.txt", 1).GetResult(),
      GameError);
  // The first line of the map was well formed, but nothing is kept of a map with a bad line.
  EXPECT_FALSE(manager.GetBundleInfoByName("a"));
}

TEST_F(LocalRepositoryTest, OfEqualPrioritiesTheNewestIsAskedFirst) {
  AddPackage("p", {{"a.txt", ""}});
  Open();
  const auto add = [&](int32_t priority) {
    return AseetBundleResourceUtil::AddLocalAssetRepository(manager, folder.Path(), "map.txt", priority)
        .GetResult();
  };
  // These three read the same map, so only their order decides which of them answers: second
  // before first, and low behind both although it was added earlier.
  IAssetRepository* low = add(0);
  IAssetRepository* first = add(2);
  IAssetRepository* second = add(2);
  EXPECT_EQ(manager.GetBundleInfo("a.txt")->Repository, second);
  manager.RemoveAssetRepository(*second);
  EXPECT_EQ(manager.GetBundleInfo("a.txt")->Repository, first);
  EXPECT_EQ(manager.AssetRepositories().back(), low);
}

}  // namespace
}  // namespace game
