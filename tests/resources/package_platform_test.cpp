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
  EXPECT_GT(frames, 1);
  EXPECT_TRUE(BringPictures(0));
}

}  // namespace
}  // namespace game
