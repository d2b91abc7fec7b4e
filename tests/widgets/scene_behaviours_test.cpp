/*
 * Checks behaviours that work over time or under a finger: dragging, poses, cameras, blur, merged
 * meshes, drawn polygons, frame sheets and baked clips. Most tests place a component in the scene,
 * send touches or let frames of a chosen length pass, and compare what can be seen afterwards.
 * Time moves on only through Frame and Frames, so the sums of their steps decide what has happened
 * at each check.
 */
#include <gmock/gmock.h>

#include "engine/draw/image.h"
#include "engine/draw/mesh.h"
#include "engine/draw/sprite_renderer.h"
#include "support/fake_assets.h"
#include "support/interface.h"
#include "widgets/drag/drag_items.h"
#include "widgets/scene/blur_filter.h"
#include "widgets/stage/model_pose.h"
#include "widgets/waiting/baked_animation.h"
#include "widgets/waiting/cameras.h"
#include "widgets/waiting/drag_rotate.h"
#include "widgets/waiting/mesh_behaviours.h"
#include "widgets/waiting/polygon.h"
#include "widgets/waiting/sequence_frames.h"

namespace game {
namespace {

using testing::ElementsAre;

// Keeps references rather than plain pointers, so that an item destroyed after its drop can be
// seen as an empty entry.
struct DropHandler : Component {
  void OnDrop(UIDragItem* item) { dropped.push_back(item); }
  std::vector<Ref<UIDragItem>> dropped;
};
// OnDrop is registered with the class because SetCallback is given only its name, as text.
const ComponentClass<DropHandler, &DropHandler::OnDrop> kDropHandlerClass;

struct SceneBehavioursTest : testing::Test, Interface {
  template <class T>
  T& Card(Vec3 position, Node* parent = nullptr) {
    auto& box = Add<UIWidget>("card", parent, position);
    box.SetSize({80, 80});
    return box.node().AddComponent<T>();
  }
  // Each step has a frame of its own, so that press, movement and release are not taken in at
  // once.
  void Drag(Vec2 from, Vec2 to) {
    Down(from);
    Frame();
    Move(to);
    Frame();
    Up(to);
    Frame();
  }
};

TEST_F(SceneBehavioursTest, DragsAreAnnouncedWithAnEnabledTargetOrNone) {
  auto &source = Card<UIDragDropCtrl>({}), &target = Card<UIDragDropCtrl>({200, 0});
  Card<UIDragDropCtrl>({-200, 0}).SetEnabled(false);
  NewNode("checkBox", &source.node());
  std::vector<Ref<Node>> ends;
  Ref<Node> copy;
  // The manager moves nothing by itself: the listeners make the copy and shift it by each delta,
  // while the source stays in its place.
  UIDragDropManager::RegisterDragStartEvent(
      {&source, [&](Node& dragged) { copy = UIDragDropManager::GetDragCopy(&dragged, &root.node()); }});
  UIDragDropManager::RegisterDragingEvent(
      {&source, [&](Vec2 delta) { copy->SetPosition(copy->Position() + Vec3(delta)); }});
  // Kept under a name because the same listener is needed again to take it off the list.
  const UIDragDropManager::EndListener end = {&source, [&](const Ref<Node>& on) { ends.push_back(on); }};
  UIDragDropManager::RegisterDragEndEvent(end);
  for (const Vec2 to : {Vec2{200, 0}, Vec2{-200, 0}, Vec2{0, 200}}) Drag({}, to);
  // Belongs to the third drag, since each start makes a new copy in the place of the source.
  EXPECT_EQ(copy->Position(), Vec3(0, 200));
  EXPECT_FALSE(copy->GetComponent<UIDragDropCtrl>() || copy->Find("checkBox")->IsActive());
  EXPECT_EQ(source.node().Position(), Vec3());
  UIDragDropManager::UnRegisterDragEndEvent(end);
  Drag({}, {0, -200});
  // The first drag ends on the target, the second on a disabled card and the third on nothing,
  // which both give an empty reference. The fourth comes after the listener was removed.
  EXPECT_THAT(ends, ElementsAre(Ref(&target.node()), Ref<Node>(), Ref<Node>()));
}

TEST_F(SceneBehavioursTest, ADraggedItemReturnsToItsOwnPlaceOrStaysOrIsACopy) {
  Add<UIDragDropRoot>("above", nullptr, {-300, 50});
  // Shelf and root have offsets of their own, so a place carried over without conversion between
  // them would show. The item at 20 on the shelf is touched at 120.
  Node& shelf = NewNode("shelf", nullptr, {100, 0});
  auto& handler = Add<DropHandler>("handler");
  auto& item = Card<UIDragItem>({20, 0}, &shelf);
  item.SetCallback(&handler.node(), "OnDrop");
  Drag({120, 0}, {120, 100});
  EXPECT_THAT(handler.dropped, testing::IsEmpty());

  // Until interactable is set, a drag does nothing and the handler hears nothing, as the drag
  // before has shown.
  item.interactable = item.resetPosition = true;
  Drag({120, 0}, {120, 100});
  EXPECT_EQ(item.node().Position(), Vec3(20, 0));
  item.resetPosition = false;
  Drag({120, 0}, {120, 100});
  EXPECT_EQ(item.node().Parent(), &shelf);
  EXPECT_NEAR(item.node().Position().y, 100, 0.01);

  item.cloneOnDrag = true;
  Down({120, 100});
  // The finger rests for 1.3 seconds without moving, which is enough to lift a copy.
  Frames(13, 0.1);
  EXPECT_EQ(root.node().GetComponentsInChildren<UIDragItem>().size(), 2u) << "holding lifts it";
  Up({120, 100});
  Frames(2);
  // The third drop was that of the copy, which has been destroyed since, so its reference is
  // empty.
  EXPECT_THAT(handler.dropped, ElementsAre(Ref(&item), Ref(&item), testing::IsFalse()));
}

TEST_F(SceneBehavioursTest, PosesAlternateWithIdlesAndTheOpeningNeverReturns) {
  auto& model = Add<UIModel>("boss");
  auto& poses = model.node().AddComponent<ModelPose>();
  poses.StartModelPos('B');
  // The empty first entry lets back() be used before any clip has been seen.
  std::vector<std::string_view> played = {""};
  for (int i = 0; i < 350; ++i, Frame(0.1)) {
    for (const auto* clip : {"ChuSheng01", "DaiJi01", "ZhanDouDaiJi01", "ShengLi01"}) {
      // Only a change of clip is noted, not each frame in which it plays.
      if (model.IsPlaying(clip) && played.back() != clip) played.push_back(clip);
    }
  }
  // DaiJi01 stands between any two other poses. ChuSheng01 is watched for as well, but does not
  // appear in these 35 seconds.
  EXPECT_THAT(played, ElementsAre("", "DaiJi01", "ZhanDouDaiJi01", "DaiJi01", "ShengLi01", "DaiJi01",
                                  "ZhanDouDaiJi01", "DaiJi01"));
}

TEST_F(SceneBehavioursTest, DragsTurnAModel) {
  auto& handle = Card<DragRotate>({});
  handle.rotateObject = &NewNode("model");
  for (int i = 0; i < 2; ++i) Drag({}, {30, 0});
  // Each drag of 30 turns the model by 30 degrees, and the second goes on from where the first
  // ended.
  EXPECT_NEAR(handle.rotateObject->Rotation().Angles().y, 60, 0.01);
}

TEST_F(SceneBehavioursTest, ACameraTravelsZoomsAndIsFollowed) {
  auto& camera = world.NewNode("main").AddComponent<Camera>();
  camera.node().SetTag("MainCamera");
  camera.fieldOfView = 32;
  auto& follower = world.NewNode("follower").AddComponent<Camera>();
  follower.node().AddComponent<CameraFollowCamera>();
  auto& control = camera.node().AddComponent<CameraChange>();
  control.MyCamera = &camera;
  Node& target = world.NewNode("target");
  target.SetPosition({8, 0});
  control.ChangCameraPosition(&target, 2);
  // An eighth of a second has an exact binary value, so the steps add up without error. After 1.5
  // seconds the camera is at the target with its follower, and after 3.5 it is back.
  Frames(12, 0.125);
  EXPECT_EQ(follower.node().Position(), Vec3(8, 0));
  Frames(16, 0.125);
  EXPECT_EQ(camera.node().Position(), Vec3());

  Down({}, 0);
  Down({50, 0}, 1);
  // The second finger moves away from the first in fourteen steps, from 60 to 190, which narrows
  // the field of view from 32 to 29.
  for (float x = 60; x < 200; x += 10, Frame()) Move({x, 0}, 1);
  EXPECT_EQ(camera.fieldOfView, 29);
}

TEST_F(SceneBehavioursTest, ABlurFadesInCappedSteps) {
  auto& blur = Add<BlurOptimizedMore>("camera");
  bool over = false;
  // Sets over only if the blur is already off when the callback runs, so the order of the two is
  // checked as well.
  blur.PlayBlurAnimation([&] { over = !blur.Enabled(); });
  Frames(24, 0.1);
  EXPECT_NEAR(blur.curBlurSize, 0.12, 0.001);
  Frame(0.1);
  EXPECT_TRUE(over);
}

TEST_F(SceneBehavioursTest, MeshesThatLookAlikeAreMergedInTheirParentsSpace) {
  Mesh triangle;
  triangle.Set(std::vector<Vertex>(3), {0, 1, 2});
  // Placed far away, so that corners taken in world space would come out near 502 instead of 2.
  Node& whole = NewNode("whole", nullptr, {500, 0});
  for (const float x : {1.0f, 2.0f, 3.0f}) {
    auto& part = Add<MeshRenderer>("part", &whole, {x, 0});
    part.mesh = &triangle;
    // The third part looks different and therefore must not be merged with the other two.
    if (x == 3) part.texture = &letter;
  }
  whole.AddComponent<CombineMeshes>();
  Frame();
  std::vector<float> last_corners;
  for (const auto* drawn : whole.GetComponentsInChildren<MeshRenderer>()) {
    // Parts that have been merged no longer run, so only what is really drawn is counted.
    if (drawn->Running()) last_corners.push_back(std::round(drawn->mesh->Vertices().back().position.x));
  }
  // The first two parts became one mesh that ends at 2, and the third ends at 3, also measured
  // from their parent.
  EXPECT_THAT(last_corners, ElementsAre(2, 3));
}

TEST_F(SceneBehavioursTest, APolygonIsFilledWithSoftEdgesAndHoldsOneTexture) {
  auto& polygon = Add<PolygonBase>("chart");
  polygon.StartDrawPolygon({}, 4, 4);
  const Ref<Texture> old = polygon.renderTexture();
  polygon.StartDrawPolygon(std::vector<Vec2>{{-50, 0}, {8, 0}, {0, 8}}, 8, 8);
  // A new drawing replaces the texture, and the old one is destroyed rather than kept.
  EXPECT_FALSE(old);
  const Image image = polygon.renderTexture()->Read();
  // The slanted edge runs where x + y is 8. The centre of pixel (5, 1) adds up to 7 and is full,
  // that of (5, 2) to 8 and is half covered, and that of (5, 3) to 9 and stays empty. The corner
  // at -50 lies outside the image and does no harm.
  EXPECT_EQ(image.At(5, 1).a, 255);
  EXPECT_NEAR(image.At(5, 2).a, 127, 2);
  EXPECT_EQ(image.At(5, 3).a, 0);
}

TEST_F(SceneBehavioursTest, ASheetIsCutFromTheBottomAndPreviewedWithoutItsGaps) {
  Image image(4, 2);
  // Each pixel carries its own number in red, which later tells the frames apart.
  for (uint8_t i = 0; i < 8; ++i) image.pixels[i].r = i;
  Texture sheet(image);
  auto& cutter = Add<SequenceFrameDivide>("cutter");
  EXPECT_FALSE(cutter.CanBuildFrames());
  cutter.SetTexture(&sheet);
  // Four columns and two rows cut the image of 4 x 2 into eight frames of one pixel.
  cutter.SetWidth(4);
  cutter.SetHeight(2);
  cutter.BuildFrames();
  cutter.ReverseFrames();
  for (const int off : {1, 2}) cutter.SwitchFrame(off);
  EXPECT_FLOAT_EQ(cutter.frameTime(), 1.0f / 3);
  std::vector<int> shown;
  // A step of 0.34 is just longer than the frame time of a third, so each round moves on by one
  // frame.
  for (int i = 0; i < 7 && cutter.UpdatePreviewFrame(); ++i, Frame(0.34)) {
    shown.push_back(cutter.newTexList()[cutter.frameIndex()]->Read().At(0, 0).r);
  }
  // The frames stand in the order 4, 5, 6, 7, 0, 1, 2, 3. The second and third are switched off,
  // which skips 5 and 6, and after the 3 the preview starts again.
  EXPECT_THAT(shown, ElementsAre(4, 7, 0, 1, 2, 3, 4));
  for (const int off : {0, 3, 4, 5, 6, 7}) cutter.SwitchFrame(off);
  // With all eight frames switched off there is nothing to show, and the search for the next one
  // must still end.
  EXPECT_FALSE(cutter.UpdatePreviewFrame());
}

TEST_F(SceneBehavioursTest, BakedClipsBlendEndAndMoveTheirMountPoints) {
  FakeAssets content;
  // A line holds name, start, end and whether the clip repeats. Too few fields make the clip
  // unknown, further ones are ignored, a line may end in \r\n, and of two lines for hit the later
  // one counts: from 2 to 3, without repeating.
  TextAsset clips("run|0|2|True\r\nhit|2|9|True\nbroken|1\nhit|2|3|False|more\n");
  TextAsset hand("hit:0:(1, 0, 0):(0,0,0,1):(1,1,1)\nhit:0:(2,0,0):(0,0,0,1):(1,1,1)\n\n");
  content.assets = {{"WarriorprefabAnimationData", &clips}};
  content.at_once = true;
  auto& figure = Add<SpriteRenderer>("figure");
  auto& mounts = figure.node().AddComponent<MountData>();
  mounts.mountTexts = {&hand};
  auto& animation = figure.node().AddComponent<BaseAnimation>();
  animation.mountdata = &mounts;
  const auto value = [&](const char* name) { return figure.Properties().GetFloat(name); };
  EXPECT_FALSE(animation.HasAnimationData("broken"));

  animation.changeAnimation("run");
  Frames(30, 0.1);
  // Three seconds are longer than the clip of two, but run repeats and so is not paused.
  EXPECT_EQ(value("_Pause"), 0);
  animation.changeAnimation("hit", 0, true);
  Frame(0.09);
  // The two lines for this mount are poses a tenth of a second apart, so the second is reached at
  // 0.1 and not yet at 0.09.
  EXPECT_EQ(mounts.MountPoint(0)->Position().x, 1);
  Frame(0.01);
  EXPECT_EQ(mounts.MountPoint(0)->Position().x, 2);
  animation.Frezz();
  Frames(20, 0.1);
  // The two values together give the time within the clip, which stays at 0.1 through two frozen
  // seconds.
  EXPECT_NEAR(value("_Time") + value("_AnimOff"), 0.1, 0.001);
  EXPECT_THAT((std::vector{value("_OldAnimEnd"), value("_Blend"), value("_Pause")}), ElementsAre(2, 1, 0));
  animation.Resume();
  Frames(10, 0.1);
  // Another second takes the clip of one second past its end, where it stops.
  EXPECT_EQ(value("_Pause"), 1);
  // The scene outlives this function, so the figure has to go before hand, which its mounts point
  // to.
  figure.node().DestroyNow();
}

TEST_F(SceneBehavioursTest, AnAnimatorEventFiresEverySecondAndKeepsItsCount) {
  auto& timers = Add<AnimatorEvent>("timers");
  int fired = 0;
  timers.addEvent(2, "cast", [&](const std::string&) { ++fired; });
  timers.startAnimator("cast", false);
  Frames(35, 0.1);
  // Fires twice within the first 3.5 seconds.
  EXPECT_EQ(fired, 2);
  timers.startAnimator("cast", true);
  Frames(39, 0.1);
  // After the restart nothing fires for 3.9 seconds; the next call comes within the following 0.2.
  EXPECT_EQ(fired, 2);
  Frames(2, 0.1);
  timers.stopAnimator("cast");
  Frames(30, 0.1);
  // Stopped, the event stays silent for another three seconds.
  EXPECT_EQ(fired, 3);
}

}  // namespace
}  // namespace game
