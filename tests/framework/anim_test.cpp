/*
 * Checks what moves on the screen, from the bare curve functions up to whole sequences. Most
 * fixtures drive a node by hand: an animation is started, Frame() or Frames() lets time pass, and
 * the node's position, scale or alpha is compared with the value due by then. Callbacks made by
 * Note write their names into a shared list, so the order and the moment of an ending can be
 * checked as well. The later tests cover rolling numbers, tween steps, dialogs that unfold and
 * fold, and texts with expressions.
 */
#include <gmock/gmock.h>

#include "engine/animation/clip_player.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/label.h"
#include "framework/anim/arrival.h"
#include "framework/anim/expression_text.h"
#include "framework/anim/number_effect.h"
#include "framework/anim/sequence.h"
#include "framework/anim/waiting.h"
#include "framework/panels/inner_dialog.h"
#include "support/log.h"
#include "support/panels.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST(Curves, PassTheirMarks) {
  struct Case {
    CurveMethod method;
    float factor, value;  // on the way from 2 to 4
  };
  using enum CurveMethod;
  // EastIn at half way gives 2 + 2 * 0.25 = 2.5, and EastOut 2 + 2 * 0.75 = 3.5. Appear, Jump,
  // Breath and Bounce go beyond 4 on their way. A factor of 7 is past the end and stays at 4, and
  // the method given by its bare number comes out at 3, as a linear one would.
  const Case kCases[] = {{Scale_Linear, 0.25f, 2.5f},
                         {Scale_EastIn, 0.5f, 2.5f},
                         {Scale_EastOut, 0.5f, 3.5f},
                         {Scale_Appear, 0.714f, 4.472f},
                         {Scale_Appear, 1, 4},
                         {Scale_Jump, 0.3f, 5.44f},
                         {Scale_Jump, 0.5f, 5},
                         {Scale_Breath, 0.5f, 4.4f},
                         {Scale_Bounce, 0.2f, 6},
                         {Scale_Bounce, 1, 4},
                         {Scale_ElasticDisappear, 1, 4},
                         {Scale_EastIn, 7, 4},
                         {static_cast<CurveMethod>(5), 0.5f, 3}};
  for (const auto& [method, factor, value] : kCases) {
    EXPECT_NEAR(UpdateScale({2, 2, 2}, {4, 4, 4}, factor, method).x, value, 0.01f)
        << static_cast<int>(method);
  }
  EXPECT_NEAR(UpdateFloat(2, 4, 0.5f, Alpha_EaseOut), 3.75f, 1e-5f);
  EXPECT_NEAR(UpdateFloat(2, 4, 0.5f, Alpha_Breath), 3, 1e-5f);
  EXPECT_NEAR(UpdateVector3({2, 0}, {4, 0}, 0.25f, Pos_EaseInOut).x, 2.1817f, 1e-3f);
}

class AnimTest : public testing::Test, protected Panels {
 protected:
  // A power of two, which a float holds exactly. Sums of frames therefore carry no rounding error,
  // and the tests may compare positions with EXPECT_EQ.
  static constexpr float kFrame = 1.0f / 32;  // what passes with each Frame()
  // The name is captured by value, since the callback runs long after the argument is gone. It
  // also holds the fixture, so it must not be called once the test is over.
  Callback<> Note(std::string name) {
    return [this, name] { ended.push_back(name); };
  }
  Node& node = NewNode("moved");
  std::vector<std::string> ended;
};

TEST_F(AnimTest, ReachesItsEndAndTellsAFrameLater) {
  UIAnimCenter::StartAnim(1, &node, {10, 0}, {20, 0}, CurveMethod::Pos_Linear, 2 * kFrame, Note("a"));
  EXPECT_EQ(node.Position().x, 10);
  Frame();
  EXPECT_EQ(node.Position().x, 15);
  // No start is given, so it goes on from 15, where the first one had brought the node. It takes
  // the place of the first, whose callback is dropped: "a" must not turn up in the list.
  UIAnimCenter::StartAnim(1, &node, {40, 0}, CurveMethod::Pos_Linear, 2 * kFrame,
                          Note("b"));  // the same again
  // These two frames bring the node to 40, but the callback waits for the frame after.
  Frames(2);
  EXPECT_EQ(node.Position().x, 40);
  EXPECT_THAT(ended, IsEmpty());
  Frame();
  EXPECT_THAT(ended, ElementsAre("b"));
  EXPECT_TRUE(context.anims.Idle());
}

TEST_F(AnimTest, TakesAsLongWhateverTheFrameRate) {
  UIAnimCenter::StartAnim(1, &node, {}, {100, 0}, CurveMethod::Pos_Linear, 0.5f);
  // Thirty frames of 1/120 s make 0.25 s, half of the way. The five of 1/25 s add 0.2 s, and 0.45
  // of 0.5 s is 90 of 100.
  Frames(30, 1.0 / 120);  // as while a level loads
  EXPECT_NEAR(node.Position().x, 50, 0.1f);
  Frames(5, 1.0 / 25);
  EXPECT_NEAR(node.Position().x, 90, 0.1f);
}

TEST_F(AnimTest, StoppingEndsSilentlyResettingGoesBack) {
  Node& other = NewNode("other");
  UIAnimCenter::StartAnim(1, &node, {10, 0}, {20, 0}, CurveMethod::Pos_Linear, 8 * kFrame, Note("a"));
  UIAnimCenter::StartAnim(1, &other, {10, 0}, {20, 0}, CurveMethod::Pos_Linear, 8 * kFrame, Note("b"));
  UIAnimCenter::StartAnim(2, &node, {1, 1, 1}, {3, 3, 3}, CurveMethod::Scale_Linear, 8 * kFrame, Note("c"));
  Frame();
  // Without a node given, this reaches both nodes that run animation 1. They jump to their end and
  // their callbacks stay silent, whereas the reset below puts the scale back to its start and does
  // call "c".
  UIAnimCenter::StopAnim(1);
  UIAnimCenter::ResetAnim(2);
  EXPECT_EQ(node.Position().x, 20);
  EXPECT_EQ(other.Position().x, 20);
  EXPECT_EQ(node.Scale().x, 1);
  EXPECT_THAT(ended, ElementsAre("c"));
}

TEST_F(AnimTest, AButtonTappedQuicklyKeepsItsSize) {
  // Both animations are cut off partway in each round. If a new one took the size of that moment
  // as the node's own, the error would grow with the rounds and the scale would not come back to
  // exactly 1.
  for (int i = 0; i < 5; ++i) {
    UIAnimCenter::StartAnim(1, &node, CurveMethod::Scale_Bounce, 8 * kFrame);
    Frames(2);
    UIAnimCenter::StartAnim(1, &node, CurveMethod::Scale_Appear, 8 * kFrame);
    Frame();
  }
  Frames(12);
  EXPECT_EQ(node.Scale(), Vec3(1, 1, 1));
}

TEST_F(AnimTest, CallbacksMayStartStopAndClear) {
  Node& other = NewNode("other");
  UIAnimCenter::StartAnim(1, &node, {1, 0}, CurveMethod::Pos_Linear, 0, Note("never"));
  // Both animations are due in the same frame. Clearing from within this callback must also drop
  // the other one before it is told, and the ninety started here have to wait for the next frame
  // although they take no time. So many at once also test that the center can take in new
  // animations while it is busy with the old.
  UIAnimCenter::StartAnim(2, &other, {1, 0}, CurveMethod::Pos_Linear, 0, [&] {
    UIAnimCenter::Clear();
    for (int i = 10; i < 100; ++i)
      UIAnimCenter::StartAnim(i, &node, {2, 0}, CurveMethod::Pos_Linear, 0, Note("new"));
  });
  Frame();
  EXPECT_THAT(ended, IsEmpty());
  Frame();
  EXPECT_EQ(ended.size(), 90u);
}

TEST_F(AnimTest, WhatLoopsEndsWithItsNode) {
  auto& widget = node.AddComponent<UIWidget>();
  // A loop has no end of its own: it reaches 1 after two frames and is back at 0 in the third.
  // Destroying the node is what has to remove it from the center.
  UIAnimCenter::StartAnim(1, &node, 0.0f, 1.0f, CurveMethod::Alpha_Linear, 2 * kFrame, {}, true);
  Frames(2);
  EXPECT_EQ(widget.Alpha(), 1);
  Frame();
  EXPECT_EQ(widget.Alpha(), 0);
  node.Destroy();
  Frames(2);
  EXPECT_TRUE(context.anims.Idle());
}

TEST_F(AnimTest, FadingOutSwitchesTheNodeOff) {
  auto& widget = node.AddComponent<UIWidget>();
  UIAnimCenter::StartAnim(1, &node, 0.5f, 0.0f, CurveMethod::Alpha_Linear, kFrame);
  Frames(2);
  EXPECT_FALSE(node.IsActive());
  // The alpha returns to its starting value once the node is off. Otherwise the node would be
  // invisible when it is switched on again.
  EXPECT_EQ(widget.Alpha(), 0.5f);
}

// Starts ninety animations as soon as its node is switched on, to bring about calls of StartAnim
// within StartAnim.
class Restless : public Component {
 public:
  void OnEnable() override {
    for (int i = 10; i < 100; ++i) UIAnimCenter::StartAnim(i, &node(), {2, 0}, CurveMethod::Pos_Linear, 1);
  }
};
const ComponentClass<Restless> kRestless("Test/Restless");

TEST_F(AnimTest, WhatAFadeSwitchesOnMayStartAnimationsItself) {
  // Off before Restless is added, so that its OnEnable waits until the fade switches the node on.
  node.SetActive(false);
  auto& widget = node.AddComponent<UIWidget>();
  node.AddComponent<Restless>();
  // OnEnable runs inside this call and adds ninety entries to the center. The fade must not lose
  // hold of its own entry meanwhile, which shows in its alpha: 0.25 at the start and 0.5 after one
  // of two frames.
  UIAnimCenter::StartAnim(1, &node, 0.25f, 0.75f, CurveMethod::Alpha_Linear, 2 * kFrame);
  EXPECT_TRUE(node.IsActive());
  EXPECT_EQ(widget.Alpha(), 0.25f);
  Frame();
  EXPECT_EQ(widget.Alpha(), 0.5f);
}

TEST_F(AnimTest, ASequencePlaysInOrderAndTellsItsEnd) {
  // Kept off while the steps and the callback are put together, so that nothing begins with half a
  // sequence.
  node.SetActive(false);
  // Adds one step with a target of its own, which rests at x = 50. The steps are components of the
  // same node, and they play in the order in which they were added.
  const auto add = [&](UIAnimType type, float delay, bool waits) -> UIAnimInfo& {
    auto& info = node.AddComponent<UIAnimInfo>();
    info.transTarget = &NewNode("target", &node, {50, 0});
    info.animType = type;
    info.delayTime = delay;
    info.isWaitForLast = waits;
    info.animTime = 2 * kFrame;
    return info;
  };
  const Ref<Node> first = add(UIAnimType::LeftIn, 0, false).transTarget;
  const Ref<Node> second = add(UIAnimType::PopUpWidth0_100, 1.6f * kFrame, true).transTarget;
  auto& manager = node.AddComponent<UIAnimManager>();
  manager.playOverCallBack = Note("over");
  node.SetActive(true);
  // The second round shows that Play starts afresh: the first target goes back from 50 to -150,
  // and the second shrinks to nothing again.
  for (int round = 0; round < 2; ++round) {
    manager.Play();
    EXPECT_EQ(first->Position().x, -150);
    EXPECT_EQ(second->Scale().x, 0);
    // After four frames the first step, two frames long, is over. The second waits for it and then
    // for its own delay of 1.6 frames, so it has not grown yet.
    Frames(4);
    EXPECT_EQ(first->Position().x, 50);
    EXPECT_EQ(second->Scale().x, 0);
    Frames(7);
    EXPECT_NEAR(second->Scale().x, 1, 0.01f);
    EXPECT_THAT(std::exchange(ended, {}), ElementsAre("over"));
  }
  // Sequences with this kind stay still.
  node.GetComponent<UIAnimInfo>()->animType = UIAnimType::PopUp0_100;
  first->SetPosition({});
  manager.Play();
  Frames(9);
  EXPECT_EQ(first->Position().x, 0);
}

TEST_F(AnimTest, ASequenceWaitsForAClip) {
  std::vector<std::string> errors;
  const auto clip = AnimationClip::Parse(
      R"({"tracks": [{"property": "position.x", "keys": [[0, 0], [0.125, 8]]}]})", "swing", errors);
  auto& player = node.AddComponent<ClipPlayer>();
  auto& info = node.AddComponent<UIAnimInfo>();
  info.transTarget = &node;
  info.animType = UIAnimType::Animation;
  auto& manager = node.AddComponent<UIAnimManager>();
  manager.playOverCallBack = Note("over");
  manager.Play();  // nothing to wait for yet
  Frames(3);
  EXPECT_THAT(std::exchange(ended, {}), ElementsAre("over"));
  player.defaultClip = clip.get();
  // The clip moves 8 in 0.125 s, which is four frames at 2 each. After four frames the node stands
  // at 6 and not at 8, because the clip sets off one frame after Play.
  for (int round = 0; round < 2; ++round) {
    manager.Play();
    Frames(4);
    EXPECT_EQ(node.Position().x, 6);
    EXPECT_THAT(ended, IsEmpty());
    Frames(2);
    EXPECT_EQ(node.Position().x, 8);
    EXPECT_THAT(std::exchange(ended, {}), ElementsAre("over"));
  }
  // Forty frames are ten times the length of the clip, and still the end is not told: a looped
  // step keeps its sequence open.
  info.isLoop = true;
  manager.Play();
  Frames(40);
  EXPECT_THAT(ended, IsEmpty());
  EXPECT_TRUE(player.IsPlaying("swing"));
}

TEST(RollStep, TakesBigStepsFirstAndAlwaysArrives) {
  // The start is in the list too, so 23 entries mean 22 steps. The loop ends on an exact match,
  // which means RollStep has to land on its target and not just come close.
  std::vector<double> shown = {0};
  while (shown.back() != 1500) shown.push_back(RollStep(shown.back(), 1500));
  EXPECT_EQ(shown.size(), 23u);
  EXPECT_EQ(shown[1], 695);
  EXPECT_EQ(shown[13], 1471 - 8);
  // Fractions, a way down below zero, and numbers too large for simple steps: above 16777216 a
  // float skips odd whole numbers, and 9.1e18 lies just under the limit of a signed 64-bit
  // integer.
  const std::pair<double, double> kCases[] = {{0, 10.5}, {10.2, 10.7}, {5, -3.5}, {16777296, 16777300},
                                              {0, 9e15}, {0, 9.1e18}};
  for (const auto& [from, to] : kCases) {
    double at = from;
    for (int i = 0; i < 300 && at != to; ++i) at = RollStep(at, to);
    EXPECT_EQ(at, to) << from;
  }
}

TEST_F(AnimTest, ARollingNumberIsWrittenWithCommas) {
  auto& label = Add<UILabel>("number");
  auto& number = label.node().AddComponent<NumberEffect>();
  number.padLeftStr = std::string("x");
  // A float would turn this into 123,456,792, so the digits show that the value is kept more
  // exactly. The next value is just one higher and has to be reached within two frames.
  number.SetNumValue(123456789);
  number.SetNumEnd();
  EXPECT_EQ(label.Text(), "x123,456,789");
  number.SetNumValue(123456790);
  Frames(2);
  EXPECT_EQ(label.Text(), "x123,456,790");
  EXPECT_FALSE(number.isPlaying());
  // As a double this float is slightly more than 12.3, and the extra digits must not be written.
  number.SetNumValue(12.3f);
  number.SetNumEnd();
  EXPECT_EQ(label.Text(), "x12.3");
}

TEST_F(AnimTest, StepsBeginWhenThoseBeforeHadTheirTime) {
  const auto step = [&](std::string name, float seconds) {
    return std::make_shared<TweenFunctionData>(&node, seconds, Note(std::move(name)));
  };
  TweenFunction::Begin(node, 0, Note("at once"));
  // Step "a" begins at once, "b" after 0.2 s and "c" after 0.5 s. The frames below stop at 0.1,
  // 0.3, 0.4 and 0.6 s, so the third one brings nothing new.
  TweenArray::Begin(node, 1, {step("a", 0.2f), step("b", 0.3f), step("c", 0.5f)});
  Frame(0.1);
  EXPECT_THAT(ended, ElementsAre("at once", "a"));
  Frame(0.2);
  EXPECT_EQ(ended.back(), "b");
  Frame(0.1);
  EXPECT_EQ(ended.back(), "b");
  Frame(0.2);
  EXPECT_EQ(ended.back(), "c");
  // A step may begin another sequence in the place of its own.
  TweenArray::Begin(node, 1, {std::make_shared<TweenFunctionData>(&node, 1, [&, name = std::string(40, 'd')] {
                      // This replaces the sequence whose step is running right now. The step uses
                      // its captured name afterwards, so it has to stay alive until it returns.
                      // Forty characters are too long to be stored inside the string object
                      // itself, which makes a name that was freed too early more likely to show.
                      TweenArray::Begin(node, 1, {step("e", 1)});
                      ended.push_back(name);
                    })});
  Frames(2);
  EXPECT_THAT(ended, testing::Contains(std::string(40, 'd')));
  EXPECT_EQ(std::exchange(ended, {}).back(), "e");
  TweenFunction::Begin(node, 0.3f, Note("dropped"));
  // The waiting call goes with its node: twenty frames are 0.625 s, well past the 0.3 s it was due
  // after.
  node.Destroy();
  Frames(20);
  EXPECT_THAT(ended, IsEmpty());
}

// A sheet within a dialog that unfolds in 0.2 s. The dialog has a button.
class ArrivalTest : public AnimTest {
 protected:
  ArrivalTest() {
    node.AddComponent<InnerDialog>();
    button.AddComponent<BoxCollider>();
    auto& unfolding = sheet.AddComponent<TweenScale>();
    unfolding.to = {1, 1, 1};
    unfolding.duration = 0.2f;
    // Leaving folds the sheet, but what is switched off at the end is the whole dialog around it.
    arrival.hides = &node;
    node.SetActive(false);
  }
  float Size() const { return sheet.Scale().x; }

  Node& button = NewNode("button", &node);
  Node& sheet = NewNode("sheet", &node);
  // Has to stand below the sheet, because members are initialised in the order of their
  // declaration.
  UIArrival& arrival = sheet.AddComponent<UIArrival>();
};

TEST_F(ArrivalTest, UnfoldsEachTimeAndFoldsBeforeItIsHidden) {
  for (int visit = 0; visit < 2; ++visit) {
    arrival.Show(true);
    EXPECT_EQ(Size(), 0);
    // Three seconds would be enough for the whole unfolding of 0.2 s. So long a frame must hardly
    // count, or the player would miss the movement.
    Frame(3);  // the one that loads a screen
    EXPECT_LT(Size(), 0.3f);
    Frames(8);
    EXPECT_EQ(Size(), 1);
    arrival.Leave(Note("gone"));
    // Three frames are about 0.09 s, midway through the folding. With the next five it is over,
    // and the dialog is hidden and the callback called.
    Frames(3);
    EXPECT_GT(Size(), 0);
    EXPECT_LT(Size(), 1);
    EXPECT_THAT(ended, IsEmpty());
    Frames(5);
    EXPECT_FALSE(node.IsActive());
    EXPECT_THAT(std::exchange(ended, {}), ElementsAre("gone"));
  }
}

TEST_F(ArrivalTest, ARowThatTakesTheNextPlaceIsThereAtOnce) {
  // Coming then skips the unfolding, while leaving still takes its time.
  arrival.onlyLeaves = true;
  arrival.Come();
  EXPECT_EQ(Size(), 1);
  arrival.Leave();
  Frames(3);
  EXPECT_LT(Size(), 1);
}

TEST_F(ArrivalTest, WhatLeavesHearsNothingUntilItComesBack) {
  const auto hears = [&] { return button.GetComponent<BoxCollider>()->Running(); };
  arrival.Come();
  Frames(10);
  arrival.Leave(Note("gone"));
  // The button goes deaf as soon as the leaving begins, not when it ends, so a second tap cannot
  // reach it. A dialog on its way out no longer counts as open either, which is why LeaveOpen
  // finds nothing to close.
  EXPECT_FALSE(hears());
  EXPECT_FALSE(InnerDialog::LeaveOpen(root.node()));
  Frame();
  // Coming back after one frame calls the leaving off: the button hears again, and "gone" is not
  // told even after ten more frames.
  arrival.Come();
  EXPECT_TRUE(hears());
  Frames(10);
  EXPECT_EQ(Size(), 1);
  EXPECT_THAT(ended, IsEmpty());

  // Its screen closes while it leaves.
  Node& screen = NewNode("screen");
  node.SetParent(&screen);
  arrival.Leave();
  // Switching the screen off cuts the folding short. The dialog must count as gone when the screen
  // returns, and not stand there half folded.
  screen.SetActive(false);
  screen.SetActive(true);
  EXPECT_FALSE(node.IsActive());
  arrival.Come();
  EXPECT_TRUE(hears());
}

TEST_F(ArrivalTest, IsThereAndGoneAtOnceWithoutAnimations) {
  // No frame passes in this test, so coming and leaving have to be finished, callback included,
  // when the calls return.
  ports.animations = false;
  arrival.Come();
  EXPECT_EQ(Size(), 1);
  arrival.Leave(Note("gone"));
  EXPECT_FALSE(node.IsActive());
  EXPECT_THAT(ended, ElementsAre("gone"));
}

TEST(ParseSymbol, FindsTheExpressionsInAText) {
  using enum TextType;
  EXPECT_THAT(ParseSymbol("Hi{3}there{77}"),
              ElementsAre(LabelType{"Hi", Character}, LabelType{"{3}", Expression},
                          LabelType{"there", Character}, LabelType{"{77}", Expression}));
  // Braces around a letter are plain text, and so is the stray brace before {5}: both join the
  // characters in front of the expression.
  EXPECT_THAT(ParseSymbol("{a}{{5}"),
              ElementsAre(LabelType{"{a}{", Character}, LabelType{"{5}", Expression}));
  EXPECT_THAT(ParseSymbol(""), IsEmpty());
}

TEST_F(AnimTest, ExpressionsFlowAndAppearOneByOne) {
  auto& text = Add<ExpressionAndTextCtrl>("bubble");
  text.isHaveTypeWriter = true;
  text.SetText("{1}{2}{3}{50}");
  // Looks at active children alone, since widgets that are not in use stay below the node.
  const auto shown = [&] {
    std::vector<Vec3> places;
    for (const Node* child : text.node().Children()) {
      if (child->IsActive() && child->GetComponent<UISprite>()) places.push_back(child->Position());
    }
    return places;
  };
  EXPECT_THAT(shown(), ElementsAre(Vec3(0, 0)));
  Frames(5);
  EXPECT_THAT(shown(), ElementsAre(Vec3(0, 0), Vec3(40, 0)));
  EXPECT_FALSE(text.PlayToEnd());
  EXPECT_THAT(shown(), ElementsAre(Vec3(0, 0), Vec3(40, 0), Vec3(0, -30)));
  const size_t widgets = text.node().Children().size();
  text.SetText("{4}{5}");
  // A shorter text makes do with the widgets that are there, so the number of children stays the
  // same.
  EXPECT_EQ(text.node().Children().size(), widgets);
}

}  // namespace
}  // namespace game
