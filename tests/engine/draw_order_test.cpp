/*
 * Checks in which order a camera draws things and how it turns points of the world into points of
 * the screen. The order tests mix draw calls of a panel with sprites, let ListDrawItems collect
 * and sort them, and compare the names. The camera tests set the screen or the viewport and
 * compare positions with ones worked out by hand.
 */
#include "engine/draw/draw_list.h"

#include <gmock/gmock.h>

#include "engine/draw/screen.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/world.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class DrawOrderTest : public testing::Test {
 protected:
  // Sprites left at z 0 stand exactly where the camera does, so the near plane is moved behind it
  // to keep them in view.
  DrawOrderTest() { camera.nearPlane = -100; }

  std::vector<std::string> Order() {
    std::vector<DrawItem> items;
    ListDrawItems(camera, items);
    std::vector<std::string> names;
    for (const DrawItem& item : items)
      names.push_back(item.call ? item.call->name : item.drawable->node().Name());
    return names;
  }
  // The caller keeps the call alive for as long as it should be listed; Order finds it without
  // being handed it.
  std::unique_ptr<DrawCall> Call(const char* name, int queue) {
    auto call = std::make_unique<DrawCall>(panel);
    call->name = name;
    call->render_queue = queue;
    call->ChangeQuads().resize(4);
    return call;
  }
  SpriteRenderer& Sprite(const char* name, float z = 0) {
    Node& node = world.NewNode(name);
    node.SetPosition({0, 0, z});
    return node.AddComponent<SpriteRenderer>();
  }

  World world;
  Camera& camera = world.NewNode("camera").AddComponent<Camera>();
  Node& panel = world.NewNode("panel");
};

TEST_F(DrawOrderTest, AnEffectStaysWithTheDrawCallOfItsWidget) {
  const auto s1 = Call("S1", kUsualQueue);
  const auto s2 = Call("S2", kUsualQueue + 2);
  SpriteRenderer& effect = Sprite("E");
  // The sprite gets its queue once and does not follow by itself when s1 changes later.
  const auto follow = [&](int offset) { effect.OwnMaterial().SetRenderQueue(s1->render_queue + offset); };
  follow(1);
  EXPECT_THAT(Order(), ElementsAre("S1", "E", "S2"));
  // With a queue of q, S1 is now at q + 2 and S2 at q. E is still at q + 1 and so stays between
  // them.
  std::swap(s1->render_queue, s2->render_queue);
  EXPECT_THAT(Order(), ElementsAre("S2", "E", "S1"));
  // E and S1 now share a queue, and the sprite comes after the draw call.
  follow(0);
  EXPECT_THAT(Order(), ElementsAre("S2", "S1", "E"));
  follow(-1);
  EXPECT_THAT(Order(), ElementsAre("S2", "E", "S1"));
  // The sorting order counts before the queue: S2 has the lowest queue and is still drawn last.
  s2->sorting_order = 1;
  EXPECT_THAT(Order(), ElementsAre("E", "S1", "S2"));
}

TEST_F(DrawOrderTest, WhatStandsBehindIsDrawnFirst) {
  Sprite("near", 1);
  Sprite("far", 9);
  Sprite("middle", 5);
  SpriteRenderer& ground = Sprite("ground", 0);
  // At z 0 the ground is nearest and would be drawn last; its sorting order puts it first.
  ground.sortingOrder = -1;
  EXPECT_THAT(Order(), ElementsAre("ground", "far", "middle", "near"));
  ground.Destroy();
  panel.SetParent(&world.NewNode("group"));
  Sprite("inside").node().SetParent(&panel);
  // Destroying the group takes the panel and the sprite inside with it, and the list must lack
  // them at once.
  panel.Parent()->Destroy();
  EXPECT_THAT(Order(), ElementsAre("far", "middle", "near"));
}

TEST_F(DrawOrderTest, HiddenThingsAndForeignLayersAreLeftOut) {
  const auto call = Call("call", kUsualQueue);
  SpriteRenderer& sprite = Sprite("sprite");
  panel.SetUiHidden(true);
  sprite.SetEnabled(false);
  EXPECT_THAT(Order(), IsEmpty());
  panel.SetUiHidden(false);
  sprite.SetEnabled(true);
  // A camera that names no layers shows them all. Now that it names one, the call on the panel is
  // left out.
  camera.layers.push_back("Tower");
  sprite.node().SetLayer(world.LayerByName("Tower"));
  EXPECT_THAT(Order(), ElementsAre("sprite"));
  sprite.node().SetActive(false);
  EXPECT_THAT(Order(), IsEmpty());
}

class CameraTest : public testing::Test {
 protected:
  // The screen is global, so a changed size would reach the tests after this one.
  ~CameraTest() override { MainScreen() = {}; }
  World world;
  Camera& camera = world.NewNode("camera").AddComponent<Camera>();
};

TEST_F(CameraTest, TheLogicalScreenIsAsHighOnEveryDevice) {
  MainScreen() = {2340, 1080, 720};
  // The height is always 720 here, so 1080 pixels give a scale of 1.5 and the width is 2340 / 1.5
  // = 1560.
  EXPECT_EQ(MainScreen().Size(), Vec2(1560, 720));
  EXPECT_EQ(MainScreen().FromPixel({1170, 540}), Vec2(780, 360));
  EXPECT_EQ(MainScreen().FromPixel({150, 0}) - MainScreen().FromPixel({0, 0}), Vec2(100, 0));
}

TEST_F(CameraTest, PointsGoToTheScreenAndBack) {
  camera.node().SetPosition({3, 2, -10});
  camera.node().SetAngles({20, 30, 0});
  camera.viewportCorner = Vec2{0.5f, 0};
  camera.viewportSize = Vec2{0.5f, 0.5f};
  for (const bool orthographic : {true, false}) {
    camera.orthographic = orthographic;
    camera.size = 5;
    const Vec3 ahead = camera.node().ToWorld().Point({0, 0, 7});
    // The viewport is the right half of the width and half of the height, from 0. Its middle is
    // 0.75 * 1280 = 960 and 0.25 * 720 = 180 on the screen of 1280x720, and z is the distance
    // ahead of the camera.
    EXPECT_EQ(camera.WorldToScreen(ahead), Vec3(960, 180, 7));
    const Vec3 aside = camera.node().ToWorld().Point({1, 2, 7});
    const Vec3 seen = camera.WorldToScreen(aside);
    EXPECT_GT(seen.x, 960);
    EXPECT_GT(seen.y, 180);
    EXPECT_LT(Distance(camera.ScreenToWorld(seen), aside), 1e-4f);
    const Ray ray = camera.ScreenToRay(seen.Xy());
    // The dot product gives how far along the ray the nearest point to aside lies, which holds for
    // a direction of length 1.
    EXPECT_LT(Distance(ray.At(Dot(aside - ray.origin, ray.direction)), aside), 1e-4f);
    // A point behind the camera is told by its negative z.
    EXPECT_LT(camera.WorldToScreen(camera.node().ToWorld().Point({0, 0, -3})).z, 0);
  }
}

TEST_F(CameraTest, IsFoundByTagAndLayer) {
  EXPECT_EQ(Camera::Main(), nullptr);
  Camera& second = world.NewNode("second").AddComponent<Camera>();
  second.node().SetTag("MainCamera");
  second.depth = -1;
  second.layers.push_back("UI");
  // The tag decides, not the depth or which camera was made first. Without an active tagged camera
  // the answer is null.
  EXPECT_EQ(Camera::Main(), &second);
  EXPECT_EQ(Camera::ByLayer(world.LayerByName("UI")), &second);
  // The first camera names no layers and so also serves those that the second does not.
  EXPECT_EQ(Camera::ByLayer(world.LayerByName("Tower")), &camera);
  second.node().SetActive(false);
  EXPECT_EQ(Camera::Main(), nullptr);
}

}  // namespace
}  // namespace game
