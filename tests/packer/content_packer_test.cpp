/*
 * Packs a small content folder with PackContent and reads back the packages, atlases and bundle
 * map it leaves in a second folder. The fixture writes the content anew for each test; a test may
 * then change the content or the output and pack again, since much here is about which packages a
 * later build makes and which it keeps. The atlas tests at the end call the arranging code
 * directly, with pictures made in memory.
 */
#include "content_packer.h"

#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "atlas_packer.h"
#include "engine/packed_content.h"
#include "resources/bundle_map.h"
#include "support/log.h"
#include "support/temp_folder.h"
#include "tables/compiler/compile.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;
using Json = nlohmann::json;

std::string Png(int width, int height, uint32_t color) {
  Picture picture(width, height);
  std::fill(picture.pixels.begin(), picture.pixels.end(), color);
  return WritePng(picture);
}

class ContentPackerTest : public testing::Test {
 protected:
  ContentPackerTest() {
    content.Write("art.json", R"({
      "textures": {
        "ui/card": {"size": [40, 30], "margin": 14, "border": [1, 2, 3, 4], "tint": true},
        "ui/grain": {"size": [8, 8], "tile": "xy"},
        "heroes/fox/body": {"size": [5, 6], "pivot": [2.5, 6], "unit": 1.2}},
      "puppets": {"fox": [{"texture": "heroes/fox/body", "at": [0, 0]}]}})");
    content.Write("art/ui/card.png", Png(40, 30, 0xff0000ff));
    // art.json has no entry for this picture, and it is packed without a complaint all the same.
    content.Write("art/ui/dot.png", Png(3, 3, 0xff00ff00));
    content.Write("art/ui/grain.png", Png(8, 8, 0xffff0000));
    content.Write("art/heroes/fox/body.png", Png(5, 6, 0x80ffffff));
    content.Write("panels/mail/MailPanel.json", R"({"name": "motto.txt", "children": [
      {"components": [{"type": "UISprite", "atlas": "ui", "sprite": "heroes/fox/body", "font": "title"},
                      {"type": "ClipPlayer", "clip": "blink"}]}]})");
    content.Write("fonts/title.font", "{}");
    content.Write("clips/blink.clip", R"({"tracks": [{"property": "sprite", "keys": [[0, "ui/dot"]]}]})");
    content.Write("stories/motto.txt", "onwards");
    content.Write("files/film/intro.mp4", "frames");
  }
  PackingResult Pack() { return PackContent(content.Path(), out.Path()); }
  BundleMap Map() {
    BundleMap map;
    map.ReadFrom(out.Read("InPackBundleMap.txt"));
    return map;
  }
  TempFolder content, out;
};

TEST_F(ContentPackerTest, PacksEachFolderAndMapsItsAssets) {
  LoggedLines log;
  // Six packages, art_ui, art_heroes_fox, panels_mail, fonts, clips and stories, and the raw film.
  EXPECT_EQ(Pack().packed, 7);
  EXPECT_THAT(log.Take(), IsEmpty());
  const BundleMap map = Map();
  // card and dot share ui.png. grain is tiled, and a repeating texture repeats as a whole, so it
  // has one of its own.
  EXPECT_THAT(map.BundleMapItemFromName("art_ui.bundle")->Assets,
              UnorderedElementsAre("ui.atlas", "ui.png", "ui/grain.atlas", "ui/grain.png"));
  const BundleMapItem& mail = *map.BundleMapItemFromName("panels_mail.bundle");
  EXPECT_THAT(mail.Assets, ElementsAre("MailPanel.prefab"));
  // The node's name motto.txt is also an asset's, but a name is no reference, so stories.bundle is
  // absent.
  EXPECT_THAT(mail.Dependencies,
              ElementsAre("art_heroes_fox.bundle", "art_ui.bundle", "clips.bundle", "fonts.bundle"));
  EXPECT_THAT(map.BundleMapItemFromName("clips.bundle")->Dependencies, ElementsAre("art_ui.bundle"));
  EXPECT_EQ(static_cast<size_t>(mail.Size), out.Read(mail.FinalName).size());
  EXPECT_TRUE(map.BundleMapItemFromName("film/intro.mp4")->IsRaw);
  EXPECT_EQ(out.Read("film/intro.mp4"), "frames");
  EXPECT_EQ(PackedContent(out.Path()).Load<TextAsset>("motto.txt")->Bytes(), "onwards");
}

TEST_F(ContentPackerTest, AtlasesKeepWhatIsSaidOfAPicture) {
  Pack();
  const Package ui(out.Path("art_ui.bundle")), fox(out.Path("art_heroes_fox.bundle"));
  const Json atlas = Json::parse(ui.Bytes("ui.atlas"));
  EXPECT_EQ(atlas["texture"], "ui.png");
  Json card = atlas["sprites"]["ui/card"];
  out.Write("ui.png", ui.Bytes("ui.png"));
  const Picture texture = ReadPng(out.Path("ui.png"));
  const int x = card["rect"][0], y = card["rect"][1];
  // The card is one colour throughout, so finding it one pixel outside the rect shows the repeated
  // edge, which keeps neighbours from bleeding in when the texture is filtered.
  EXPECT_EQ(texture.At(x - 1, y - 1), 0xff0000ffu) << "the edge goes on beyond the picture";
  EXPECT_EQ(texture.At(x + 39, y + 29), 0xff0000ffu);
  // Where the packer puts the card is its own affair, so the rect stays out of the comparison.
  card.erase("rect");
  EXPECT_EQ(card, Json::parse(R"({"margin": 14, "border": [1, 2, 3, 4], "tint": true})"));

  EXPECT_EQ(Json::parse(ui.Bytes("ui/grain.atlas")), Json::parse(R"({"texture": "ui/grain.png",
                            "sprites": {"ui/grain": {"rect": [0, 0, 8, 8], "tile": "xy"}}})"));
  const Json body = Json::parse(fox.Bytes("heroes/fox.atlas"));
  EXPECT_EQ(body["sprites"]["heroes/fox/body"]["unit"], 1.2);
  EXPECT_EQ(body["puppets"]["fox"][0]["texture"], "heroes/fox/body");
}

TEST_F(ContentPackerTest, PacksOnlyWhatChanged) {
  Pack();
  const std::string ui = out.Read("art_ui.bundle");
  EXPECT_EQ(Pack().packed, 0);
  content.Write("stories/motto.txt", "backwards");
  std::filesystem::remove(content.Path("files/film/intro.mp4"));
  const PackingResult again = Pack();
  EXPECT_EQ(again.packed, 1);
  // Of the seven, stories is packed again and the film is gone, which leaves five.
  EXPECT_EQ(again.unchanged, 5);
  EXPECT_FALSE(std::filesystem::exists(out.Path("film/intro.mp4")));
  EXPECT_EQ(Map().Bundles().size(), 6u);

  TempFolder elsewhere;
  // A build into an empty folder has to give the same bytes, so a package may hold no time or path
  // of its build.
  PackContent(content.Path(), elsewhere.Path());
  EXPECT_EQ(elsewhere.Read("art_ui.bundle"), ui) << "equal content gives equal packages";
}

TEST_F(ContentPackerTest, PacksAgainWhatIsDamaged) {
  Pack();
  const std::string map = out.Read("InPackBundleMap.txt"), ui = out.Read("art_ui.bundle");
  out.Write("art_ui.bundle", ui.substr(0, ui.size() / 2));
  out.Write("film/intro.mp4", "edited where it lies");
  // The one that is packed is art_ui, as the next check shows; the edited film is not counted.
  EXPECT_EQ(Pack().packed, 1);
  EXPECT_EQ(out.Read("art_ui.bundle"), ui);

  out.Write("InPackBundleMap.txt", map.substr(0, map.size() / 2));
  EXPECT_EQ(Pack().packed, 7) << "nothing tells what is whole";
  EXPECT_EQ(out.Read("InPackBundleMap.txt"), map);
}

TEST_F(ContentPackerTest, ALayoutIsToldOfItsTopicsPlace) {
  content.Write("panels/landscapes/Desert.json", R"({"name": "sand"})");
  content.Write("panels/club/ClubPanel.json", R"({"name": "club"})");
  // The topic mail is the folder panels/mail. Its house ui/dot lies in the atlas ui, from which
  // atlasOfPlace follows.
  content.Write("landscapes.json", R"({"note": "by topic", "fans": {"Desert": "C98A58"}, "topics": {
      "mail": {"landscape": "Desert", "house": "ui/dot"}}})");
  Pack();
  const auto layout = [this](const char* package, const char* name) {
    return Json::parse(Package(out.Path(package)).Bytes(name));
  };
  const Json mail = layout("panels_mail.bundle", "MailPanel.prefab");
  EXPECT_EQ(mail["*.scenery"], "Desert");
  EXPECT_EQ(mail["*.fanOfPlace"], "C98A58");
  EXPECT_EQ(mail["*.houseOfPlace"], "ui/dot");
  EXPECT_EQ(mail["*.atlasOfPlace"], "ui");
  EXPECT_FALSE(layout("panels_club.bundle", "ClubPanel.prefab").contains("*.scenery"));
  EXPECT_THAT(Map().BundleMapItemFromName("panels_mail.bundle")->Dependencies,
              testing::IsSupersetOf({"art_ui.bundle", "panels_landscapes.bundle"}));

  // An unknown landscape, a topic without a panels folder and an unknown picture: each stops the
  // build instead of failing one package.
  for (const char* wrong : {R"({"topics": {"mail": {"landscape": "Dessert"}}})",
                            R"({"topics": {"mial": {}}})", R"({"topics": {"mail": {"house": "ui/dott"}}})"}) {
    content.Write("landscapes.json", wrong);
    EXPECT_THROW(Pack(), GameError) << wrong;
  }
}

TEST_F(ContentPackerTest, ABrokenPictureIsNamedAndTheRestPacked) {
  content.Write("art/ui/dot.png", "no picture");
  LoggedLines log;
  // One bad picture fails the whole of art_ui, while the other packages are still made.
  EXPECT_EQ(Pack().failed, 1);
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("art/ui/dot.png")));
  EXPECT_TRUE(Map().BundleMapItemFromName("stories.bundle"));
  content.Write("art/ui/dot.png", Png(3, 3, 0));
  EXPECT_EQ(Pack().packed, 1);
}

TEST_F(ContentPackerTest, TablesAreCompiled) {
  content.Write("tables/constantTemplateVO.csv", "chance,id\n10000,1\n");
  Pack();
  const Package tables(out.Path("staticdatacenter.bundle"));
  EXPECT_THAT(tables.Names(), ElementsAre("constantTemplateVO.bytes"));
  // The columns stand in another order here than in the file, and the bytes are equal, so columns
  // are found by their headings.
  EXPECT_EQ(tables.Bytes("constantTemplateVO.bytes"),
            CompileTable(*FindTable("constantTemplateVO"), "id,chance\n1,10000\n"));
  content.Write("tables/constantTemplateVO.csv", "chance,id\nmany,1\n");
  LoggedLines log;
  EXPECT_EQ(Pack().failed, 1);
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("constantTemplateVO.csv line 2, chance")));
}

TEST_F(ContentPackerTest, AFaultFailsEveryBuildUntilItIsMended) {
  constexpr struct {
    const char *file, *fault;
  } kCases[] = {{"sounds/motto.txt", "motto.txt is in sounds.bundle and in stories.bundle"},
                {"panels/shop/ShopPanel.json", "panels/shop/ShopPanel.json is no JSON"}};
  Pack();
  for (const auto& [file, fault] : kCases) {
    content.Write(file, "{");
    // The second build sees the same input as the first and has to report the fault again, not
    // take it for unchanged.
    for (int build = 0; build < 2; ++build) {
      LoggedLines log;
      EXPECT_EQ(Pack().failed, 1) << file;
      EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(fault)));
    }
    std::filesystem::remove(content.Path(file));
    EXPECT_EQ(Pack().failed, 0) << file;
  }
}

TEST_F(ContentPackerTest, ABrokenArtListIsNamed) {
  content.Write("art.json", "{");
  EXPECT_THAT([&] { Pack(); }, testing::ThrowsMessage<GameError>(HasSubstr("art.json is no JSON")));
}

TEST_F(ContentPackerTest, APictureThatATextureRowNamesIsAlsoATexture) {
  // The ending is in capitals here and small in the table's row, so the two have to match whatever
  // their case.
  content.Write("art/items/gold.PNG", Png(4, 4, 0));
  Pack();
  EXPECT_THAT(Package(out.Path("art_items.bundle")).Bytes("items.atlas"), HasSubstr("items/gold"));
  content.Write("tables/shop/TextureData.csv", "textureID,textureName\n1,items/gold.png\n");
  // No picture has changed, but the table now asks for the texture, so the package has to be made
  // again.
  Pack();
  EXPECT_THAT(Package(out.Path("art_items.bundle")).Names(),
              UnorderedElementsAre("items.atlas", "items.png", "items/gold.png"));
}

TEST(AtlasPackerTest, LargePicturesShareATextureWhileAFrameCanSendIt) {
  std::vector<Sprite> bosses, icons;
  for (const char* name : {"a", "b", "c"}) bosses.push_back({name, {}, Picture(700, 700)});
  // Together these are 3,000,000 pixels against 1,470,000 for the three bosses, yet the icons stay
  // on one texture: it is not area alone that splits.
  for (int i = 0; i < 300; ++i) icons.push_back({std::to_string(i), {}, Picture(100, 100)});
  nlohmann::ordered_json atlas;
  EXPECT_THAT(MakeAtlas(bosses, "bosses", atlas), ElementsAre(Field(&AtlasPage::texture, "bosses.png"),
                                                              Field(&AtlasPage::texture, "bosses.2.png")));
  // Sprites on the first page leave out the texture, as the atlas names that one itself; only
  // those on further pages say theirs.
  EXPECT_FALSE(atlas["sprites"]["b"].contains("texture"));
  EXPECT_EQ(atlas["sprites"]["c"]["texture"], "bosses.2.png");
  EXPECT_EQ(MakeAtlas(icons, "icons", atlas).size(), 1u) << "they are drawn together";
}

TEST(AtlasPackerTest, PicturesNeitherOverlapNorLeaveTheTexture) {
  std::vector<Size> sizes;
  // Widths run from 1 to 113 and heights from 1 to 97; for i = 5 the size is 73 by 72.
  for (int i = 0; i < 200; ++i) sizes.push_back({1 + i * 37 % 113, 1 + i * 53 % 97});
  const auto [texture, places] = Arrange(sizes);
  int area = 0;
  Picture taken(texture.width, texture.height);
  for (size_t i = 0; i < sizes.size(); ++i) {
    for (int y = -kBorder; y < sizes[i].height + kBorder; ++y) {
      for (int x = -kBorder; x < sizes[i].width + kBorder; ++x) {
        ASSERT_TRUE(places[i].x + x >= 0 && places[i].x + x < texture.width);
        ASSERT_TRUE(places[i].y + y >= 0 && places[i].y + y < texture.height);
        // The picture serves as a tally: the old value must be 0, so a pixel claimed twice fails,
        // borders included.
        ASSERT_EQ(taken.At(places[i].x + x, places[i].y + y)++, 0u);
        ++area;
      }
    }
  }
  EXPECT_GT(area, texture.width * texture.height * 3 / 4);
  // A picture that cannot be placed gives an empty list of places, not an exception.
  EXPECT_THAT(Arrange({{4096, 10}}).places, IsEmpty());
}

}  // namespace
}  // namespace game
