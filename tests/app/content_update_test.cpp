/*
 * Runs the content update against no server, one with newer content and the same one again, and
 * reads a text to see which package won. Pack() builds both the installed folder and the offered
 * one.
 */
#include "app/content_update.h"

#include <gtest/gtest.h>

#include "core/digest.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/package_writer.h"
#include "shell/game_content.h"
#include "support/local_server.h"
#include "support/temp_folder.h"

namespace game {
namespace {

class ContentUpdateTest : public testing::Test {
 protected:
  ContentUpdateTest() { SetFolders(data.Path(), Pack(packaged, "old")); }
  static std::string Pack(const TempFolder& folder, const std::string& motto) {
    WritePackage(folder.Path("texts"), {{"motto.txt", motto}});
    const std::string bytes = folder.Read("texts");
    // The map entry needs the size and digest of the finished package, so that is written first.
    auto item = std::make_shared<BundleMapItem>();
    *item = {"texts", "texts", static_cast<int32_t>(bytes.size()), Md5(bytes), false, {"motto.txt"}, {}};
    BundleMap map;
    map.Add(item);
    folder.Write("InPackBundleMap.txt", map.Write());
    return folder.Path();
  }
  std::string MottoAfterUpdateFrom(const std::string& server) {
    World world;
    CurlHttp http(world);
    ContentUpdate update;
    GameContent content(world, packaged.Path());
    bool done = false;
    update.Start(content.Manager(), server, [&] { done = true; });
    // Frames and transfers advance only in this loop. It gives up after 3000 rounds, 90 seconds of
    // game time.
    for (int frame = 0; frame < 3000 && !done; ++frame) {
      world.Frame(0.03);
      http.Work(0.001);
    }
    EXPECT_TRUE(done);
    return content.Keep<TextAsset>({"motto.txt"})[0]->Bytes();
  }

  // The data folder lives as long as the test, so a later update meets what an earlier one left.
  TempFolder data, packaged, offered;
};

TEST_F(ContentUpdateTest, TheGameStartsWithTheNewestThatItCanGet) {
  EXPECT_EQ(MottoAfterUpdateFrom("http://127.0.0.1:1"), "old");
  const LocalServer server({"--content", Pack(offered, "newer")});
  EXPECT_EQ(MottoAfterUpdateFrom(server.url), "newer");
  EXPECT_EQ(MottoAfterUpdateFrom(server.url), "newer");  // without another download
}

}  // namespace
}  // namespace game
