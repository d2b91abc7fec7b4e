/*
 * Drives the scene camera and the markers tied to it with simulated fingers and frames, and checks
 * where they end up. The fixture builds a small city with a camera that can be dragged, and steps
 * one frame so that its components have run before a test begins. Tests then feed Input or call
 * the components directly, and step on with Frames, since movement takes effect over frames.
 */
#include "battle/view/camera_move_effect.h"
#include "battle/view/input/background_drag.h"
#include "battle/view/input/input_manager.h"
#include "engine/collider.h"
#include "engine/scene/world.h"
#include "engine/ui/root.h"
#include "framework/layout/paper.h"
#include "shell/input_blocker.h"
#include "support/game_test.h"
#include "tables/rows/pvp.h"
#include "widgets/scene/battle_behaviours.h"
#include "widgets/waiting/hp_slider_base.h"
#include "widgets/waiting/scene_markers.h"

namespace game {
namespace {

struct ClickCounter : Component {
  void OnMouseClickEvent() { ++clicks; }
  int clicks = 0;
};
// The handler is passed as a member pointer at static initialization, before a test adds the
// component.
const ComponentClass<ClickCounter, &ClickCounter::OnMouseClickEvent> kClickCounterClass;

// A city 2000 wide, seen one to one.
class SceneCameraTest : public GameTest {
 protected:
  SceneCameraTest() {
    eye.SetTag("MainCamera");
    eye.SetPosition({0, 0, -100});
    auto& camera = eye.AddComponent<Camera>();
    camera.orthographic = true;
    // Half the height of the view, so 720 units are seen. With the 1280 of its width, the camera
    // can move (2000 - 1280) / 2 = 360 to either side of the city.
    camera.size = 360.0f;
    camera.layers = std::vector<std::string>{"Default"};
    root.AddComponent<UIScreenBackgroundMessage>();
    drag.sceneType = EmSceneType::MainCity;
    drag.background = Rect::Around({}, {2000, 1000});
    Frames(1);
  }
  // Takes the camera and the thing along, as both are children of the root.
  ~SceneCameraTest() override { root.DestroyNow(); }

  // Such a node hangs under the UI's root and not under the city, so hiding or destroying the city
  // does not touch it.
  Node& NewUiNode() { return World::Current().NewNode("marker", &UIRoot::All()[0]->node()); }

  Node& root = World::Current().NewNode("city");
  Node& eye = World::Current().NewNode("eye", &root);
  Node& thing = World::Current().NewNode("thing", &root);
  // The members are made in this order before the constructor's body runs, so eye has to stand
  // above drag, and the drag component is on the node before its Camera.
  UIScreenBackgroundDrag& drag = eye.AddComponent<UIScreenBackgroundDrag>();
};

TEST_F(SceneCameraTest, ADragPansGlidesToTheEdgeAndClicksNothing) {
  thing.AddComponent<BoxCollider>().size = Vec3(200, 200, 10);
  const auto& counter = thing.AddComponent<ClickCounter>();
  Node& hill = World::Current().NewNode("hill", &root);
  drag.sceneLayerList = {{&hill, 0.5f, {10, 0}}};
  Input& input = Input::Current();
  input.Down(0, {640, 360});
  input.Up(0, {640, 360});
  Frames(1);
  EXPECT_EQ(counter.clicks, 1);

  input.Down(0, {640, 360});
  Frames(1);
  input.Move(0, {540, 360});
  Frames(1);
  // The finger goes left, the camera right, and the slack that tells a drag from a click is taken
  // off.
  EXPECT_EQ(eye.Position().Xy(), (Vec2{100 - DragSlack(0), 0}));
  input.Up(0, {540, 360});
  Frames(20);
  // The lift came while the finger was fast, so the camera glides on until it is stopped at the
  // edge.
  EXPECT_EQ(eye.Position().x, 360);
  // The layer follows at half the way from its own offset: 360 * 0.5 + 10.
  EXPECT_EQ(hill.Position().x, 190);
  EXPECT_EQ(counter.clicks, 1);
}

TEST_F(SceneCameraTest, OfTwoFingersOneLeadsAndTheOtherTakesOver) {
  Input& input = Input::Current();
  const auto move = [&](std::initializer_list<int> fingers, float way) {
    for (const int id : fingers) input.Move(id, {900 - way, 200 + 200 * static_cast<float>(id)});
    Frames(1);
  };
  for (const int id : {0, 1}) input.Down(id, {900, 200 + 200 * static_cast<float>(id)});
  Frames(1);
  move({0, 1}, 100);
  move({0, 1}, 150);
  // Both fingers went 150, and the camera did so once.
  EXPECT_EQ(eye.Position().x, 150 - DragSlack(0));
  input.Up(0, {750, 200});
  move({1}, 170);
  // The second finger carries on from 150 to 170 without a jump, and the slack is not taken off
  // again.
  EXPECT_EQ(eye.Position().x, 170 - DragSlack(0));

  // The pause lets the finger's speed die down. Lifted right after a move, it would start a glide.
  Frames(10);
  input.Up(1, {730, 400});
  Frames(10);
  EXPECT_EQ(eye.Position().x, 170 - DragSlack(0)) << "it rested before it lifted";
}

TEST_F(SceneCameraTest, ATouchStopsTheGlide) {
  Input& input = Input::Current();
  input.Down(0, {640, 360});
  Frames(1);
  input.Move(0, {600, 360});
  Frames(1);
  input.Up(0, {600, 360});
  Frames(8);
  const float reached = eye.Position().x;
  // The finger went just 40, so anything above that is the glide's own doing.
  EXPECT_GT(reached, 50);
  input.Down(0, {640, 360});
  input.Up(0, {640, 360});
  Frames(10);
  EXPECT_EQ(eye.Position().x, reached);
}

TEST_F(SceneCameraTest, AnAutomaticMoveBringsARectangleIntoViewWhileInputIsBlocked) {
  const Rect building = {700, 0, 140, 100};
  const float way = drag.WayIntoView(building);
  // The right edge lies at 700 + 140 = 840 and the view ends at 640.
  ASSERT_EQ(way, 200);
  drag.AutoMove(way, 0);
  Frames(10);
  EXPECT_TRUE(ForceInputCtrl::IsActive());
  // Must have no effect while the move runs, or the camera would not end at 200 below.
  drag.OnDragEvent({50, 0});
  Frames(70);
  EXPECT_EQ(drag.WayIntoView(building), 0);
  EXPECT_NEAR(eye.Position().x, 200, 0.01f);
  EXPECT_FALSE(ForceInputCtrl::IsActive());
}

TEST_F(SceneCameraTest, AnAutomaticMoveThatIsCutOffGoesOnOnceTheSceneIsBack) {
  drag.AutoMove(200, 0);
  Frames(10);
  root.SetActive(false);
  Frames(5);
  root.SetActive(true);
  Frames(70);
  EXPECT_NEAR(eye.Position().x, 200, 0.01f);
}

TEST_F(SceneCameraTest, APlayerPansOnWhileTheSceneStillMoves) {
  drag.Pan(50);
  Frames(10);
  EXPECT_FALSE(ForceInputCtrl::IsActive());
  drag.Pan(50);
  Frames(70);
  // The second pan adds its 50 to the goal of the first, and not to the place reached by then.
  EXPECT_NEAR(eye.Position().x, 100, 0.01f);
}

TEST_F(SceneCameraTest, ShakesOnTopOfEachOtherLeaveTheCameraWhereItWas) {
  auto& shake = eye.AddComponent<CameraMoveEffect>();
  PvpShowTemplateVO blow;
  std::tie(blow.shockType, blow.shockRange, blow.shockDuration) = std::tuple(1, 100, 200);
  shake.ShakeCamera(blow);
  shake.ShakeCamera(PvpShowTemplateVO());  // no shake, which ends none either
  Frames(2);
  // A range of 100 stands for 1%, which is 7.2 of the 720 units in view.
  EXPECT_NEAR(eye.Position().y, -7.2f, 0.01f) << "1% of the view's height, on the way back";
  shake.ShakeCamera({.type = ShakeType::Round, .range = 300, .duration = 200, .growth = 40});
  Frames(10);
  EXPECT_LT(eye.Position().Xy().Length(), 0.001f);
}

TEST_F(SceneCameraTest, AnOffsetDuringAShakeIsTakenBackWhole) {
  auto& shake = eye.AddComponent<CameraMoveEffect>();
  shake.ShakeCamera({.type = ShakeType::LeftRight, .range = 100, .duration = 2000});
  Frames(2);
  shake.SetOffset({10000, 0, 0});
  Frames(3);
  // The tolerance leaves room for the shake, which is still going on.
  EXPECT_NEAR(eye.Position().x, 10000, 8);
  shake.ResetOffset();
  Frames(1);
  EXPECT_LT(eye.Position().Xy().Length(), 0.01f);
}

TEST_F(SceneCameraTest, MarkersFollowTheSceneAndStayInsideTheMargin) {
  Node &follower = NewUiNode(), &marker = NewUiNode();
  thing.SetPosition({100, 50});
  follower.AddComponent<UIFollowMainCam>().SetFollow(&thing, 20, 0);
  follower.GetComponent<UIFollowMainCam>()->SetDeactiveTime(0.5f);
  marker.AddComponent<UIPointToMainCam>().SetPoint(&thing, 70, 70);
  EXPECT_LT((follower.Position().Xy() - Vec2{120, 50}).Length(), 0.01f);
  EXPECT_EQ(marker.Scale().x, 1);

  thing.SetPosition({900, 0});
  Frames(16);
  // The view ends at 640, less the margin of 70. The thing is at 900, out of sight, which also
  // shrinks the marker.
  EXPECT_LT((marker.Position().Xy() - Vec2{570, 0}).Length(), 0.01f);
  EXPECT_EQ(marker.Scale().x, 0.8f);
  EXPECT_FALSE(follower.IsActive());
  // Angles are folded into 0 to 90: 450 - 360 = 90, 200 - 180 = 20, and 180 - 135 = 45.
  for (const auto& [angle, folded] : {std::pair(450, 90), {200, 20}, {135, 45}}) {
    EXPECT_EQ(UIFollowMainCam::HandleOffsetAngle(static_cast<float>(angle)), folded);
  }
}

TEST_F(SceneCameraTest, ABarsShadowWaitsAndThenCatchesUp) {
  Node& node = NewUiNode();
  const UISprite& shadow = paper::Sheet(node, "sprProgressShadow", "ui/strip_gold", {0, 0, 200, 14});
  const UISprite& fill = paper::Sheet(node, "sprProgress", "ui/strip_red", {0, 0, 200, 14});
  auto& bar = node.AddComponent<HpSliderBase>();
  // More than full is held at the full width of 200.
  bar.SetShadowPercent(3);
  EXPECT_EQ(shadow.Width(), 200);
  bar.SetShadowPercent(1);
  bar.SetPercent(0.5f);
  bar.ShowShadow();
  Frames(14);
  EXPECT_EQ(fill.Width(), 100);
  EXPECT_EQ(shadow.Width(), 200);
  Frames(30);
  EXPECT_EQ(shadow.Width(), 100);
  // Not a number fails any comparison, so limiting the value by less and greater alone would not
  // catch it.
  bar.SetPercent(std::nanf(""));
  EXPECT_FALSE(fill.IsShown());
}

TEST_F(SceneCameraTest, APopTakesOneSizeAFrameAndHidesAtItsEnd) {
  thing.AddComponent<BattleBehaviorDamage>().Init(thing);
  Frames(1, 0.25);  // long enough for all sizes
  // By time alone the pop would be past its large size already. One size a frame makes sure that a
  // slow frame still shows it.
  EXPECT_EQ(thing.Scale().x, 2);
  Frames(36);
  EXPECT_EQ(thing.Scale().x, 1);
  EXPECT_FALSE(thing.IsActive());
}

}  // namespace
}  // namespace game
