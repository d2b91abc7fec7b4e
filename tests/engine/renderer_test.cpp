/*
 * Draws small scenes with the engine's renderer and checks the pixels that come out, along with
 * the number of draw calls, texture bytes and allocations it took. Most tests build nodes in the
 * world that Stage provides, call Picture() and compare single pixels, with one world unit to a
 * pixel and the origin at the lower left. Others call renderer->Draw() frame by frame, because
 * what they test depends on what earlier frames left behind. The streamed texture tests also wait
 * in real time, as their pictures may arrive some frames after they are asked for. Images, atlases
 * and the wall around the screen are tested near the end.
 */
#include "engine/draw/renderer.h"
#include "engine/draw/image.h"

#include <GLES3/gl3.h>
#include <gmock/gmock.h>

#include <functional>
#include <thread>

#include "engine/clock.h"
#include "engine/draw/glyph_texture.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/streamed_texture.h"
#include "engine/draw/surround.h"
#include "engine/draw/text_layout.h"
#include "engine/draw/texture_loads.h"
#include "support/allocations.h"
#include "support/log.h"
#include "support/stage.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

constexpr Rgba kRed = {255, 0, 0}, kGreen = {0, 255, 0}, kBlue = {0, 0, 255}, kBlack = {0, 0, 0};
// What kRed becomes once the shader has turned it grey: a slightly warm tone, not three equal
// channels.
constexpr Rgba kGreyRed = {69, 65, 58};

// The casts make the channels print as numbers rather than as characters, so that a failed match
// can be read.
std::string Text(Rgba color) { return Join(int(color.r), " ", int(color.g), " ", int(color.b)); }

// Graphics cards round differently.
MATCHER_P(Near, wanted, Text(wanted)) {
  *result_listener << Text(arg);
  // Two steps of leeway let 178.5 pass as 178 or 179. Alpha is not compared.
  const auto close = [](int a, int b) { return std::abs(a - b) <= 2; };
  return close(arg.r, wanted.r) && close(arg.g, wanted.g) && close(arg.b, wanted.b);
}

// Gives each test a white texture and an atlas made of it, so that the colour of a sprite or a
// corner is exactly the colour that reaches the blending.
class RendererTest : public Stage {
 protected:
  // A plain rectangle, with one texture pixel a unit.
  SpriteRenderer& Box(Rect area, Color color, Blend blend = Blend::Normal) {
    // Each box gets its own node, which stays in the world for later pictures of the same test
    // unless the test destroys it. The node stands at the centre of the area because the sprite
    // spreads from there to both sides.
    Node& node = world.NewNode("box");
    node.SetPosition(Vec3(area.Centre()));
    auto& sprite = node.AddComponent<SpriteRenderer>();
    sprite.Set(&white, white.Name());
    sprite.size = area.Size();
    sprite.color = color;
    // Only unusual blends need a material. Boxes with the same blend share one, so a test that
    // changes properties must go through Properties() or OwnMaterial() to leave the others alone.
    if (blend != Blend::Normal) sprite.SetSharedMaterial(&Material::Plain(blend));
    return sprite;
  }

  // Declared before the atlas, which keeps a pointer to it: members are built in this order and
  // end in the reverse one.
  Texture white_texture{Image(1, 1, {})};
  Atlas white = [this] {
    // The name has to be set before the atlas is built, since Box looks the sprite up by it.
    white_texture.SetName("white");
    return Atlas(&white_texture, 1);
  }();
};

// The ground is (102, 102, 51). Half transparent red over it gives 0.5 * 255 + 0.5 * 102 = 178 in
// the red channel. Screen with half transparent white gives 1 - 0.5 * 0.6 = 0.7, again 178, and in
// blue 1 - 0.5 * 0.8 = 0.6, which is 153.
TEST_F(RendererTest, ColoursBlendAsOnPaper) {
  const struct {
    Blend blend;
    Color over;
    Rgba result;
  } cases[] = {{Blend::Normal, {1, 0, 0, 0.5f}, {178, 51, 25}},
               {Blend::Additive, {0.2f, 0, 0, 0.5f}, {127, 102, 51}},
               {Blend::Multiply, {0.5f, 1, 0, 1}, {51, 102, 0}},
               {Blend::Multiply, {0, 0, 0, 0.5f}, {51, 51, 25}},
               {Blend::Screen, {1, 1, 1, 0.5f}, {178, 178, 153}}};
  Box({0, 0, 64, 48}, {0.4f, 0.4f, 0.2f});
  for (const auto& [blend, over, result] : cases) {
    SpriteRenderer& box = Box({0, 0, 8, 8}, over, blend);
    EXPECT_THAT(Picture().At(4, 4), Near(result));
    // Without this the next case would blend with this box instead of with the plain ground.
    box.node().DestroyNow();
  }
}

// The size of a sprite counts without its margin. A frame 30 wide around x = 32 covers 17 to 47,
// and its shadow lies one pixel outside of that, at 16 and 47. The border of 3 is measured from
// the edge of the image, so it holds the shadow and both red pixels.
TEST_F(RendererTest, SlicedPicturesKeepTheirBordersAndShadow) {
  // A red frame of 2 pixels around green, with 1 pixel of blue shadow.
  Image image(8, 8, kBlue);
  for (int i = 1; i < 7; ++i) {
    // Pixels 1, 2, 5 and 6 are red in either direction, 3 and 4 are green, and the outermost ring
    // keeps the blue of the shadow.
    for (int j = 1; j < 7; ++j) image.At(i, j) = i < 3 || i > 4 || j < 3 || j > 4 ? kRed : kGreen;
  }
  Texture texture(std::move(image));
  const Atlas atlas(R"({"sprites": {"frame": {"unit": 1, "margin": 1, "border": [3, 3, 3, 3]},
                                    "plain": {"unit": 1, "margin": 1}}})",
                    "test", &texture);
  Node& node = world.NewNode("frame");
  node.SetPosition({kWidth / 2, kHeight / 2, 0});
  auto& frame = node.AddComponent<SpriteRenderer>();
  frame.Set(const_cast<Atlas*>(&atlas), "frame");
  frame.type = SpriteType::Sliced;
  frame.size = Vec2{30, 20};
  const Image picture = Picture();
  const std::pair<Vec2, Rgba> points[] = {{{15, 24}, kBlack}, {{16, 24}, kBlue},  {{17, 24}, kRed},
                                          {{18, 24}, kRed},   {{32, 24}, kGreen}, {{46, 24}, kRed},
                                          {{47, 24}, kBlue},  {{32, 13}, kBlue},  {{32, 15}, kRed}};
  for (const auto& [at, color] : points) {
    EXPECT_THAT(picture.At(static_cast<int>(at.x), static_cast<int>(at.y)), Near(color))
        << at.x << ", " << at.y;
  }

  // What is narrower than its borders, such as the start of a bar, stays within its box.
  frame.size = Vec2{1.6f, 20};
  const Image narrow = Picture();
  EXPECT_THAT(narrow.At(30, 24), Near(kBlack));
  EXPECT_THAT(narrow.At(31, 24), testing::Not(Near(kBlack)));

  // Without borders everything grows alike.
  frame.Set(const_cast<Atlas*>(&atlas), "plain");
  // The 6 pixels inside the margin grow to 24 units, a factor of 4, and the shadow grows with them
  // from 1 to 4. Blue therefore covers 16 to 20 and red 20 to 28.
  frame.size = Vec2{24, 18};
  const Image grown = Picture();
  EXPECT_THAT(grown.At(15, 24), Near(kBlack));
  EXPECT_THAT(grown.At(17, 24), Near(kBlue));
  EXPECT_THAT(grown.At(22, 24), Near(kRed));
}

// The bar covers 28 to 36, and its borders take 2 units on each side, so 4 units are left for a
// middle of 16 pixels. Cut, they show its first 4 pixels, which are all green. Squeezed, the point
// at 33.5 would show pixel 14 of the middle, which is blue.
TEST_F(RendererTest, ASlicedPictureIsCutRatherThanSqueezed) {
  // Squeezed, its middle of 16 pixels would mix with what lies beside it in the atlas.
  Image image(20, 4, kRed);
  for (int x = 2; x < 18; ++x) {
    for (int y = 0; y < 4; ++y) image.At(x, y) = x < 10 ? kGreen : kBlue;
  }
  Texture texture(std::move(image));
  const Atlas atlas(R"({"sprites": {"bar": {"unit": 1, "border": [0, 2, 0, 2]}}})", "test", &texture);
  Node& node = world.NewNode("bar");
  node.SetPosition({kWidth / 2, kHeight / 2, 0});
  auto& bar = node.AddComponent<SpriteRenderer>();
  bar.Set(const_cast<Atlas*>(&atlas), "bar");
  bar.type = SpriteType::Sliced;
  bar.size = Vec2{8, 4};
  const Image picture = Picture();
  for (const auto& [x, color] : {std::pair(29, kRed), {31, kGreen}, {33, kGreen}, {35, kRed}})
    EXPECT_THAT(picture.At(x, 24), Near(color)) << x;
}

// Both clips apply together: the inner one leaves x from 10 to 50 and y from 10 to 40, and the
// outer one ends at x = 30. The inner one is soft in y only, fading over 10 units from its edge,
// so its sides in x stay hard.
TEST_F(RendererTest, ClipRegionsCutAndFade) {
  Node& panel = world.NewNode("panel");
  DrawCall call(panel);
  call.texture = &white_texture;
  AddSprite(call.ChangeQuads(), white.Sprites()[0], {.box = {0, 0, 64, 48}});
  call.clip = {&panel, {10, 10, 40, 30}, {0, 10}};
  call.outer_clip = {&panel, {0, 0, 30, 48}, {}};
  const Image picture = Picture();
  EXPECT_THAT(picture.At(8, 25), Near(kBlack));
  EXPECT_THAT(picture.At(12, 25), Near(Rgba()));
  EXPECT_THAT(picture.At(31, 25), Near(kBlack));
  EXPECT_NEAR(picture.At(20, 15).r, 140, 3);  // 5.5 of 10 above the edge
  call.outer_clip.region.width = 30.7f;
  // The centre of pixel 30 lies at 30.5, inside of 30.7, so the pixel is drawn in full and not at
  // a part of its strength.
  EXPECT_THAT(Picture().At(30, 25), Near(Rgba())) << "a hard edge cuts through a pixel";
  // A clip region is given in the space of its node. It moves along with the panel and now begins
  // at x = 30, which leaves pixel 12 outside.
  panel.SetPosition({20, 0, 0});
  EXPECT_THAT(Picture().At(12, 25), Near(kBlack));
}

// Properties of the sprite and of its own material work together: the half alpha set on the box
// still holds once the material cuts it to an area. A property that the shader does not know
// changes nothing and is not an error.
TEST_F(RendererTest, MaterialsServeTheGamesProperties) {
  SpriteRenderer& box = Box({0, 0, 20, 20}, {1, 0, 0});
  box.Properties().Set("_IsGray", 2.0f);
  EXPECT_THAT(Picture().At(5, 5), Near(kGreyRed));
  box.Properties().Set("_IsGray", 0.0f);
  box.Properties().Set("_Alpha", 0.5f);
  box.Properties().Set("_Unknown", 7.0f);
  EXPECT_THAT(Picture().At(5, 5), Near(Rgba(127, 0, 0)));
  // The area reaches from x = 0 to 10, so pixel 5 keeps its colour while pixel 15, still within
  // the box of 20, goes black.
  box.OwnMaterial().Properties().Set("_Area", Vec4{0, 0, 10, 48});
  EXPECT_THAT(Picture().At(5, 5), Near(Rgba(127, 0, 0)));
  EXPECT_THAT(Picture().At(15, 5), Near(kBlack));

  LoggedLines log;
  // A wrong shader name must neither lose the picture nor fill the log: the box looks as before
  // and there is a single line, although it was drawn after that.
  box.OwnMaterial().SetShader("Missing");
  EXPECT_THAT(Picture().At(5, 5), Near(Rgba(127, 0, 0)));
  EXPECT_THAT(log.Take(), ElementsAre("there is no shader Missing"));
}

// Grey can also come from the corners instead of a property. It has to work both when the material
// has properties of its own and after they are cleared, as the material may be drawn in another
// way in each case.
TEST_F(RendererTest, CornersLoseTheirColourWithEveryMaterial) {
  DrawCall call(world.NewNode("panel"));
  call.texture = &white_texture;
  Material material;
  call.material = &material;
  AddSprite(call.ChangeQuads(), white.Sprites()[0],
            {.box = {0, 0, 9, 9}, .top = {1, 0, 0}, .bottom = {1, 0, 0}});
  EXPECT_THAT(Picture().At(5, 5), Near(kRed));
  material.Properties().Set("_Alpha", 1.0f);
  for (Vertex& vertex : call.ChangeQuads()) vertex.grey = 255;
  EXPECT_THAT(Picture().At(5, 5), Near(kGreyRed));
  material.Properties().Clear();
  EXPECT_THAT(Picture().At(5, 5), Near(kGreyRed));
}

// The second position is off by a fraction of a pixel in both directions and must round to the
// same whole pixel as the first. The pictures are compared exactly, since any blending between
// pixels would soften the stems.
TEST_F(RendererTest, SharpTextLooksTheSameWhereverItStands) {
  const auto font = Font::Read(R"({"faces": ["Cabin-Bold.ttf"]})", "bold", ReadFont);
  TextStyle style;
  style.font = font.get();
  TextLayout text;
  text.Set("Hill", style);
  Node& panel = world.NewNode("panel");
  DrawCall call(panel);
  call.texture = text.GetTexture();
  text.AddQuads(call.ChangeQuads());
  panel.SetPosition({10, 40, 0});
  const Image exact = Picture();
  int covered = 0;
  // Only fully covered pixels count. Text that stood between pixels would show fewer of them and
  // more in half tones.
  for (const Rgba& pixel : exact.pixels) covered += pixel.r == 255;
  EXPECT_GT(covered, 40);  // stems fill whole pixels
  panel.SetPosition({10.3f, 39.8f, 0});
  EXPECT_EQ(Picture().pixels, exact.pixels);
}

// Layouts share one glyph texture. When it is full, GlyphVersion changes and quads made earlier
// may point at the wrong places, so whoever keeps quads has to make them again, as is done here
// with the same layout.
TEST_F(RendererTest, LettersSurviveAFullTexture) {
  const auto font = Font::Read(R"({"faces": ["Cabin-Bold.ttf"]})", "bold", ReadFont);
  TextStyle style;
  style.font = font.get();
  TextLayout text;
  text.Set("Hill", style);
  DrawCall call(world.NewNode("panel"));
  call.space->SetPosition({10, 40, 0});
  call.texture = text.GetTexture();
  text.AddQuads(call.ChangeQuads());
  const Image before = Picture();

  const uint32_t version = TextLayout::GlyphVersion();
  TextLayout large;
  Quads quads;
  // Each new size needs its own glyphs, so the texture must fill up at some point. The loop ends
  // with the first size that changes the version.
  for (style.size = 100; TextLayout::GlyphVersion() == version; ++style.size) {
    large.Set("ABCDEFGHIJKLMNOPQRSTUVWXYZ", style);
    large.AddQuads(quads);
  }
  call.ChangeQuads().clear();
  text.AddQuads(call.ChangeQuads());
  EXPECT_EQ(Picture().pixels, before.pixels);
}

// The boxes overlap and are half transparent, so their order matters, yet sharing one atlas and
// one blend must be enough to join all 2000.
TEST_F(RendererTest, ManySpritesOfOneAtlasNeedOneCall) {
  for (int i = 0; i < 2000; ++i) Box({float(i % 60), float(i % 40), 4, 4}, {1, 1, 1, 0.5f});
  renderer->Draw();
  EXPECT_EQ(renderer->DrawCallsOfLastFrame(), 1);
}

// Covers sprites, a draw call and particles at once. The frames before the count let lists and
// buffers reach their final size, and three seconds of sparks are part of that. After this a
// single allocation in ten frames fails the test.
TEST_F(RendererTest, ASteadyFrameAllocatesNothing) {
  for (int i = 0; i < 50; ++i) Box({float(i), 10, 4, 4}, {});
  DrawCall call(world.NewNode("panel"));
  call.texture = &white_texture;
  AddSprite(call.ChangeQuads(), white.Sprites()[0], {.box = {0, 0, 9, 9}});
  auto& sparks = world.NewNode("sparks").AddComponent<ParticleSystem>();
  sparks.atlas = &white;
  sparks.rate = 100;
  const auto frame = [&] {
    world.Frame(1 / 30.0);
    renderer->Draw();
  };
  for (int i = 0; i < 90; ++i) frame();  // until the ground has settled
  const size_t before = Allocations();
  for (int i = 0; i < 10; ++i) frame();
  EXPECT_EQ(Allocations(), before);
}

// What the window holds, drawn piece by piece, must equal a picture that is drawn at once, with and without a
// graphics card.
class ChangesTest : public RendererTest, public testing::WithParamInterface<bool> {};
// The whole list runs twice, with false and with true. Only the second run calls
// AssumeGraphicsCard, and it does so before anything is drawn.
INSTANTIATE_TEST_SUITE_P(Drawn, ChangesTest, testing::Bool());

// Every change builds on the state that the ones before it left, so their order is part of the
// test: "corners below a clip", for instance, needs the clip set by "clipped". New changes are
// best added where they do not disturb such pairs.
TEST_P(ChangesTest, OnlyTheyAreDrawnAnew) {
  if (GetParam()) renderer->AssumeGraphicsCard();
  Box({0, 0, kWidth, kHeight}, {0.2f, 0.3f, 0.4f});
  SpriteRenderer& box = Box({4, 4, 8, 8}, {1, 0, 0, 0.5f});
  Box({40, 4, 8, 8}, {0, 1, 0}, Blend::Additive);
  Mesh mesh;
  const auto triangle = [](float x) {
    return std::vector<Vertex>{{{x, 20, 0}, {}}, {{x, 30, 0}, {}}, {{x + 9, 20, 0}, {}}};
  };
  mesh.Set(triangle(4), {0, 1, 2});
  auto& ground = world.NewNode("ground").AddComponent<MeshRenderer>();
  ground.mesh = &mesh;
  ground.texture = &white_texture;
  Texture texture(Image(2, 2, kBlue));
  Node& panel = world.NewNode("panel");
  Node& tilted = world.NewNode("tilted");
  DrawCall call(panel);
  call.texture = &texture;
  AddSprite(call.ChangeQuads(), white.Sprites()[0], {.box = {50, 30, 6, 6}});
  auto above = std::make_unique<DrawCall>(panel);
  above->texture = &white_texture;
  AddSprite(above->ChangeQuads(), white.Sprites()[0], {.box = {20, 30, 9, 9}});
  // Both calls share one queue and one space, so the material and texture of one can change, or
  // the other can vanish, while its neighbour must stay as it is.
  call.render_queue = above->render_queue = kUsualQueue + 2;  // over the sprites
  Material material;
  call.material = &material;

  // Gives let_ground_settle something to move, so that frames are really drawn while the rest of
  // the scene stands still.
  SpriteRenderer& restless = Box({50, 40, 3, 3}, {1, 1, 1, 0.5f});
  Image shades(2, 1, {255, 200, 150});
  // One half of the light has no alpha. With Multiply it must leave the picture below unchanged
  // instead of blackening it.
  shades.At(1, 0) = {0, 0, 0, 0};
  Texture light_texture(std::move(shades));
  Material light_material("Sprite", Blend::Multiply);
  DrawCall light(panel);  // over everything
  light.texture = &light_texture;
  light.material = &light_material;
  light.render_queue = kUsualQueue + 4;
  AddSprite(light.ChangeQuads(), white.Sprites()[0], {.box = {-5, 5, 50, 40}});
  const auto let_ground_settle = [&] {
    for (int i = 0; i < 70; ++i) {
      // The box swaps between x = 50 and 51, so each of the 70 frames differs from the one before
      // in this small place only.
      restless.node().SetPosition({50 + static_cast<float>(i % 2), 40, 0});
      renderer->Draw();
    }
  };

  // Each entry has a name, which is printed on failure, and a step that is run just before a frame
  // is drawn. The first changes nothing, so that the scene as built is compared as well.
  const std::pair<const char*, std::function<void()>> changes[] = {
      {"first", [] {}},
      {"over a ground that stands still",
       [&] {
         let_ground_settle();
         Box({10, 12, 30, 2}, {1, 1, 1, 0.5f});
         Box({24, 2, 2, 30}, {1, 1, 1, 0.5f});
       }},
      {"moved",
       [&] {
         box.node().SetPosition({20, 10, 0});
       }},
      {"coloured",
       [&] {
         box.color = Color{0, 0, 1, 0.5f};
       }},
      {"corners", [&] { call.ChangeQuads()[2].position.x = 62; }},
      {"space",
       [&] {
         panel.SetPosition({-3, 2, 0});
       }},
      {"texture", [&] { texture.Write(Image(2, 2, kRed)); }},
      {"clipped",
       [&] {
         call.clip = {&panel, {50, 30, 3, 3}, {}};
       }},
      {"corners below a clip", [&] { call.ChangeQuads()[2].position.x = 60; }},
      {"a clip that is turned",
       [&] {
         // A turned clip is no upright rectangle on the screen, so what it leaves visible cannot
         // be described by two corners alone.
         tilted.SetPosition({52, 32, 0});
         tilted.SetAngles({0, 0, 30});
         call.clip = {&tilted, {-2, -2, 4, 4}, {}};
       }},
      {"blend", [&] { material.SetBlend(Blend::Additive); }},
      {"property", [&] { material.Properties().Set("_Alpha", 0.5f); }},
      {"property again", [&] { material.Properties().Set("_Alpha", 0.2f); }},
      {"mesh",
       [&] {
         mesh.Set(triangle(20), {0, 1, 2});
       }},
      {"gone", [&] { above.reset(); }},
      {"new",
       [&] {
         Box({30, 30, 5, 5}, {1, 1, 0});
       }},
      {"screenshot between",
       [&] {
         // The screenshot is taken after the texture has changed but before the window is drawn.
         // It must not use up the change, or the window would go on showing the old texture.
         texture.Write(Image(2, 2, kGreen));
         renderer->ReadScreen();
       }},
      {"more places than are kept apart",
       [&] {
         // Twenty-four small boxes in a grid of 6 by 4, each 11 units from the next across and 13
         // up, so that no few rectangles fit them closely.
         for (int i = 0; i < 24; ++i) Box({float(i % 6 * 11), float(i / 6 * 13), 2, 2}, {1, 1, 1});
       }},
      {"hidden", [&] { box.node().SetActive(false); }},
      {"camera",
       [&] {
         camera->node().SetPosition({30, 20, -10});
       }},
      {"a fade over what has just begun to stand still",
       [&] {
         SpriteRenderer& cover = Box({0, 0, kWidth, kHeight}, {});
         // The cover darkens over five frames without a comparison in between. An error that
         // builds up from frame to frame therefore shows in the comparison afterwards.
         for (int i = 1; i < 6; ++i) {
           cover.color = Color{0, 0, 0, 0.1f * static_cast<float>(i)};
           renderer->Draw();
         }
       }},
      {"many below what lies over everything",
       [&] {
         // The blends alternate, so neighbouring boxes cannot share a call, and all of them lie
         // below the light, which has to be laid over them again.
         for (int i = 0; i < 20; ++i)
           Box({float(i * 3), 20, 2, 9}, {1, 0, 1}, i % 2 ? Blend::Additive : Blend::Normal);
       }},
      {"background",
       [&] {
         let_ground_settle();
         camera->clears = true;
       }},
      {"everything",
       [&] {
         Box({0, 0, kWidth, kHeight}, {0.5f, 0.5f, 0.5f, 0.5f});
       }},
      {"little after everything", [&] { panel.SetPosition({}); }}};
  for (const auto& [change, apply] : changes) {
    apply();
    renderer->Draw();
    Image shown(kWidth, kHeight);
    // Reads what the frame has left in the window itself. ReadScreen then supplies the picture
    // that it should equal.
    glReadPixels(0, 0, kWidth, kHeight, GL_RGBA, GL_UNSIGNED_BYTE, shown.pixels.data());
    for (Rgba& pixel : shown.pixels) pixel.a = 255;
    const auto alike = [](Rgba a, Rgba b) {  // but for rounding
      return std::abs(a.r - b.r) <= 1 && std::abs(a.g - b.g) <= 1 && std::abs(a.b - b.b) <= 1;
    };
    EXPECT_TRUE(std::ranges::equal(shown.pixels, renderer->ReadScreen().pixels, alike)) << change;
  }
  material.Properties().Clear();
  renderer->Draw();
  // The first frame takes up the cleared properties, and only the second has nothing new to show.
  // ShowAnew then forces a full frame although nothing in the scene has changed.
  renderer->Draw();
  EXPECT_EQ(renderer->DrawCallsOfLastFrame(), 0);
  renderer->ShowAnew();
  renderer->Draw();
  EXPECT_GT(renderer->DrawCallsOfLastFrame(), 0);
}

// The city has a camera of its own below that of the UI, where a sheet shows a still over the full
// window. While the sheet is opaque and covers everything, changes of the city must cost no call.
// As soon as it turns transparent or leaves a gap, the city has to be drawn again with its present
// colour.
TEST_F(RendererTest, WhatTheStillBehindAPopUpHidesIsNotDrawn) {
  SpriteRenderer& city = Box({0, 0, kWidth, kHeight}, {1, 0, 0});
  city.node().SetLayer(world.LayerByName("City"));
  camera->layers = std::vector<std::string>{"City"};
  Node& eye = world.NewNode("eye");
  eye.SetPosition(camera->node().Position());
  auto& above = eye.AddComponent<Camera>();
  above.orthographic = true;
  above.size = kHeight / 2.0f;
  above.depth = 1;
  above.layers = std::vector<std::string>{"UI"};
  const auto still = renderer->BlurredStill();
  Node& ui = world.NewNode("ui");
  ui.SetLayer(world.LayerByName("UI"));
  DrawCall sheet(ui);
  sheet.texture = still.get();
  AddSprite(sheet.ChangeQuads(), white.Sprites()[0], {.box = {0, 0, kWidth, kHeight}});
  const auto calls_for = [&](Color color) {
    city.color = color;
    renderer->Draw();
    return renderer->DrawCallsOfLastFrame();
  };
  // This frame still draws, since the sheet is new. Only the next one can show that a change
  // behind it costs nothing.
  calls_for({0, 1, 0});
  EXPECT_EQ(calls_for({0, 0, 1}), 0);
  // The still was taken while the city was red and keeps that colour whatever the city does later.
  EXPECT_THAT(Picture().At(5, 5), Near(kRed));

  // An alpha of 51 is one fifth, so a fifth of the red still and four fifths of the green city
  // make (51, 204, 0).
  for (Vertex& corner : sheet.ChangeQuads()) corner.color.a = 51;  // it leaves
  EXPECT_GT(calls_for({0, 1, 0}), 0);
  EXPECT_THAT(Picture().At(5, 5), Near(Rgba(51, 204, 0)));
  for (Vertex& corner : sheet.ChangeQuads()) corner.color.a = 255;
  // Moved by one unit, the sheet no longer covers the first column of pixels, and that alone makes
  // the city visible. The call after this draws because of the move, so the one after that is the
  // one that counts.
  ui.SetPosition({1, 0, 0});  // and the window is wider
  calls_for({0, 0, 1});
  EXPECT_GT(calls_for({0, 1, 0}), 0);
  EXPECT_THAT(Picture().At(0, 5), Near(kGreen));
}

// The clip belongs to the list and stays in place while the cell moves. The quad at 30 to 39 stays
// outside of it in all three frames, though each frame brings a change. Moved by -30 in both
// directions it lies at 0 to 9 and needs its one call.
TEST_F(RendererTest, WhatAClipHidesIsNotDrawn) {
  Node& list = world.NewNode("list");
  DrawCall call(world.NewNode("cell", &list));
  call.texture = &white_texture;
  call.clip = {&list, {0, 0, 10, 10}, {}};
  AddSprite(call.ChangeQuads(), white.Sprites()[0], {.box = {30, 30, 9, 9}});
  for (int i = 0; i < 3; ++i) {
    call.space->SetPosition({static_cast<float>(i), 0, 0});
    renderer->Draw();
  }
  EXPECT_EQ(renderer->DrawCallsOfLastFrame(), 0);
  call.space->SetPosition({-30, -30, 0});
  renderer->Draw();
  EXPECT_EQ(renderer->DrawCallsOfLastFrame(), 1);
}

// While a token from Hold is kept, frames draw nothing even if the scene changes. The hold is
// limited, so that a forgotten token cannot freeze the window: after just over a second the frame
// is drawn although the token still exists.
TEST_F(RendererTest, AKeptPictureStaysForASecondAtMost) {
  const auto draws = [this](Vec2 place) {
    // Each call adds a box at a new place, so there is always something to draw and a result of
    // false can only come from the hold.
    Box({place.x, place.y, 5, 5}, {1, 0, 0, 1});
    renderer->Draw();
    return renderer->DrawCallsOfLastFrame() > 0;
  };
  EXPECT_TRUE(draws({0, 0}));
  Blocker::Token kept = renderer->picture.Hold();
  EXPECT_FALSE(draws({10, 0}));
  kept = nullptr;
  EXPECT_TRUE(draws({20, 0}));
  kept = renderer->picture.Hold();
  EXPECT_FALSE(draws({30, 0}));
  std::this_thread::sleep_for(std::chrono::milliseconds(1010));
  EXPECT_TRUE(draws({40, 0}));
}

// A new context knows none of the old textures and buffers. Sprites, a mesh and a draw call each
// have to be uploaded again from what the program keeps, and the result must match to the pixel.
TEST_F(RendererTest, EverythingComesBackInANewContext) {
  Box({0, 0, 20, 20}, {1, 0, 0});
  Mesh mesh;
  mesh.Set({{{30, 0, 0}, {}}, {{30, 40, 0}, {}}, {{60, 0, 0}, {}}}, {0, 1, 2});
  auto& ground = world.NewNode("ground").AddComponent<MeshRenderer>();
  ground.mesh = &mesh;
  ground.texture = &white_texture;
  DrawCall call(world.NewNode("panel"));
  call.texture = &white_texture;
  AddSprite(call.ChangeQuads(), white.Sprites()[0], {.box = {0, 30, 9, 9}});
  const Image before = Picture();
  EXPECT_THAT(before.At(32, 5), Near(Rgba()));
  SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
  SDL_GL_CreateContext(window);
  // Comes after the new context exists, as the renderer needs a current one to build its things
  // anew.
  renderer->ContextLost();
  EXPECT_EQ(Picture().pixels, before.pixels);
}

// Tells the levels of a streamed texture apart by colour and by memory. Load replaces the texture
// and its atlas, DrawAt picks a size and thereby the level needed, and ComesTo keeps drawing until
// background work shows its effect.
class StreamedTextureTest : public RendererTest {
 protected:
  static constexpr int kSide = 256;
  static constexpr int64_t kTopLevel = kSide * kSide * 4;

  // Only the top level has these stripes; the others are purple.
  static std::string Stripes() {
    Image image(kSide, kSide);
    // The width is even, so each row begins with the same colour and the stripes are columns: even
    // ones blue, odd ones red. Halving mixes one of each into (128, 0, 128).
    for (size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = i % 2 ? kRed : kBlue;
    return image.WritePng();
  }
  void Load(std::string png) {
    file = png;
    // The texture starts from the given bytes, and the callback supplies the file again when it is
    // needed later. It reads the member, so a test can empty that to make the file vanish.
    texture.emplace(StreamedTexture::Start(
        png, [this] { return file; }, true));
    texture->SetName("stripes");
    atlas.emplace(&*texture, 1);
  }
  Rgba DrawAt(float scale) {
    // The sprite's centre stays at the origin at every size, so the pixel read at (1, 1) lies near
    // the middle of the texture. At full scale that is column 129, an odd one and so red.
    if (!sprite) sprite = &Box({0, 0, 0, 0}, {1, 1, 1});
    sprite->Set(&*atlas, "stripes");
    sprite->size = Vec2{kSide * scale, kSide * scale};
    return Picture().At(1, 1);
  }
  void DrawFrames(int count) {
    while (count--) renderer->Draw();
  }
  bool ComesTo(std::function<bool()> wanted) {
    // Waits up to about ten seconds and checks before each pause. When it succeeds after waiting,
    // the last frame drawn is the one that fulfilled the condition, which some tests rely on when
    // they ask for its draw calls.
    for (int i = 0; i < 2000 && !wanted(); ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(5));
      renderer->Draw();
    }
    return wanted();
  }
  // All smaller levels together take about a third of the top level, 87380 bytes against 262144.
  // More than the top level alone can therefore only be reached with it.
  bool HasTopLevel() const { return TextureBytes() - before > kTopLevel; }

  const int64_t before = TextureBytes();
  std::string file;
  std::optional<StreamedTexture> texture;
  std::optional<Atlas> atlas;
  SpriteRenderer* sprite = nullptr;
};

// The larger size is asked for right after the first frame, and the sharp level has to be there in
// that same frame, without a moment of purple.
TEST_F(StreamedTextureTest, TheTopLevelComesAtOnceWhileASpriteGrowsIntoView) {
  Load(Stripes());
  EXPECT_THAT(DrawAt(0.25f), Near(Rgba(128, 0, 128)));
  EXPECT_FALSE(HasTopLevel());
  EXPECT_THAT(DrawAt(1), Near(kRed));
  EXPECT_TRUE(HasTopLevel());
}

// After 30 frames the sharp level is no longer at hand and takes a while to come. Nothing in the
// scene changes when it arrives, so the renderer has to notice the texture itself and draw the
// frame again.
TEST_F(StreamedTextureTest, LaterItIsDecodedAnewAndAStillFrameShowsIt) {
  Load(Stripes());
  DrawAt(0.25f);
  DrawFrames(30);
  DrawAt(1);
  ASSERT_TRUE(ComesTo([this] { return HasTopLevel(); }));
  EXPECT_GT(renderer->DrawCallsOfLastFrame(), 0);
  EXPECT_THAT(Picture().At(1, 1), Near(kRed));

  SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
  SDL_GL_CreateContext(window);
  renderer->ContextLost();
  EXPECT_THAT(Picture().At(1, 1), Near(kRed));
}

// With no sprite to go by, the first 30 frames cannot know the size that will be needed. Once it
// is drawn at a quarter, the top level is given back.
TEST_F(StreamedTextureTest, WhatWasUploadedAheadShrinksToItsUse) {
  Load(Stripes());
  DrawFrames(30);
  DrawAt(0.25f);
  EXPECT_TRUE(ComesTo([this] { return !HasTopLevel(); }));
  EXPECT_THAT(Picture().At(1, 1), Near(Rgba(128, 0, 128)));
}

TEST_F(StreamedTextureTest, WhatWillBeSmallIsUploadedSo) {
  Load(Stripes());
  texture->ExpectScale(0.5f);
  DrawFrames(30);
  EXPECT_FALSE(HasTopLevel());
}

// UploadAhead must report that it is done although the sharper level can never come. The texture
// keeps the levels that it has, and the loss is logged once, however often it is asked for again.
TEST_F(StreamedTextureTest, OneWhoseFileIsGoneStaysAsItIs) {
  Load(Stripes());
  DrawAt(0.25f);
  DrawFrames(30);
  file.clear();
  LoggedLines log;
  DrawAt(1);
  EXPECT_TRUE(ComesTo([this] { return texture->UploadAhead(2); })) << "a fight would wait for ever";
  DrawFrames(30);
  EXPECT_THAT(DrawAt(1), Near(Rgba(128, 0, 128)));
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("file is gone")));
}

TEST_F(StreamedTextureTest, ALoadUploadsItForItsUse) {
  Load(Stripes());
  ASSERT_TRUE(ComesTo([this] { return texture->UploadAhead(0.5f); }));
  EXPECT_FALSE(HasTopLevel());
  ASSERT_TRUE(ComesTo([this] { return texture->UploadAhead(2); }));
  EXPECT_TRUE(HasTopLevel());
}

// A deadline that has already passed leaves the large picture unfinished. Later calls get four
// milliseconds each and complete it bit by bit, without any sprite that shows it.
TEST_F(StreamedTextureTest, ALoadUploadsWhatIsNotDrawnYet) {
  AwaitPictures(true);
  Load(Image(2048, 1024, kRed).WritePng());
  EXPECT_FALSE(BringPictures(DeviceSeconds()));
  EXPECT_TRUE(ComesTo([] { return BringPictures(DeviceSeconds() + 0.004); }));
  EXPECT_THAT(DrawAt(1), Near(kRed));
}

// The picture is too large to bring its top level within one frame. The first frame at the larger
// size still uses the bytes of the smaller levels, and the rest follows later.
TEST_F(StreamedTextureTest, ALargeOneIsDrawnWhileItsTopLevelIsOnItsWay) {
  Load(Image(2048, 1024, kRed).WritePng());
  EXPECT_THAT(DrawAt(1), Near(kRed));
  const int64_t half = TextureBytes();
  EXPECT_THAT(DrawAt(4), Near(kRed));
  EXPECT_EQ(TextureBytes(), half);
  EXPECT_TRUE(ComesTo([half] { return TextureBytes() > half; }));
  EXPECT_THAT(DrawAt(4), Near(kRed));
}

// Once no sprite shows it, all of its memory is freed, not only the top level. A load must not
// count it as missing, and when the sprite returns the picture has to be right in the very next
// frame.
TEST_F(StreamedTextureTest, WhatIsNoLongerDrawnLeavesAndComesBack) {
  Load(Stripes());
  DrawAt(1);
  StreamedTexture::LeaveAll();
  sprite->SetEnabled(false);
  EXPECT_TRUE(ComesTo([this] { return TextureBytes() == before; }));
  EXPECT_TRUE(BringPictures(DeviceSeconds())) << "a load would wait for it";
  sprite->SetEnabled(true);
  EXPECT_THAT(Picture().At(1, 1), Near(kRed));
}

// Several frames at two sizes ask for the texture, but only the first failure is logged. After
// that the placeholder stands in for it.
TEST_F(StreamedTextureTest, ABrokenFileIsLoggedOnce) {
  LoggedLines log;
  Load(Stripes().substr(0, 100));
  DrawAt(0.25f);
  DrawFrames(30);
  DrawAt(1);
  EXPECT_TRUE(texture->IsPlaceholder());
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("stripes")));
}

// Five pixels become two, taken from the pairs at the ends, and the green one in the middle is
// left out. Pairs counted from the left would mix green into the second pixel and lose the last
// one.
TEST(MipLevels, AnOddSideKeepsBothItsEnds) {
  Image row(5, 1, kGreen);
  row.At(0, 0) = row.At(1, 0) = kRed;
  row.At(3, 0) = row.At(4, 0) = kBlue;
  EXPECT_THAT(Halved(row).pixels, ElementsAre(kRed, kBlue));
  EXPECT_THAT(Halved(Halved(row)).pixels, ElementsAre(Rgba(128, 0, 128)));
}

// The texture goes first and the atlas after it, while a sprite and a draw call still refer to
// them. Both have to turn black without a line in the log, as unloading is a normal event.
TEST_F(RendererTest, AnUnloadedAssetShowsNothing) {
  auto texture = std::make_unique<Texture>(Image(1, 1, {}));
  auto atlas = std::make_unique<Atlas>(R"({"sprites": {"dot": {}}})", "test", texture.get());
  Box({0, 0, 32, 48}, {}).Set(atlas.get(), "dot");
  DrawCall call(world.NewNode("panel"));
  call.texture = texture.get();
  AddSprite(call.ChangeQuads(), atlas->Get("dot"), {.box = {32, 0, 32, 48}});
  const Image before = Picture();
  EXPECT_THAT(before.At(5, 5), Near(Rgba()));
  EXPECT_THAT(before.At(50, 5), Near(Rgba()));

  LoggedLines log;
  texture.reset();
  const Image after = Picture();
  EXPECT_THAT(after.At(5, 5), Near(kBlack));
  EXPECT_THAT(after.At(50, 5), Near(kBlack));
  atlas.reset();
  EXPECT_THAT(Picture().At(5, 5), Near(kBlack));
  EXPECT_THAT(log.Take(), IsEmpty());
}

// The first camera fills x from 0 to 32 and the second from 16 to 48, so they overlap at pixel 20,
// where the greater depth wins. Pixel 60 belongs to neither and stays black.
TEST_F(RendererTest, CamerasDrawInOrderIntoTheirPart) {
  Box({0, 0, 64, 48}, {1, 0, 0});
  camera->viewportSize = Vec2{0.5f, 1};
  auto& second = world.NewNode("second").AddComponent<Camera>();
  second.clears = true;
  second.background = Color{0, 0, 1};
  second.viewportCorner = Vec2{0.25f, 0};
  second.viewportSize = Vec2{0.5f, 1};
  // No box is on this layer, so the second camera shows its blue background only.
  second.layers.push_back("Nothing");
  second.node().SetLayer(world.LayerByName("Nothing"));
  second.depth = 1;
  Image picture = Picture();
  EXPECT_THAT(picture.At(10, 20), Near(kRed));
  EXPECT_THAT(picture.At(20, 20), Near(kBlue));
  EXPECT_THAT(picture.At(60, 20), Near(kBlack));
  second.depth = -1;
  EXPECT_THAT(Picture().At(20, 20), Near(kRed));

  RenderTarget target(8, 8);
  // With a target the camera leaves the window, so pixel 40 turns black. Its viewport now counts
  // in the target, where it covers x from 2 to 6.
  second.target = &target;
  EXPECT_THAT(Picture().At(40, 20), Near(kBlack));
  EXPECT_THAT(target.Read().At(4, 4), Near(kBlue));
}

// Copies the finished picture through a material that turns it grey. A filter gets both targets
// from the renderer and has to fill the second one.
class GreyFilter : public CameraFilter {
 public:
  void Apply(Renderer& renderer, RenderTarget& from, RenderTarget& to) override {
    Material grey;
    grey.Properties().Set("_IsGray", 1.0f);
    renderer.Blit(from, to, grey);
  }
};

TEST_F(RendererTest, FiltersChangeTheWholePicture) {
  Box({0, 0, 32, 48}, {1, 0, 0});
  camera->node().AddComponent<GreyFilter>();
  EXPECT_THAT(Picture().At(5, 5), Near(kGreyRed));
}

// The still has a quarter of the window's width, so the edge at x = 32 falls between its pixels 7
// and 8. The blur must carry some white across it but not as far as pixel 14.
TEST_F(RendererTest, ABlurredStillIsSmallAndSoft) {
  Box({0, 0, 32, 48}, {});
  const Image still = renderer->BlurredStill(1)->Read();
  EXPECT_EQ(still.width, kWidth / 4);
  EXPECT_THAT(still.At(1, 5), Near(Rgba()));
  EXPECT_GT(still.At(7, 5).r, still.At(8, 5).r);
  EXPECT_GT(still.At(8, 5).r, 20);
  EXPECT_THAT(still.At(14, 5), Near(kBlack));
}

TEST(Pictures, SurviveAPngFile) {
  Image image(3, 2);
  image.At(0, 0) = {10, 20, 30};
  image.At(2, 1) = {64, 32, 0, 128};
  const std::string bytes = image.WritePng();
  const Image back = Image::ReadPng(bytes);
  EXPECT_EQ(back.width, 3);
  EXPECT_EQ(back.pixels, image.pixels);
  // Columns go from 0 to 2, so 3 is the first one outside. It throws instead of reading the next
  // row.
  EXPECT_THROW(back.At(3, 0), GameError);

  LoggedLines log;
  // A torn file gives the placeholder and not null, so callers can go on drawing.
  const auto torn = Texture::FromPng(bytes.substr(0, 40), "torn.png");
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("picture torn.png: ")));
  EXPECT_EQ(torn->Read().pixels, Texture::Placeholder().Read().pixels);
}

// Entries fail one by one. The rect of "far" would reach from 8 to 12 in a texture 10 wide and is
// refused, while "good" remains usable.
TEST(Pictures, ABrokenAtlasKeepsItsSoundPictures) {
  Texture texture(Image(10, 10));
  LoggedLines log;
  const Atlas atlas(R"({"sprites": {"good": {"rect": [0, 2, 4, 4]}, "far": {"rect": [8, 0, 4, 4]},
                                    "odd": {"blend": "burn"}}})",
                    "ui", &texture);
  EXPECT_THAT(log.Take(),
              ElementsAre("atlas ui, far: rect outside of the texture", "atlas ui, odd: unknown blend burn"));
  // Without a "unit" two pixels make one unit, so 4 pixels give 2.
  EXPECT_EQ(atlas.Get("good").size, Vec2(2, 2));
  // The file counts rows from the top, the texture from the bottom: (10 - 2 - 4) / 10 = 0.4.
  EXPECT_EQ(atlas.Get("good").uv, (Rect{0, 0.4f, 0.4f, 0.4f}));
  EXPECT_EQ(atlas.Find("far"), nullptr);
  EXPECT_EQ(atlas.Get("far").texture, &Texture::Placeholder());
  // Asked for a second time, it must not be logged again. Find, unlike Get, returns null without a
  // word.
  atlas.Get("far");
  EXPECT_THAT(log.Take(), ElementsAre("atlas ui has no picture far"));
}

// The window is much taller than the screen, which leaves room for the wall above and below. The
// colour changes twice for each way of drawing, and the wall has to remain whole as the picture
// beside it changes.
TEST(SurroundTest, TheWallFillsWhatTheScreenLeavesOfTheWindow) {
  constexpr int kSide = 40, kHeight = 80;
  SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SDL_InitSubSystem(SDL_INIT_VIDEO);
  SDL_Window* window = SDL_CreateWindow("", 0, 0, kSide, kHeight, Renderer::PrepareWindow());
  {
    World world;
    Renderer renderer(window);
    Image blue(2, 2);
    std::ranges::fill(blue.pixels, kBlue);
    Texture wall(std::move(blue));
    wall.SetRepeat(Texture::Repeat::Both);
    MainSurround().wall = &wall;
    Camera& camera = world.NewNode("camera").AddComponent<Camera>();
    camera.clears = true;
    // The processor comes first, because nothing here switches the renderer back once a graphics
    // card is assumed.
    for (const bool by_processor : {true, false}) {
      if (!by_processor) renderer.AssumeGraphicsCard();
      for (const auto& [background, seen] : {std::pair(Color{1, 0, 0}, kRed), {Color{0, 1, 0}, kGreen}}) {
        camera.background = background;
        renderer.Draw();
        const auto pixel = [](int x, int y) {
          Rgba color;
          glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &color);
          return color;
        };
        EXPECT_THAT(pixel(20, 40), Near(seen));
        EXPECT_THAT(pixel(0, 25), Near(seen));
        EXPECT_THAT(pixel(39, 55), Near(seen));
        EXPECT_THAT(pixel(20, 22), Near(kBlue));
        EXPECT_THAT(pixel(20, 79), Near(kBlue));
      }
    }
  }
  // The inner block has ended by now, so the renderer is gone before its window.
  SDL_DestroyWindow(window);
  // These two are shared by the whole program. The surround would keep pointing at a wall that has
  // ended, and later tests would start with the screen of this window.
  MainSurround() = {};
  MainScreen() = {};
}

}  // namespace
}  // namespace game
