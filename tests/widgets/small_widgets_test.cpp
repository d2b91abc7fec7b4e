/*
 * Runs small interface widgets in a simulated world and compares what they show with exact values.
 * A test adds a node with the widget, lets time pass in frames of a chosen length, then reads its
 * alpha, position, fill or activity. FramesUntil measures in frames how long something takes. The
 * animator test needs no world and steps its object by hand.
 */
#include <gmock/gmock.h>

#include "engine/draw/image.h"
#include "engine/draw/texture.h"
#include "engine/ui/panel.h"
#include "shell/main_root.h"
#include "support/interface.h"
#include "widgets/motion/fade_in.h"
#include "widgets/stage/display_info.h"
#include "widgets/stage/model.h"
#include "widgets/waiting/anchor_window.h"
#include "widgets/waiting/clock_labels.h"
#include "widgets/waiting/meters.h"
#include "widgets/waiting/small_motions.h"

namespace game {
namespace {

using testing::ElementsAre;

struct SmallWidgetsTest : testing::Test, Interface {
  template <class Until>
  int FramesUntil(Until until, double seconds) {
    // The condition is tested before a frame runs, so one that already holds gives 0. The cap of
    // 1000 ends a wait that would otherwise hang the test.
    int frames = 0;
    for (; !until() && frames < 1000; ++frames) Frame(seconds);
    return frames;
  }
};

TEST_F(SmallWidgetsTest, AFadeMakesNoJumpsInSlowFrames) {
  auto& panel = Add<UIPanel>("panel");
  bool over = false;
  panel.node().AddComponent<UIFadeInCtrl>().onFadeOver.Add([&] { over = true; });
  EXPECT_EQ(panel.Alpha(), 0);
  EXPECT_EQ(FramesUntil([&] { return over; }, 0.1), 16);  // 8 if each counted in full
  EXPECT_EQ(panel.Alpha(), 1);
}

TEST_F(SmallWidgetsTest, ACountDownEndsAfterItsNominalFrames) {
  // The value is static and outlives this test, so the old one is kept and put back at the end.
  const float usual = std::exchange(Main::standardDeltaTime, 1.0f / 30);
  auto& count = Add<UILabel>("count").node().AddComponent<ShowCountDownCtrl>();
  // Nominal frames count, not the 0.1 s passed in: 3 s at 30 a second make 90. A count of 0 still
  // takes one frame, and it starts on the node that the first round hid.
  for (const auto& [seconds, frames] : {std::pair(3, 90), std::pair(0, 1)}) {
    int ends = 0;
    count.StartCountDown(seconds, [&] { ++ends; });
    EXPECT_EQ(FramesUntil([&] { return ends > 0; }, 0.1), frames);
    EXPECT_FALSE(count.node().IsActive());
  }
  Main::standardDeltaTime = usual;
}

TEST_F(SmallWidgetsTest, AFlipBookWrapsOrHidesItself) {
  Texture first{Image(1, 1, {0, 0, 0})}, second{Image(1, 1, {0, 0, 0})};
  auto& page = Add<UITexture>("book");
  auto& book = page.node().AddComponent<UITextureAnimation>();
  book.frames = {&first, &second};
  book.Play();
  // Two steps go from first to second and back to first. Without loop, the same two steps run past
  // the end and hide the node.
  Frames(2, 0.11);
  EXPECT_EQ(page.MainTexture().Get(), &first);
  book.loop = false;
  Frames(2, 0.11);
  EXPECT_FALSE(page.node().IsActive());
  book.Play();
  EXPECT_EQ(page.MainTexture().Get(), &first);
}

TEST_F(SmallWidgetsTest, ASweepFillsAndEmptiesAgain) {
  auto& sprite = Add<UISprite>("sweep");
  sprite.node().AddComponent<SpriteAmountAutoCtrl>();
  std::vector<float> fills;
  for (int i = 0; i < 5; ++i) {
    Frame(1);
    fills.push_back(sprite.FillAmount());
  }
  EXPECT_THAT(fills, ElementsAre(0.5f, 1, 0.5f, 0, 0.5f));
}

TEST_F(SmallWidgetsTest, ARowLeavesOneUnitBetweenChildrenOfAnyPivot) {
  auto& row = Add<AnchorWindow>("row");
  for (const float width : {40.0f, 60.0f, 20.0f}) {
    auto& child = Add<UIWidget>("child", &row.node());
    child.SetSize({width, 10});
    child.node().AddComponent<AnchorChild>();
  }
  const auto places = [&] {
    row.Reposition();
    std::vector<float> xs;
    for (const Node* child : row.node().Children()) xs.push_back(child->Position().x);
    return xs;
  };
  // Half of both widths plus the gap: 20 + 1 + 30 = 51, then 51 + 30 + 1 + 10 = 92.
  EXPECT_THAT(places(), ElementsAre(0, 51, 92));
  row.isPaddingLeft = false;
  // Now the last child stands at 0 and the others are counted back from it. Once the middle one is
  // hidden, the first is at -(10 + 1 + 20) = -31.
  EXPECT_THAT(places(), ElementsAre(-92, -41, 0));
  row.node().Children()[1]->SetActive(false);
  EXPECT_EQ(places()[0], -31);
}

TEST_F(SmallWidgetsTest, StarsStayCentred) {
  auto& row = Add<UIStar>("stars");
  for (int i = 0; i < 5; ++i)
    row.stars.emplace_back(&NewNode("star", &row.node(), {20.0f * static_cast<float>(i), 0}));
  row.SetStarLv(3);
  // Three stars take 40 less than five, so the row moves by half of that.
  EXPECT_EQ(row.node().Position().x, 20);
  EXPECT_FALSE(row.stars[3]->IsActive());
  row.SetStarLv(5);
  EXPECT_EQ(row.node().Position().x, 0);
}

TEST_F(SmallWidgetsTest, AnArtifactShowsThePartsOfItsGrade) {
  Node& model = NewNode("model");
  for (const int grade : {0, 1, 2, 3}) Add<ArtifactGrade>("part", &model).artifactGrade = grade;
  const auto shown = [&](int grade) {
    SetArtifactOnOffByGrade(model, grade);
    std::vector<int> parts;
    for (const ArtifactGrade* part : model.GetComponentsInChildren<ArtifactGrade>())
      parts.push_back(part->artifactGrade);
    return parts;
  };
  EXPECT_THAT(shown(0), ElementsAre(0));
  EXPECT_THAT(shown(3), ElementsAre(1, 3));  // those of grade 1 stay
}

TEST(ModelAnimatorTest, SkipsUnknownClipsAndEndsAListThatIsOnlyAnEntrance) {
  const ModelAnimation list[] = {{"Missing"}, {"GongJi01"}};
  ModelAnimator animator;
  animator.SetList(list);
  EXPECT_FALSE(animator.Step(0));
  EXPECT_EQ(animator.Step(0, 0.2f)->animtion, "GongJi01");

  const ModelAnimation entrance[] = {{"ChuSheng01", 0, true}};
  animator.SetList(entrance);
  EXPECT_TRUE(animator.Step(0));
  // The entrance has been given once and isn't repeated, even after 10 more.
  EXPECT_FALSE(animator.Step(10));
  animator.SetList({});
  EXPECT_FALSE(animator.Step(10));
}

}  // namespace
}  // namespace game
