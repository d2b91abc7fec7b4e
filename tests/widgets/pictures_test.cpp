/*
 * Checks the widgets that show pictures by an id from the tables, above all what happens between
 * asking for an asset and getting it. FakeAssets keeps each request waiting until the test calls
 * Arrive, unless at_once is set, and notes what was requested and released. So a test can change
 * its mind, close the widget or let an answer fail in between. What a widget holds must be given
 * back once it is no longer shown, and an answer nobody wants any more must not change the
 * picture.
 */
#include <gmock/gmock.h>

#include "engine/draw/atlas.h"
#include "engine/draw/image.h"
#include "engine/draw/texture.h"
#include "shell/data_hub.h"
#include "support/fake_assets.h"
#include "support/interface.h"
#include "support/log.h"
#include "support/tables.h"
#include "tables/lookup_context.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/skin_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class PicturesTest : public testing::Test, protected Interface {
 protected:
  PicturesTest() {
    // The table also names a texture "lost", which has no entry here, so that loading it fails.
    source.assets = {{"items", &items}, {"heads", &heads}, {"sky", &sky}, {"sea", &sea}};
    LoadTables(
        {{"IconImageData",
          "imageID,atlasName,imageName\n1,items,coin\n2,items,sword\n3,heads,wizard\n4,items,none\n5,heads,"
          "coin\n"},
         {"TextureData",
          "textureID,textureName,bWhole,x,y,w,h\n1,sky,1,0,0,0,0\n2,sky,0,0.5,0,0.5,1\n3,sea,1,0,0,0,0\n"
          "4,,1,0,0,0,0\n5,lost,1,0,0,0,0\n"},
         {"multiLanguageTextureTemplateVO", "ID,Korean\n1,3\n"}});
  }

  // Declared before the atlases, which take its address when they are made.
  Texture sheet{Image(64, 64, {})};
  Atlas items{R"({"sprites": {"coin": {"rect": [0, 0, 40, 20]}, "sword": {"rect": [0, 0, 20, 40]}}})",
              "items", &sheet};
  Atlas heads{R"({"sprites": {"wizard": {"rect": [0, 0, 20, 20]}}})", "heads", &sheet};
  Texture sky{Image(512, 256, {})}, sea{Image(64, 64, {})};
  FakeAssets source;
  DynamicDataCenter data;
};

TEST_F(PicturesTest, ShowsAnIconOnceItsAtlasIsThere) {
  auto& image = Add<UIImageCtrl>("icon");
  image.uiSprite().SetSize({100, 100});
  image.fitMode = true;
  image.SetImage(1);
  EXPECT_EQ(image.uiSprite().SpriteName(), "");
  // The panel opens again before the answer.
  image.OnLocalize();
  source.Arrive("items");
  EXPECT_EQ(image.uiSprite().SpriteName(), "coin");
  // The coin of 40 x 20 is scaled by 2.5 to fit into 100 x 100.
  EXPECT_EQ(image.uiSprite().Size(), Vec2(100, 50));

  // The same atlas answers at once, and a shown picture is not asked for again.
  image.SetImage(2);
  EXPECT_EQ(image.uiSprite().SpriteName(), "sword");
  // The sword is fitted into the first 100 x 100 again. Fitted into the coin's 100 x 50 it would
  // shrink to 25 x 50.
  EXPECT_EQ(image.uiSprite().Size(), Vec2(50, 100));
  image.SetImage(2);
  // A negative id is passed over and leaves the picture, while the unknown id 99 further down
  // clears it and gives the atlas back.
  image.SetImage(-1);
  EXPECT_EQ(image.uiSprite().SpriteName(), "sword");
  EXPECT_THAT(source.requests, ElementsAre("items"));

  image.SetImage(99);
  EXPECT_EQ(image.uiSprite().SpriteName(), "");
  EXPECT_THAT(source.released, ElementsAre("items"));
}

TEST_F(PicturesTest, IgnoresAnswersThatComeTooLate) {
  auto& image = Add<UIImageCtrl>("icon");
  image.SetImage(1);
  image.SetImage(3);
  source.Arrive("heads");
  // Comes after the picture has changed to image 3, so this atlas is released at once and the
  // wizard stays.
  source.Arrive("items");
  EXPECT_EQ(image.uiSprite().SpriteName(), "wizard");
  EXPECT_THAT(source.released, ElementsAre("items"));

  image.SetImage(1);
  // The request for items is still open here. Its answer finds no widget and is released, followed
  // by the heads atlas that was on show.
  image.node().DestroyNow();
  source.Arrive("items");
  Frame();
  EXPECT_THAT(source.released, ElementsAre("items", "items", "heads"));
}

TEST_F(PicturesTest, GoesBackToTheHeldAtlasWhileAnotherIsOnItsWay) {
  auto& image = Add<UIImageCtrl>("icon");
  image.SetImage(1);
  source.Arrive("items");
  image.SetImage(5);
  // Image 1 needs the atlas that is still held, so the open request for heads has lost its purpose
  // and its answer must be ignored.
  image.SetImage(1);
  source.Arrive("heads");
  EXPECT_EQ(image.uiSprite().SpriteName(), "coin");
  // Images 1 and 5 are both named coin, so only the atlas tells which of them is shown.
  EXPECT_EQ(image.uiSprite().GetAtlas(), &items);
}

TEST_F(PicturesTest, LocalizingLeavesADisabledSpriteOff) {
  auto& image = Add<UIImageCtrl>("icon");
  image.SetImage(1);
  image.uiSprite().SetEnabled(false);
  image.OnLocalize();
  // Localizing sets the picture again, which must not switch on a sprite that somebody has turned
  // off.
  EXPECT_FALSE(image.uiSprite().Enabled());
}

TEST_F(PicturesTest, AsksAgainForAnAtlasThatDidNotCome) {
  auto& image = Add<UIImageCtrl>("icon");
  image.SetImage(3);
  source.Arrive("heads");
  // The request is answered, but with nothing, and the wizard shown before gives way to an empty
  // sprite.
  source.assets["items"] = nullptr;
  image.SetImage(1);
  source.Arrive("items");
  EXPECT_EQ(image.uiSprite().SpriteName(), "");
  source.assets["items"] = &items;
  // The id is the same as before, yet it must not be taken for a picture already on show, since
  // its atlas failed.
  image.SetImage(1);
  source.Arrive("items");
  EXPECT_EQ(image.uiSprite().SpriteName(), "coin");

  LoggedLines log;
  image.SetImage(4);
  EXPECT_THAT(log.Take(), ElementsAre("Can not find atlasSprite which named none in atlas named items"));
}

TEST_F(PicturesTest, KeepsATextureWhenItsPanelOpensAgain) {
  auto& picture = Add<UITextureCtrl>("picture");
  picture.clearBeforeChange = true;
  EXPECT_TRUE(picture.SetTexture(1));
  // Asking twice for the same texture while it is on its way leads to one request, as the list of
  // requests shows below.
  EXPECT_TRUE(picture.SetTexture(1));
  EXPECT_FALSE(picture.isLoadComplete());
  source.Arrive("sky");
  EXPECT_TRUE(picture.isLoadComplete());
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sky);
  picture.OnLocalize();
  // Even with clearBeforeChange the texture stays, because localizing leads to the same one again.
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sky);
  EXPECT_TRUE(picture.isLoadComplete());
  EXPECT_THAT(source.requests, ElementsAre("sky"));

  // Another part of the same texture is there at once.
  picture.spriteSize = true;
  picture.SetTexture(2);
  EXPECT_EQ(picture.uiTexture().UvRect(), Rect(0.5f, 0, 0.5f, 1));
  // The right half of the sky has 256 x 256 pixels, and the widget takes half of that each way.
  EXPECT_EQ(picture.uiTexture().Size(), Vec2(128, 128));

  picture.SetTexture(3);
  // Another texture has to be fetched, so clearBeforeChange empties the widget until it arrives.
  EXPECT_FALSE(picture.uiTexture().MainTexture());
  source.Arrive("sea");
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sea);
}

TEST_F(PicturesTest, TellsOfMissingTexturesAndTriesThemAgain) {
  auto& picture = Add<UITextureCtrl>("picture");
  // A row with an empty name counts as success, but nothing is requested for it.
  EXPECT_TRUE(picture.SetTexture(4));
  EXPECT_THAT(source.requests, IsEmpty());
  LoggedLines log;
  // The second round must ask and report again, so a failure is not remembered as a loaded
  // texture.
  for (int i = 0; i < 2; ++i) {
    picture.SetTexture(5);
    source.Arrive("lost");
    EXPECT_FALSE(picture.isLoadComplete());
    EXPECT_THAT(log.Take(), ElementsAre("LoadTextureFileOver: Convert lost to Texture failed."));
  }
  // An id without a row is the case that returns false, and it turns the widget off.
  EXPECT_FALSE(picture.SetTexture(77));
  EXPECT_FALSE(picture.uiTexture().Enabled());
}

TEST_F(PicturesTest, LoadsNowAndShowsLater) {
  auto& picture = Add<UITextureCtrl>("picture");
  picture.SetTexture(1);
  source.Arrive("sky");
  picture.LoadTexture(3);
  source.Arrive("sea");
  EXPECT_TRUE(picture.preLoadReady());
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sky);
  // Until the change, both textures are held: the sky because it is shown, the sea because it is
  // ready.
  EXPECT_THAT(source.released, IsEmpty());
  picture.SetPreLoadTextureInfo();
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sea);
  EXPECT_THAT(source.released, ElementsAre("sky"));

  // Too early, it is shown as soon as it is there.
  picture.LoadTexture(1);
  picture.SetPreLoadTextureInfo();
  while (!source.waiting.empty()) source.Arrive("sky");
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sky);
  // What was asked for before is no longer wanted, and never shows the part meant for the next one.
  picture.SetTexture(3);
  // Drops the open request for the sea, whose answer must then neither be shown nor be cut to the
  // part that belongs to texture 2.
  picture.LoadTexture(2);
  source.Arrive("sea");
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sky);
  picture.ReleaseTexture();
  EXPECT_FALSE(picture.uiTexture().MainTexture());
}

TEST_F(PicturesTest, FollowsTheLanguage) {
  // Puts itself in as the context for its lifetime and takes itself out at the end, so no later
  // test looks up through an object that is gone.
  struct Korean : LookupContext {
    Korean() { SetLookupContext(this); }
    ~Korean() override { SetLookupContext(nullptr); }
    std::string Language() const override { return "Korean"; }
  };
  source.at_once = true;
  auto& picture = Add<UITextureCtrl>("picture");
  picture.SetTexture(1);
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sky);
  const Korean korean;
  picture.OnLocalize();
  // The language table replaces texture 1 by 3 for Korean, which is looked up again on localizing.
  EXPECT_EQ(picture.uiTexture().MainTexture(), &sea);
}

TEST_F(PicturesTest, FillsOnlyEmptySpritesFromTheSkins) {
  StaticDataCenter::LoadUISkinInfoDone(
      R"([{"imageID": 1, "atlasName": "items", "spriteName": "coin"},
          {"imageID": 2, "atlasName": "atlas_yingxiongtouxiang", "spriteName": "wizard"}])");
  // With an IconShaper of 2, this atlas is looked up under its name with "_ling" added.
  source.assets["atlas_yingxiongtouxiang_ling"] = &heads;
  source.at_once = true;
  auto& skin = Add<UISkinCtrl>("skin");
  skin.myImageId = 2;
  skin.IconShaper = 2;
  Frame();
  EXPECT_EQ(skin.uiSprite().GetAtlas(), &heads);
  EXPECT_EQ(skin.uiSprite().SpriteName(), "wizard");
  skin.SetImage(1);
  // The sprite has a name by now, so the skin leaves it alone.
  EXPECT_EQ(skin.uiSprite().SpriteName(), "wizard");

  auto& named = Add<UISkinCtrl>("named");
  named.uiSprite().SetSprite("sword");
  named.SetImage(1);
  EXPECT_EQ(named.uiSprite().SpriteName(), "sword");
  // A name set beforehand is kept, but the missing atlas still comes from the skin.
  EXPECT_EQ(named.uiSprite().GetAtlas(), &items);
}

}  // namespace
}  // namespace game
