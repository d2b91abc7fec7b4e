/*
 * Checks what panels draw, in which order, and which widget a tap reaches. Helpers build textured
 * pictures, buttons and panels; Drawn() and Order() run a frame and read the result off the
 * panels, while Clicks() taps a point and returns the names that the buttons wrote into the shared
 * list. Several tests turn on the short time in which something newly shown takes no taps:
 * Clicks() waits it out with Rest(), ClicksAtOnce() does not. Others cover batching, fading,
 * clipping, screen depth, device sizes and allocations in a settled interface.
 */
#include <gmock/gmock.h>

#include "engine/draw/image.h"
#include "engine/draw/texture.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "support/allocations.h"
#include "support/interface.h"
#include "support/log.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class UIPanelTest : public testing::Test, protected Interface {
 protected:
  UIPanelTest() {
    for (const char* name : {"one", "two"}) {
      textures.push_back(std::make_unique<Texture>(Image(8, 8, {255, 255, 255})));
      textures.back()->SetName(name);
    }
  }
  UITexture& Picture(std::string_view name, size_t texture = 0, Node* parent = nullptr, Vec3 place = {},
                     Vec2 size = {100, 100}) {
    auto& picture = Add<UITexture>(name, parent, place);
    picture.SetTexture(textures[texture].get());
    picture.SetSize(size);
    return picture;
  }
  // UIButton brings its own collider, which one test switches off. The callback keeps a copy of
  // the name, because the view passed in may not outlive this call.
  UIButton& Button(std::string_view name, Node* parent = nullptr, Vec3 place = {}) {
    auto& button = Picture(name, 0, parent, place).node().AddComponent<UIButton>();
    button.onClick.Add(Callback<>([this, name = std::string(name)] { clicked.push_back(name); }));
    return button;
  }
  UIPanel& Screen(std::string_view name, int depth = 10) {
    auto& panel = Add<UIPanel>(name);
    panel.SetDepth(depth);
    return panel;
  }
  // The textures in drawing order, one for each draw call.
  std::vector<std::string> Drawn() {
    Frame();
    std::vector<std::string> names;
    for (const UIPanel* panel : ui.Panels()) {
      for (const auto& call : panel->DrawCalls()) names.push_back(call->texture->Name());
    }
    return names;
  }
  std::vector<std::string> Order() {
    Frame();
    std::vector<std::string> names;
    for (const UIPanel* panel : ui.Panels()) names.push_back(panel->node().Name());
    return names;
  }
  // Rests first, so that widgets which have just appeared or been uncovered accept the tap.
  std::vector<std::string> Clicks(Vec2 point) {
    Rest();
    return ClicksAtOnce(point);
  }
  std::vector<std::string> ClicksAtOnce(Vec2 point) {
    clicked.clear();
    Tap(point);
    return clicked;
  }

  std::vector<std::unique_ptr<Texture>> textures;
  std::vector<std::string> clicked;
};

TEST_F(UIPanelTest, TheCellsOfAListAreDrawnTogetherEachInItsOrder) {
  Node& list = NewNode("list");
  for (const float x : {0.0f, 200.0f, 400.0f}) {
    UITexture& cell = Picture("cell", 0, &list, {x, 0});
    // Drawn cell after cell, with neighbours merging, this would take seven calls: one, two, one,
    // two, one, two, one. As list cells, the layers of all three are drawn together in three.
    cell.SetListCell(true);
    Picture("icon", 1, &cell.node());
    Button("take", &cell.node());
  }
  EXPECT_THAT(Drawn(), ElementsAre("one", "two", "one"));
  EXPECT_THAT(Clicks({200, 0}), ElementsAre("take"));
}

TEST_F(UIPanelTest, AnImpatientSecondTapMeansWhatWasThereBefore) {
  UIButton& ask = Button("ask");
  Node& question = NewNode("question");
  question.SetActive(false);
  Button("sure", &question);
  ask.onClick.Add(Callback<>([&] { question.SetActive(true); }));
  EXPECT_THAT(ClicksAtOnce({}), ElementsAre("ask"));
  // The question lies over ask by now but has only just come: the tap goes neither to it nor to
  // the button beneath.
  EXPECT_THAT(ClicksAtOnce({}), IsEmpty());
  EXPECT_THAT(ClicksAtOnce({}), IsEmpty());
  EXPECT_THAT(Clicks({}), ElementsAre("sure"));
  EXPECT_THAT(ClicksAtOnce({}), ElementsAre("sure")) << "as often as one likes";
  // Uncovering ask counts as a change too, so ask needs a rest before it takes a tap again.
  question.SetActive(false);
  Frame();
  EXPECT_THAT(ClicksAtOnce({}), IsEmpty()) << "what it had covered has come back";
}

TEST_F(UIPanelTest, AFirstTapMeansWhatItHasPressed) {
  Button("leave");
  Node& news = NewNode("news");
  news.SetActive(false);
  Button("read", &news);
  Rest();
  Down({});
  Frame();
  // Covers the pressed button while the finger is still down; the release must go to leave, not to
  // read.
  news.SetActive(true);
  Frame();
  Up({});
  Frame();
  EXPECT_THAT(clicked, ElementsAre("leave"));
}

TEST_F(UIPanelTest, WhatComesAfterALongShowRestsToo) {
  UIButton& recruit = Button("recruit");
  Node& result = NewNode("result");
  result.SetActive(false);
  Button("done", &result);
  EXPECT_THAT(Clicks({}), ElementsAre("recruit"));
  // Four seconds go by after the tap, so a rest counted from that tap would be long over. It has
  // to count from the moment done appears.
  for (int second = 0; second < 4; ++second) Frame(1);
  recruit.node().SetActive(false);
  result.SetActive(true);
  EXPECT_THAT(ClicksAtOnce({}), IsEmpty());
  EXPECT_THAT(Clicks({}), ElementsAre("done"));
}

TEST_F(UIPanelTest, AShieldThatComesAndGoesTakesNoLaterTap) {
  Button("fight");
  Node& shield = Picture("shield", 0, &Screen("request", 20).node()).node();
  shield.AddComponent<BoxCollider>();
  shield.SetActive(false);
  EXPECT_THAT(Clicks({0, 0}), ElementsAre("fight"));
  Frame(1);
  // The shield covers fight for a single frame of 0.03 s. Unlike the question that stayed a while,
  // it must not make the button beneath rest anew.
  for (const bool covers : {true, false}) {
    shield.SetActive(covers);
    Frame(0.03f);
  }
  EXPECT_THAT(ClicksAtOnce({0, 0}), ElementsAre("fight"));
}

TEST_F(UIPanelTest, ADragIsNoSecondTapAndMovesWhatHasCome) {
  struct Card : Component, PointerTarget {
    void OnPress(bool pressed) override { heard.push_back(pressed ? "press" : "release"); }
    void OnClick() override { heard.push_back("click"); }
    void OnDragStart() override { heard.push_back("start"); }
    void OnDrag(Vec2 delta) override { heard.push_back(Join("drag ", delta.x)); }
    void OnDragEnd() override { heard.push_back("end"); }
    std::vector<std::string> heard;
  };
  UIButton& send = Button("send");
  Node& node = Picture("card").node();
  auto& card = node.AddComponent<Card>();
  MakeTouchable(node);
  node.SetActive(false);
  send.onClick.Add([&] { node.SetActive(true); });
  EXPECT_THAT(Clicks({0, 0}), ElementsAre("send"));
  Down({0, 0});
  Frame();
  // A finger that lies still could be an impatient second tap, so the new card hears nothing yet.
  EXPECT_THAT(card.heard, IsEmpty());
  // Moving by 30 turns the touch into a drag, and the press held back so far is delivered first.
  // Drags report steps, 30 and then 35 - 30 = 5, and no click comes with the release.
  for (const float x : {30.0f, 35.0f}) {
    Move({x, 0});
    Frame();
  }
  Up({35, 0});
  Frame();
  EXPECT_THAT(card.heard, ElementsAre("press", "start", "drag 30", "drag 5", "end", "release"));
}

TEST_F(UIPanelTest, AMissingSpriteIsLoggedWithItsNode) {
  Atlas atlas(R"({"sprites": {}})", "bare", textures[0].get());
  auto& sprite = Add<UISprite>("icon", &NewNode("MailPanel"));
  sprite.SetAtlas(&atlas);
  LoggedLines log;
  sprite.SetSprite("lost");
  Frame();
  EXPECT_THAT(log.Take(), ElementsAre(testing::EndsWith("MailPanel/icon")));
}

TEST_F(UIPanelTest, NeighboursOfOneTextureShareADrawCall) {
  Picture("a");
  Picture("b");
  UITexture& c = Picture("c", 1);
  Picture("d", 1);
  EXPECT_THAT(Drawn(), ElementsAre("one", "two"));
  // This puts c below a and b and parts it from d, so texture two needs a call on either side of
  // one.
  c.SetDepth(-1);
  EXPECT_THAT(Drawn(), ElementsAre("two", "one", "two"));
  // An alpha of 0 takes c out of the drawing, which leaves a and b in one call and d in the other.
  c.SetAlpha(0);
  EXPECT_THAT(Drawn(), ElementsAre("one", "two"));
  textures[0].reset();  // unloaded while it shows: the frame goes on without it
  Frame();
}

TEST_F(UIPanelTest, PicturesFollowTheirNodesAndFadeWithWhatIsAbove) {
  auto& group = Add<UIWidget>("group", nullptr, {100, 0});
  UITexture& picture = Picture("picture", 0, &group.node(), {10, 0});
  Frame();
  // Held by reference across the next frame: moving and fading must update this draw call in
  // place, not replace it.
  const DrawCall& call = *picture.GetDrawCall();
  EXPECT_EQ(call.GetQuads()[0].position, Vec3(60, -50));
  EXPECT_EQ(call.GetQuads()[0].color.a, 255);
  group.node().SetPosition({200, 0});
  group.SetAlpha(0.5f);
  Frame();
  // The middle is now at 200 + 10, and half of the picture's 100 less gives 160; the alpha is 255
  // * 0.5 = 127.5, rounded up.
  EXPECT_EQ(call.GetQuads()[0].position, Vec3(160, -50));
  EXPECT_EQ(call.GetQuads()[0].color.a, 128);
  picture.node().SetParent(&root.node());
  Frame();
  EXPECT_EQ(picture.GetDrawCall()->GetQuads()[0].color.a, 255);
}

TEST_F(UIPanelTest, AHiddenPanelLivesOnUnseenAndUntouched) {
  Button("B");
  UIPanel& panel = Screen("P");
  Button("over B", &panel.node());
  EXPECT_THAT(Clicks({}), ElementsAre("over B"));
  const size_t shown = Drawn().size();
  panel.SetShown(false);
  EXPECT_EQ(Drawn().size(), shown - 1);
  EXPECT_THAT(panel.DrawCalls(), IsEmpty());
  // Hiding neither stops the component nor moves the node out of sight.
  EXPECT_TRUE(panel.Running());
  EXPECT_EQ(panel.node().Position(), Vec3());
  EXPECT_THAT(Clicks({}), ElementsAre("B"));
  panel.node().GetComponentInChildren<UITexture>()->SetSize({10, 10});
  panel.SetShown(true);
  EXPECT_EQ(Drawn().size(), shown);
}

TEST_F(UIPanelTest, ATapFindsTheTopmostThatTakesIt) {
  Button("background");
  Button("B");
  // Three candidates above B drop out: one with its collider switched off, one outside its panel's
  // region of 10 x 10 around (300, 0), and one with an alpha of 0.
  Button("off").node().GetComponent<BoxCollider>()->SetEnabled(false);
  UIPanel& clipped = Screen("clipped");
  clipped.clipSize = Vec2{10, 10};
  clipped.clipCenter = Vec2{300, 0};
  Button("outside", &clipped.node());
  Button("clear", &Screen("P").node()).node().GetComponent<UIWidget>()->SetAlpha(0);
  Frame();
  EXPECT_THAT(Clicks({}), ElementsAre("B"));
  std::vector<std::string> all;
  for (const Node* node : events.AllAt(OnScreen({}))) all.push_back(node->Name());
  EXPECT_THAT(all, ElementsAre("B", "background"));
  root.node().Find("B")->SetActive(false);
  EXPECT_THAT(Clicks({}), ElementsAre("background"));
  root.node().Find("background")->Destroy();
  EXPECT_THAT(Clicks({}), IsEmpty());
}

TEST_F(UIPanelTest, SmallButtonsAreHitBesideTheirPicture) {
  auto& button = Button("small");
  button.node().GetComponent<UIWidget>()->SetSize({20, 20});
  // The picture ends 10 from its middle; a tap 20 beyond its side still hits, one 24 beyond does
  // not.
  EXPECT_THAT(Clicks({30, 26}), ElementsAre("small"));
  EXPECT_THAT(Clicks({34, 0}), IsEmpty());
}

TEST_F(UIPanelTest, ScreensOfEqualDepthLieInTheOrderOfOpening) {
  UIPanel& a = Screen("A");
  Add<UIPanel>("list of A", &a.node());
  UIPanel& b = Screen("B");
  // The depth of a nested panel counts within its screen: -1 puts it just beneath B, not beneath
  // A.
  Add<UIPanel>("behind B", &b.node()).SetDepth(-1);
  EXPECT_THAT(Order(), ElementsAre("UI", "A", "list of A", "behind B", "B"));
  a.BringToFront();
  EXPECT_THAT(Order(), ElementsAre("UI", "behind B", "B", "A", "list of A"));
  // Depth outranks the order of opening. Back at 10, B falls behind A again, which was brought to
  // the front last.
  b.SetDepth(20);
  EXPECT_THAT(Order(), ElementsAre("UI", "A", "list of A", "behind B", "B"));
  b.SetDepth(10);
  // The backdrop of A has a lower depth than both, but belongs directly beneath A.
  UIPanel& backdrop = Screen("backdrop", 9);
  EXPECT_THAT(Order(), ElementsAre("UI", "backdrop", "behind B", "B", "A", "list of A"));
  // Joining ties a panel to A: backdrop with 9 moves from beneath B to right under A, and bar with
  // 18 lies above A's own list, its nested panel following.
  backdrop.JoinScreen(&a);
  UIPanel& bar = Screen("bar", 18);
  Add<UIPanel>("in the bar", &bar.node());
  bar.JoinScreen(&a);
  EXPECT_THAT(Order(), ElementsAre("UI", "behind B", "B", "backdrop", "A", "list of A", "bar", "in the bar"));
}

// An effect that is drawn just above a widget, as it was batched a frame ago.
class Effect : public Component {
 public:
  void OnUpdate() override {
    // Reads the queue from the frame before, as this frame's batching is still to come; without a
    // draw call the last value stays.
    if (const auto call = above->GetDrawCall()) queue = call->render_queue + 1;
  }
  Ref<UIWidget> above;
  int queue = kUsualQueue;
};

TEST_F(UIPanelTest, EffectsLieBetweenWidgetsAndFollowThem) {
  UITexture& s1 = Picture("S1", 0);
  UITexture& s2 = Picture("S2", 1);
  auto& effect = Add<Effect>("E");
  effect.above = &s1;
  const auto list = [&] {
    Frame();
    std::vector<std::pair<int, std::string>> sorted = {
        {s1.GetDrawCall()->render_queue, "S1"}, {s2.GetDrawCall()->render_queue, "S2"}, {effect.queue, "E"}};
    std::sort(sorted.begin(), sorted.end());
    return sorted[0].second + " " + sorted[1].second + " " + sorted[2].second;
  };
  Frame();
  EXPECT_EQ(list(), "S1 E S2");
  // E still holds one more than the old queue of S1, so it shows below S1 for one frame and
  // catches up in the next.
  s1.SetDepth(2);
  EXPECT_EQ(list(), "S2 E S1");
  EXPECT_EQ(list(), "S2 S1 E");
}

TEST_F(UIPanelTest, TheScreenIsAsHighAsTheRootWhateverTheDevice) {
  MainScreen().pixel_width = 2340;
  MainScreen().pixel_height = 1080;
  int resized = 0;
  ui.screenResized.Add(Callback<>([&] { ++resized; }));
  Frames(2);
  EXPECT_EQ(resized, 1);
  // 2340 * 720 / 1080 = 1560. Two changed fields and two frames still make a single event.
  EXPECT_EQ(MainScreen().Size(), Vec2(1560, 720));
  EXPECT_EQ(root.PixelSizeAdjustment(), 1);
  EXPECT_EQ(MainScreen().FromPixel({1170, 540}), Vec2(780, 360));
  MainScreen().pixel_width = 1440;  // 4 : 3 still shows all of the design's width
  Frame();
  // At 720 high the screen would be 960 wide, less than 1280, so the width is held and the height
  // grows to 1280 * 3 / 4 = 960.
  EXPECT_EQ(MainScreen().Size(), Vec2(1280, 960));
}

TEST_F(UIPanelTest, ASteadyPanelAllocatesNothing) {
  UILabel::SetDefaultFont(&font);
  for (int i = 0; i < 100; ++i) {
    Picture(Join(i), static_cast<size_t>(i % 2)).left = Edge{0, 4, true};
    Add<UILabel>(Join(i)).SetText("text");
  }
  UITexture& moving = Picture("moving");
  // Gives the interface time to settle and its buffers to grow; after that, a moving picture must
  // make do with the memory there is.
  Frames(3);
  const size_t before = Allocations();
  for (int i = 0; i < 5; ++i) {
    moving.node().SetPosition({static_cast<float>(i), 0});
    Frame();
  }
  EXPECT_EQ(Allocations(), before);
}

}  // namespace
}  // namespace game
