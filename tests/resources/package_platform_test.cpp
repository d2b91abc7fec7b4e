/*
 * Loads layouts from real package files and checks that their work is spread over frames. Each
 * test writes packages to a temporary folder, opens them, asks for one layout and steps the world
 * until it completes. One test makes a picture expensive to decode, the other makes nested pieces
 * expensive to build. A limit in real time ends the loop if a load hangs.
 */
#include "resources/package_platform.h"

#include <gtest/gtest.h>

#include <chrono>

#include "engine/draw/image.h"
#include "engine/draw/texture_loads.h"
#include "engine/package_writer.h"
#include "support/temp_folder.h"

namespace game {
namespace {

// So large and restless that its decoding takes many frames.
std::string Noise() {
  Image image(1500, 1500);
  // A fixed start gives the same picture on each run, and unsigned overflow simply wraps. The
  // first step gives 1015568748, whose two top bytes, 60 and 136, go into the first pixel.
  uint32_t chance = 1;
  for (Rgba& pixel : image.pixels) {
    chance = chance * 1664525 + 1013904223;
    pixel = {static_cast<uint8_t>(chance >> 24), static_cast<uint8_t>(chance >> 16), 0};
  }
  return image.WritePng();
}

TEST(PackagePlatformTest, ALayoutArrivesWithItsPicturesDecoded) {
  const TempFolder folder;
  WritePackage(folder.Path("panels"),
               {{"noise.png", Noise()},
                {"noise.atlas", R"({"texture": "noise.png", "sprites": {"noise": {}}})"},
                {"Panel.prefab", R"({"components": [{"type": "SpriteRenderer", "atlas": "noise"}]})"}});
  // The layout names an atlas and the atlas names the picture, so loading the layout has to wait
  // for the decoding.
  DecodePicturesInBackground();
  World world;
  PackagePlatform platform(world);
  const auto opened = platform.OpenPackage(folder.Path("panels"));
  world.Frame(0);
  const auto layout = opened.GetResult()->LoadAsset("Panel.prefab");
  int frames = 0;
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  for (; !layout.IsCompleted() && std::chrono::steady_clock::now() < end; ++frames) world.Frame(0);
  ASSERT_TRUE(layout.IsCompleted());
  EXPECT_TRUE(layout.GetResult());
  // More than one frame had to pass, so the decoding did not hold up the frame that asked for the
  // layout.
  EXPECT_GT(frames, 1);
  EXPECT_TRUE(BringPictures(0));
}

// Building one of these takes longer than a frame has for loads.
std::string LargePiece() {
  std::string nodes = R"({"name": "leaf"})";
  // Each round puts two copies of the text under a new parent. Fourteen rounds give 16384 leaves
  // and 16383 parents, 32767 nodes in all.
  for (int i = 0; i < 14; ++i) nodes = R"({"children": [)" + nodes + "," + nodes + "]}";
  return nodes;
}

TEST(PackagePlatformTest, ThePiecesOfALayoutAreBuiltInSeveralFrames) {
  const TempFolder folder;
  WritePackage(folder.Path("pieces"), {{"Inner.prefab", LargePiece()}, {"Other.prefab", LargePiece()}});
  // Pieces nest and cross packages: Panel needs Outer and Other, and Outer needs Inner. That makes
  // four layouts to build.
  WritePackage(folder.Path("panels"),
               {{"Outer.prefab", R"({"children": [{"piece": "Inner"}]})"},
                {"Panel.prefab", R"({"children": [{"piece": "Outer"}, {"piece": "Other"}]})"}});
  World world;
  PackagePlatform platform(world);
  const auto pieces = platform.OpenPackage(folder.Path("pieces"));
  const auto panels = platform.OpenPackage(folder.Path("panels"));
  world.Frame(0);
  const auto layout = panels.GetResult()->LoadAsset("Panel.prefab");
  // Each layout built so far adds one child here, so the growth during a frame is the number built
  // in it.
  const auto count_built = [&] { return world.Dormant().Children().size(); };
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
  size_t most = 0;  // built in a frame
  while (!layout.IsCompleted() && std::chrono::steady_clock::now() < end) {
    const size_t before = count_built();
    world.Frame(0);
    most = std::max(most, count_built() - before);
  }
  ASSERT_TRUE(layout.IsCompleted());
  EXPECT_EQ(count_built(), 4u);
  // Of the four, at most two may fall into one frame; building all at once would give 4.
  EXPECT_LE(most, 2u);
}

}  // namespace
}  // namespace game
