/*
 * Checks how ScreenAdaption sets a camera's size and position for various screens and kinds of
 * scene. Make sets the global screen first and then builds a camera with a background and the
 * adaption, which acts once the test's own world steps a frame.
 */
#include "battle/view/input/screen_adaption.h"

#include <gtest/gtest.h>

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"

namespace game {
namespace {

struct AdaptedCamera : testing::Test {
  ~AdaptedCamera() override { MainScreen() = before; }
  // May be called repeatedly in one test: the earlier cameras stay in the world, and camera refers
  // to the newest.
  ScreenAdaption& Make(EmSceneType type, int width, int height) {
    MainScreen() = {width, height};
    Node& eye = world.NewNode();
    camera = &eye.AddComponent<Camera>();
    eye.AddComponent<UIScreenBackgroundDrag>().background = Rect::Around({}, {2048, 1536});
    auto& adaption = eye.AddComponent<ScreenAdaption>();
    adaption.sceneType = type;
    return adaption;
  }

  const Screen before = MainScreen();
  World world;
  Ref<Camera> camera;
};

TEST_F(AdaptedCamera, EachKindOfSceneHasItsRule) {
  using enum EmSceneType;
  // A screen, and the size and height that its camera gets; a size of 1 is that of an untouched one.
  const std::tuple<EmSceneType, int, int, float, float> cases[] = {
      {Login, 1920, 1080, 576, -192},    {NoBlack, 1920, 1080, 576, -192}, {NoBlack, 1000, 1000, 768, 0},
      {Club, 2000, 1000, 256, 0},        {PVPBattle, 2000, 1000, 512, 0},  {PVEBattle, 2000, 1000, 768, 0},
      {MainCity, 2000, 1000, 1250, 482}, {PvpPlayer, 2000, 1000, 1, 0}};
  for (const auto& [type, width, height, size, y] : cases) {
    Make(type, width, height);
    world.Frame(0.1);
    EXPECT_NEAR(camera->size, size, 0.01) << static_cast<int>(type);
    EXPECT_NEAR(camera->node().Position().y, y, 0.01) << static_cast<int>(type);
  }
}

TEST_F(AdaptedCamera, ThePositionFollowsTheShapeOfTheScreenWhenThatChanges) {
  ScreenAdaption& adaption = Make(EmSceneType::UI, 1500, 1000);
  adaption.interCameraPos = true;
  adaption.cameraPos16v9 = Vec3(100, 0);
  int changes = 0;
  ScreenAdaption::onScreenResolutionChanged.Add({&adaption, [&] { ++changes; }});
  world.Frame(0.1);
  world.Frame(0.1);
  // The shape 1.5 lies between 4:3 and 16:9, at (1.5 - 1.333) / (1.778 - 1.333) = 0.375 of the way
  // to 100.
  EXPECT_NEAR(camera->node().Position().x, 37.5, 0.01);
  MainScreen().pixel_width = 2000;
  world.Frame(0.1);
  // A shape of 2 is wider than 16:9, and the position stays at the 16:9 one instead of going
  // beyond.
  EXPECT_EQ(camera->node().Position().x, 100);
  // The first frame and the new width count. The second frame, with the same screen, does not.
  EXPECT_EQ(changes, 2);
}

TEST_F(AdaptedCamera, LongFramesDoNotSwallowTheZoom) {
  ScreenAdaption& adaption = Make(EmSceneType::MainCity, 1280, 720);
  const auto drag = adaption.node().GetComponent<UIScreenBackgroundDrag>();
  adaption.startCameraFocus = 2;
  adaption.PlayFocusAnimation();
  for (int i = 0; i < 5; ++i) world.Frame(1);
  // Five frames of a whole second bring the factor from 2 to 1.8, so a long frame counts as a
  // short one. At 0.04 a frame the zoom needs 25 frames, and 26 have run by the end.
  EXPECT_NEAR(camera->size, 1.8 * 1250, 0.1);
  EXPECT_TRUE(drag->isPlayFocusAnima);
  for (int i = 0; i < 21; ++i) world.Frame(1);
  EXPECT_EQ(camera->size, 1250);
  EXPECT_FALSE(drag->isPlayFocusAnima);
}

}  // namespace
}  // namespace game
