/*
 * Writes small packages into a temporary folder and loads atlases, pictures and fonts back out of
 * them, to check how assets find each other by file name. The package is kept open while its
 * assets are loaded. Results are compared by size, by identity of the shared texture or font, and
 * by the lines logged on the way.
 */
#include <gmock/gmock.h>

#include "engine/draw/atlas.h"
#include "engine/draw/font.h"
#include "engine/draw/image.h"
#include "engine/package.h"
#include "engine/package_writer.h"
#include "support/log.h"
#include "support/stage.h"
#include "support/temp_folder.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Two pixels of a picture make a unit.
TEST(Loading, PicturesAndFontsComeOutOfPackages) {
  const TempFolder folder;
  // Four pixels a side make a card of 2 by 2 units.
  const std::string atlas = R"({"texture": "ui.png", "sprites": {"card": {"rect": [0, 0, 4, 4]}}})";
  WritePackage(folder.Path("ui.bundle"), {{"ui.atlas", atlas},
                                          {"ui.png", Image(8, 8).WritePng()},
                                          {"text.font", ReadFont("text.font")},
                                          {"strong.font", R"({"faces": ["Cabin-Bold.ttf"]})"},
                                          {"Cabin-SemiBold.ttf", ReadFont("Cabin-SemiBold.ttf")},
                                          {"Cabin-Bold.ttf", ReadFont("Cabin-Bold.ttf")}});
  const auto package = MakeShared<Package>(folder.Path("ui.bundle"));
  // Finds the atlas by its name without a suffix, with the type telling it from other assets.
  const auto ui = Package::Find("ui", ClassOf<Atlas>()).As<Atlas>();
  EXPECT_EQ(ui->Get("card").size, Vec2(2, 2));
  // The atlas and a direct load must share one texture, not hold a copy each.
  EXPECT_EQ(ui->GetTexture(), package->Load<Texture>("ui.png"));
  LoggedLines log;  // tells of the faces that the package lacks
  const auto text = package->Load<Font>("text.font");
  EXPECT_EQ(text->bold, package->Load<Font>("strong.font"));
  EXPECT_THAT(log.Take(),
              ElementsAre(HasSubstr("NotoSansSC-Medium.ttf"), HasSubstr("NotoSansArabic-SemiBold.ttf"),
                          HasSubstr("NotoEmoji-Medium.ttf")));
}

TEST(Loading, AnAtlasMayHaveFurtherTextures) {
  const TempFolder folder;
  // The dragon gives no rect and so covers its whole picture: 8 pixels, 4 units. The oni names a
  // texture of its own, and its size comes from that one: 4 pixels, 2 units.
  const std::string atlas = R"({"texture": "bosses.png", "sprites": {"dragon": {},
                                "oni": {"texture": "bosses.2.png"}}})";
  WritePackage(folder.Path("bosses.bundle"), {{"bosses.atlas", atlas},
                                              {"bosses.png", Image(8, 8).WritePng()},
                                              {"bosses.2.png", Image(4, 4).WritePng()}});
  const auto package = MakeShared<Package>(folder.Path("bosses.bundle"));
  const auto bosses = package->Load<Atlas>("bosses.atlas");
  EXPECT_EQ(bosses->Get("dragon").size, Vec2(4, 4));
  EXPECT_EQ(bosses->Get("oni").size, Vec2(2, 2));
  EXPECT_EQ(bosses->Get("oni").texture, package->Load<Texture>("bosses.2.png"));
}

TEST(Loading, ABrokenPictureKeepsItsPlaceInTheAtlas) {
  const TempFolder folder;
  // The size comes from the rect alone, 40 by 20 pixels giving 20 by 10 units, so a layout holds
  // even though the picture can't be read.
  const std::string atlas = R"({"texture": "torn.png", "sprites": {"card": {"rect": [100, 50, 40, 20]}}})";
  WritePackage(folder.Path("ui.bundle"), {{"torn.atlas", atlas}, {"torn.png", "no picture"}});
  const auto package = MakeShared<Package>(folder.Path("ui.bundle"));
  LoggedLines log;
  const auto torn = package->Load<Atlas>("torn.atlas");
  EXPECT_EQ(torn->Get("card").size, Vec2(20, 10));
  // Without a readable picture there are no pixel measures to divide the rect by, so the sprite
  // spans the whole texture.
  EXPECT_EQ(torn->Get("card").uv, (Rect{0, 0, 1, 1}));
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("picture torn.png: ")));
}

}  // namespace
}  // namespace game
