/*
 * Tests a scrolling list moved by fingers, wheel, bar and code. The fixture's view can scroll by
 * 700, as ten cells of 100 pass through a region 300 high; Y() tells how far the content has moved
 * up, and ExpectRegionInPlace() checks that the clip region was shifted back by as much. Drag()
 * leaves the finger down, so Lift() has to follow where the release matters. Listeners note moves,
 * events and clicks in members that the tests compare and clear.
 */
#include <gmock/gmock.h>

#include "engine/draw/text_direction.h"
#include "engine/ui/box.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "support/interface.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// A view of 200 x 300 around the middle of the screen, with ten buttons of 200 x 100 from its upper edge on.
class UIScrollViewTest : public testing::Test, protected Interface {
 protected:
  UIScrollViewTest() {
    view.Panel().clipSize = Vec2{200, 300};
    for (int i = 0; i < 10; ++i) {
      // Cell i stands at 100 - 100 * i: cell 0 fills 50 to 150, up to the region's upper edge, and
      // cell 1 lies in the middle.
      auto& cell = Add<UIWidget>(Join(i), &view.node(), {0, 100 - 100 * static_cast<float>(i)});
      cell.SetSize({200, 100});
      cell.node().AddComponent<UIDragScrollView>();
      cell.node().AddComponent<UIButton>().onClick.Add(Callback<>([this] { ++clicks; }));
    }
    view.onMoving.Add(Callback<Vec3>([this](Vec3 way) { ways.push_back(way.y); }));
    view.onDragFinished.Add(Callback<>([this] { events.push_back("finger up"); }));
    view.onStoppedMoving.Add(Callback<>([this] { events.push_back("at rest"); }));
    view.onDragMovingToTheEnd.Add(
        Callback<bool>([this](bool end) { events.push_back(end ? "end" : "start"); }));
    Frame();
  }
  float Y() const { return view.node().Position().y; }
  // The region stays in place whatever the content does.
  void ExpectRegionInPlace() const { EXPECT_NEAR(view.Panel().FinalClipRegion().Centre().y + Y(), 0, 0.01f); }
  // A finger that starts at the middle and moves up by `step` in each of some frames.
  void Drag(float step, int frames) {
    Down({0, 0});
    Frame();
    for (int i = 1; i <= frames; ++i) {
      Move({0, step * static_cast<float>(i)});
      Frame();
    }
  }
  // Wants the height at which the finger stands, such as 200 after Drag(40, 5); another value
  // would add one more move.
  void Lift(float y) {
    Up({0, y});
    Frame();
  }

  UIScrollView& view = Add<UIScrollView>("view");
  std::vector<float> ways;
  // Within this fixture the name hides the events that the panel tests ask for what lies at a
  // point.
  std::vector<std::string> events;
  int clicks = 0;
};

TEST_F(UIScrollViewTest, ARelativeMoveTakesContentRegionAndListeners) {
  view.MoveRelative({0, 50, 0});
  EXPECT_EQ(Y(), 50);
  EXPECT_EQ(view.Panel().clipOffset.y, -50);
  EXPECT_THAT(ways, ElementsAre(50));
  ways.clear();
  // Stopped game time must not hold the animation up. 50 over 0.5 s in frames of 0.125 s makes
  // four steps of 12.5, and the last two of the six frames report nothing.
  world.SetTimeScale(0);
  view.MoveRelative({0, 50, 0}, 0.5f);
  EXPECT_THAT(ways, IsEmpty());
  Frames(6, 0.125);
  EXPECT_THAT(ways, ElementsAre(12.5f, 12.5f, 12.5f, 12.5f));
  ExpectRegionInPlace();
}

TEST_F(UIScrollViewTest, ADragFollowsTheFingerRollsOnAndRests) {
  Drag(40, 5);
  EXPECT_NEAR(Y(), 200 - DragSlack(0), 0.01f);  // no jump when the drag begins
  ExpectRegionInPlace();
  const float lifted = Y();
  Lift(200);
  Frames(5);
  EXPECT_GT(Y(), lifted + 50);
  EXPECT_EQ(clicks, 0);
  EXPECT_THAT(events, ElementsAre("finger up"));
  Frames(200);
  EXPECT_THAT(events, ElementsAre("finger up", "at rest"));
  const float rest = Y();
  Frames(10);
  EXPECT_EQ(Y(), rest);
}

TEST_F(UIScrollViewTest, AFingerThatRestsBeforeItLiftsDoesNotThrow) {
  Drag(40, 3);
  // While the finger rests, the speed of the drag fades, so lifting at the same 3 * 40 = 120
  // leaves the content where it is.
  Frames(15);
  const float held = Y();
  Lift(120);
  Frames(30);
  EXPECT_NEAR(Y(), held, 1);
}

TEST_F(UIScrollViewTest, ATouchStopsARollingListWithoutAJumpOrAClick) {
  Drag(60, 4);
  Lift(240);
  Frame();
  const float rolling = Y();
  // Touches the list while it still rolls: this finger stops it, and its release is no click. The
  // tap after that counts again.
  Down({0, -100});
  Frame();
  EXPECT_EQ(Y(), rolling);
  Up({0, -100});
  Frames(5);
  EXPECT_EQ(Y(), rolling);
  EXPECT_EQ(clicks, 0);
  Tap({0, 0});
  EXPECT_EQ(clicks, 1);
}

TEST_F(UIScrollViewTest, BeyondAnEndItPullsBack) {
  Drag(-40, 5);
  EXPECT_LT(Y(), -20);
  EXPECT_GT(Y(), -100);  // follows at half the way at most
  Lift(-200);
  Frames(100);
  EXPECT_NEAR(Y(), 0, 0.01f);
  ExpectRegionInPlace();
}

TEST_F(UIScrollViewTest, WithoutSpringItStopsAtTheEndsAndSaysSo) {
  view.dragEffect = DragEffect::Momentum;
  Drag(-40, 1);
  EXPECT_NEAR(Y(), 0, 0.01f);
  EXPECT_THAT(events, ElementsAre("start"));
  Lift(-40);
  // Drops the "finger up" of the lift. The drag of 40 from 695 would then pass the limit, so the
  // content stops at 1000 - 300 = 700.
  events.clear();
  view.MoveRelative({0, 695, 0});
  Drag(40, 1);
  EXPECT_NEAR(Y(), 700, 0.01f);
  EXPECT_THAT(events, ElementsAre("end"));
}

TEST_F(UIScrollViewTest, ARowScrollsSidewaysAndTheListAroundItUpwards) {
  auto& row = Add<UIScrollView>("row", &view.node());
  row.movement = ScrollMovement::Horizontal;
  row.Panel().clipSize = Vec2{200, 100};
  auto& long_item = Add<UIWidget>("item", &row.node(), {200, 0});
  long_item.SetSize({600, 100});
  long_item.node().AddComponent<UIDragScrollView>();
  Frame();
  // Both drags begin on the same item; their direction decides whether the row or the list around
  // it follows, and the other must not stir.
  for (const Vec2 way : {Vec2{-90, 0}, Vec2{0, 90}}) {
    Down({});
    Frame();
    Move(way);
    Frame();
    Up(way);
    Frame();
  }
  EXPECT_LT(row.node().Position().x, -50);
  EXPECT_EQ(row.node().Position().y, 0);
  EXPECT_GT(Y(), 50);
  EXPECT_EQ(view.node().Position().x, 0);
}

TEST_F(UIScrollViewTest, OnlyTheFirstFingerDecides) {
  Drag(40, 2);
  const float before = Y();
  Down({0, -100}, 1);
  Frame();
  // The first finger goes from 80 to 100, which is 20; the second one at -100 adds nothing.
  Move({0, 100}, 0);
  Frame();
  EXPECT_NEAR(Y() - before, 20, 0.01f);
}

TEST_F(UIScrollViewTest, DisabledDragsLeaveCodeItsWay) {
  view.disableDrag = true;
  Drag(40, 3);
  EXPECT_NEAR(Y(), 0, 0.01f);
  // MoveAbsolute takes world units, so 30 units of the root are converted first. The flag stops
  // fingers, not calls from code.
  view.MoveAbsolute(root.node().ToWorld().Vector({0, 30, 0}));
  EXPECT_NEAR(Y(), 30, 0.01f);
}

TEST_F(UIScrollViewTest, TheWheelEndsExactlyAtTheEnds) {
  input.Move(kLeftButton, OnScreen({}));
  input.Turn(-1);
  Frames(60);
  EXPECT_NEAR(Y(), view.wheelStep, 0.01f);
  for (int i = 0; i < 20; ++i) input.Turn(-1);
  Frames(60);
  EXPECT_NEAR(Y(), 700, 0.01f);
  EXPECT_FALSE(view.HasMoreBelow());
  EXPECT_TRUE(view.HasMoreAbove());
  EXPECT_FALSE(view.HasMoreRight());
}

TEST_F(UIScrollViewTest, OverARowTheWheelMovesTheListAroundIt) {
  auto& row = Add<UIScrollView>("row", &view.node());
  row.movement = ScrollMovement::Horizontal;
  row.Panel().clipSize = Vec2{200, 100};
  auto& item = Add<UIWidget>("item", &row.node());
  item.SetSize({100, 100});
  item.node().AddComponent<UIDragScrollView>();
  // The item fits into the row's 200 once and sticks out with 500 once; either way the wheel moves
  // the vertical list. The reset undoes the wheel step of the round before.
  for (const float width : {100.0f, 500.0f}) {
    view.ResetPosition();
    item.SetSize({width, 100});
    Frame();
    input.Move(kLeftButton, OnScreen({}));
    input.Turn(-1);
    Frames(60);
    EXPECT_NEAR(Y(), view.wheelStep, 0.01f) << width;
    EXPECT_EQ(row.node().Position().x, 0) << width;
  }
}

TEST_F(UIScrollViewTest, BarsShowAndMoveTheContent) {
  auto& slot = Add<UIWidget>("bar", nullptr, {300, 0});
  slot.SetSize({20, 300});
  auto& bar = slot.node().AddComponent<UIScrollBar>();
  bar.direction = BarDirection::TopToBottom;
  view.verticalScrollBar = &bar;
  view.node().SetActive(false);
  // Takes effect on a switched-off view and without a frame: half of 700 is 350, and the bar
  // covers 300 / 1000 = 0.3.
  view.SetDragAmount(0, 0.5f);
  EXPECT_NEAR(Y(), 350, 0.01f);
  EXPECT_NEAR(bar.Value(), 0.5f, 0.001f);
  EXPECT_NEAR(bar.BarSize(), 0.3f, 0.001f);
  view.ResetPosition();
  EXPECT_NEAR(Y(), 0, 0.01f);
  EXPECT_NEAR(bar.Value(), 0, 0.001f);
}

TEST_F(UIScrollViewTest, TheRegionMayFollowAWidget) {
  auto& card = Add<UIWidget>("card", nullptr, {10, 0});
  card.SetSize({220, 400});
  view.Panel().clipFrame = &card;
  Frame();
  view.MoveRelative({0, 30, 0});
  Frame();
  EXPECT_EQ(view.Panel().clipSize, Vec2(220, 400));
  EXPECT_NEAR(view.Panel().clipCenter.x, 10, 0.01f);
  ExpectRegionInPlace();
}

TEST_F(UIScrollViewTest, TheRegionStaysWhileAPanelAroundItUnfolds) {
  Node& panel = NewNode("panel");
  view.node().SetParent(&panel);
  auto& card = Add<UIWidget>("card", &panel, {10, 0});
  card.SetSize({220, 400});
  view.Panel().clipFrame = &card;
  Frame();
  // A vertical scale of 0 cannot be inverted, so no height can be converted back through the
  // panel; the region has to keep the size it had.
  panel.SetScale({1, 0, 1});
  Frame();
  EXPECT_EQ(view.Panel().clipSize, Vec2(220, 400));
}

TEST_F(UIScrollViewTest, WhatMovesSidewaysBeginsWhereOneBeginsToRead) {
  view.movement = ScrollMovement::Horizontal;
  UIBox& box = Add<UIBox>("box");
  view.node().SetParent(&box.node());
  input.Move(kLeftButton, OnScreen({}));
  const struct {
    bool from_right, keeps_order;
    float beginning;  // as DragAmount() counts
  } kCases[] = {{false, false, 0}, {true, false, 1}, {true, true, 0}};
  for (const auto& [from_right, keeps_order, beginning] : kCases) {
    SCOPED_TRACE(testing::Message() << from_right << keeps_order);
    SetReadsFromRight(from_right);
    box.keepsOrder = keeps_order;
    view.Panel().clipSize = Vec2{300, 300};  // 100 wider than the row
    view.ResetPosition();
    Frames(3);
    // The row is 200 wide in a region of 300, so lying flush with one side puts its middle 150 -
    // 100 = 50 off the centre.
    EXPECT_EQ(view.node().Position().x, beginning > 0 ? 50 : -50);

    view.Panel().clipSize = Vec2{100, 300};
    view.ResetPosition();
    EXPECT_EQ(view.DragAmount().x, beginning);
    input.Turn(-5);
    Frames(60);
    EXPECT_EQ(view.DragAmount().x, 1 - beginning) << "the wheel leads on to the end";
    events.clear();
    // Pushes 30 beyond the far end, which is on the left or the right by case; both must be
    // reported as the end, not the start.
    view.MoveRelative({beginning > 0 ? 30.0f : -30.0f, 0});
    view.RestrictWithinBounds(true);
    EXPECT_THAT(events, ElementsAre("end"));
  }
  // The direction is not tied to the fixture, so it is put back for the tests that run later.
  SetReadsFromRight(false);
}

TEST_F(UIScrollViewTest, SpringsReachTheirPlaceAndTell) {
  int finished = 0;
  view.SpringTo({0, 200, 0}, 10, Callback<>([&] { ++finished; }));
  Frame(0.1);
  EXPECT_GT(Y(), 100);
  EXPECT_LT(Y(), 200);
  Frames(60);
  EXPECT_EQ(Y(), 200);
  EXPECT_EQ(finished, 1);
}

TEST_F(UIScrollViewTest, ChildrenComeToTheMiddle) {
  auto& center = view.node().AddComponent<UICenterOnChild>();
  Drag(40, 4);
  Frames(15);
  Lift(160);
  Frames(60);
  // Cell 2 stands at -100 in the view, so having it in the middle means Y = 100.
  EXPECT_EQ(center.CenteredObject()->Name(), "2");
  EXPECT_NEAR(Y(), 100, 0.01f);
  Drag(30, 2);  // a flick goes further than the finger
  Lift(60);
  // The target is known in the frame of the lift, before the content gets there: cell 5 needs Y =
  // 400, while the finger went just 60.
  EXPECT_EQ(center.CenteredObject()->Name(), "5");
}

}  // namespace
}  // namespace game
