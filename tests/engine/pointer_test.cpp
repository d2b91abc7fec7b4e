/*
 * Feeds touches and mouse moves into Input and checks which nodes hear what. Down, Move and Up
 * only record what happened; the next world.Frame lets PointerEvents find the nodes through Row
 * and call their Listener. Each Listener adds its node's name and the event to the shared list
 * heard, which TakeHeard empties, so an expectation covers what came since the last one.
 */
#include "engine/pointer.h"

#include <gmock/gmock.h>

#include "engine/scene/world.h"
#include "support/fake_http.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

std::vector<std::string> heard;

std::vector<std::string> TakeHeard() { return std::exchange(heard, {}); }

class Listener : public Component, public PointerTarget {
 public:
  void OnPress(bool pressed) override { Say(pressed ? "press" : "release"); }
  void OnClick() override { Say("click"); }
  void OnLongPress() override { Say("long press"); }
  void OnDragStart() override { Say("drag start"); }
  void OnDrag(Vec2 delta) override { Say(Join("drag ", delta.x)); }
  void OnDragEnd() override { Say("drag end"); }
  void OnDragOver(Node&) override { Say("over"); }
  void OnDragOut(Node&) override { Say("out"); }
  void OnHover(bool over) override { Say(over ? "hover" : "unhover"); }

  // Called from inside the event once it is logged, so a test can destroy, disable or redirect
  // things while events are being delivered.
  std::function<void(const std::string&)> also;

 private:
  void Say(const std::string& event) {
    heard.push_back(node().Name() + " " + event);
    if (also) also(event);
  }
};

// Each node covers 100 points from its position on; later ones lie on top.
class Row : public HitTester {
 public:
  PointerHit HitAt(Vec2 point) override {
    std::vector<Node*> hits;
    AllAt(point, hits);
    return {hits.empty() ? nullptr : hits.front()};
  }
  void AllAt(Vec2 point, std::vector<Node*>& hits) override {
    // Goes backwards so that the topmost node comes first, as HitAt takes the front one.
    // References to destroyed nodes are empty and get skipped, as do inactive nodes.
    for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) {
      if (*node && (*node)->IsActiveInScene() && Rect((*node)->Position().x, 0, 100, 100).Contains(point)) {
        hits.push_back(node->Get());
      }
    }
  }
  std::vector<Ref<Node>> nodes;
};

class PointerTest : public testing::Test {
 protected:
  // The members, and with them W and V, already exist when this body runs. The list is global, so
  // what an earlier test left must be cleared.
  PointerTest() {
    heard.clear();
    events.AddHitTester(row);
  }
  Listener& Add(const char* name, float x) {
    Node& node = world.NewNode(name);
    node.SetPosition({x, 0});
    row.nodes.push_back(&node);
    return node.AddComponent<Listener>();
  }
  void Frame(double seconds = 1.0 / 32) { world.Frame(seconds); }

  World world;
  Input input{world};
  PointerEvents events{world, input};
  Row row;
  // Add uses world and row, so these two must be declared after them. W covers x from 0 to 100, V
  // from 100 to 200.
  Listener& w = Add("W", 0);
  Listener& v = Add("V", 100);
};

TEST_F(PointerTest, ADragEndsWithoutAClickAndATapWithOne) {
  input.Down(0, {50, 50});
  Frame();
  // 100 points are enough for a drag, which costs the touch its click. W keeps receiving the drag
  // even over V, which hears only over and out.
  input.Move(0, {150, 50});
  Frame();
  input.Up(0, {150, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W drag start", "W drag 100", "W out", "V over", "V out",
                                       "W drag end", "W release"));
  input.Down(0, {50, 50});
  // 10 points stay below the distance that starts a drag, so the touch remains a tap.
  input.Move(0, {60, 50});  // a finger trembles
  input.Up(0, {60, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W release", "W click"));
}

TEST_F(PointerTest, WhatAnAnswerAddsHearsThePressOfTheSameFrame) {
  FakeHttp http(world);
  http.answer = [](const HttpRequest&) { return HttpReply(); };
  Ref<Node> node = &world.NewNode("X");
  node->SetPosition({200, 0});
  row.nodes.push_back(node);
  // X can't hear anything until the answer adds its Listener. The press is heard only if answers
  // are delivered before pointer events within the frame.
  http.Send({}, [&](const HttpReply&) { node->AddComponent<Listener>(); });
  input.Down(0, {250, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("X press"));
}

TEST_F(PointerTest, TwoTapsWithinOneFrameAreTwoClicks) {
  // The same finger goes down again in one frame. The second tap is held back until the next frame
  // so that neither is lost.
  for (const float x : {50.0f, 150.0f}) {
    input.Down(0, {x, 50});
    input.Up(0, {x, 50});
  }
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W release", "W click"));
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("V press", "V release", "V click"));
}

TEST_F(PointerTest, EachFingerHasItsOwnTouch) {
  input.Down(0, {50, 50});
  input.Down(1, {150, 50});
  Frame();
  input.Move(0, {90, 50});
  input.Up(1, {150, 50});
  Frame();
  EXPECT_THAT(TakeHeard(),
              ElementsAre("W press", "V press", "W drag start", "W drag 40", "V release", "V click"));
  // Finger 0 remains the primary one, though finger 1 was the last to change.
  EXPECT_EQ(input.Primary()->position, Vec2(90, 50));
  EXPECT_EQ(input.Fingers().size(), 2u);  // the lifted one is still seen in its last frame
  Frame();
  EXPECT_EQ(input.Fingers().size(), 1u);
}

TEST_F(PointerTest, AHeldTouchIsALongPressOnce) {
  input.Down(0, {50, 50});
  // Two seconds of holding give a single long press; it doesn't repeat.
  for (int i = 0; i < 5; ++i) Frame(0.4);
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W long press"));
}

TEST_F(PointerTest, ATapInASlowFrameIsNoLongPress) {
  input.Down(0, {50, 50});
  Frame();
  // The release is already recorded when the 1.2 s frame begins, so that time must not count as
  // holding.
  input.Up(0, {50, 50});
  Frame(1.2);
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W release", "W click"));
}

TEST_F(PointerTest, TheMouseHoversWhileNoButtonIsDown) {
  input.Move(kLeftButton, {50, 50});
  Frame();
  input.Down(kLeftButton, {50, 50});
  input.Move(kLeftButton, {52, 50});
  Frame();
  input.Up(kLeftButton, {52, 50});
  // The move comes after the release in the same frame, so hovering passes from W to V only once
  // the click is done.
  input.Move(kLeftButton, {150, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W hover", "W press", "W release", "W click", "W unhover", "V hover"));
}

TEST_F(PointerTest, ARunningDragCanBeHandedToAnotherNode) {
  w.also = [&](const std::string& event) {
    // Runs for every event W hears, so the others must be let through without a handover.
    if (event != "drag start") return;
    const auto touch = events.CurrentTouch();
    // All four must change together. If current stayed on W, the touch would seem to leave it and
    // cause over and out events; pressed and dragged decide who hears the release and the rest of
    // the drag.
    touch->last = touch->current = touch->pressed = touch->dragged = &v.node();
  };
  input.Down(0, {50, 50});
  input.Move(0, {90, 50});
  input.Up(0, {90, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W drag start", "V drag 40", "V drag end", "V release"));
  EXPECT_FALSE(events.CurrentTouch());
  // The selection was made by the press and doesn't follow the handover.
  EXPECT_EQ(events.Selected(), &w.node());
}

TEST_F(PointerTest, ANodeThatIsGoneHearsNothingMore) {
  // W is destroyed and V switched off during their own press, so the releases recorded for the
  // same frame find nobody to tell.
  w.also = [&](const std::string&) { w.node().Destroy(); };
  v.also = [&](const std::string&) { v.node().SetActive(false); };
  input.Down(0, {50, 50});
  input.Down(1, {150, 50});
  input.Up(0, {50, 50});
  input.Up(1, {150, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "V press"));
}

TEST_F(PointerTest, IgnoringEverythingEndsRunningTouchesWithoutAClick) {
  input.Down(0, {50, 50});
  Frame();
  // Events are ignored for as long as the token is held. The running touch ends at once with a
  // release, so the pressed node isn't left waiting.
  Blocker::Token ignoring = events.ignoreAll.Hold();
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W release"));
  ignoring = nullptr;
  // The touch has ended already, so lifting the finger is silent.
  input.Up(0, {50, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), IsEmpty());

  // Switching events off from within the press must still bring the release, but no click.
  w.also = [&](const std::string&) { events.SetEnabled(false); };
  input.Down(0, {50, 50});
  input.Up(0, {50, 50});
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W release"));
}

TEST_F(PointerTest, ALostTouchIsNoClick) {
  input.Down(0, {50, 50});
  Frame();
  // A cancelled touch ends like a lifted one, except that its node gets no click.
  input.CancelAll();
  Frame();
  EXPECT_THAT(TakeHeard(), ElementsAre("W press", "W release"));
}

}  // namespace
}  // namespace game
