/*
 * Drives buttons, toggles, sliders, text inputs, tweens and drag and drop as a player would. Most
 * tests put a control into the scene, queue touches, keys or typed text, and let frames pass,
 * since much of the input takes effect in a frame. They then compare values, node positions, drawn
 * corners or the notes that callbacks have left in a shared list. Where input is queued without a
 * frame in between, the order in which it is handled is the thing under test.
 */
#include <gmock/gmock.h>

#include "engine/draw/atlas.h"
#include "engine/draw/image.h"
#include "engine/draw/texture.h"
#include "engine/ui/button.h"
#include "engine/ui/drag_drop.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout.h"
#include "engine/ui/play_sound.h"
#include "engine/ui/port.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "engine/ui/tween.h"
#include "support/interface.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class UIControlsTest : public testing::Test, protected Interface {
 protected:
  UIControlsTest() { UILabel::SetDefaultFont(&font); }
  // The widget comes first because it gives the control its size. The default place is the middle,
  // where a tap at {} hits it.
  template <class T>
  T& Control(std::string_view name, Vec3 place = {}, Vec2 size = {200, 60}) {
    auto& box = Add<UIWidget>(name, nullptr, place);
    box.SetSize(size);
    return box.node().AddComponent<T>();
  }
  // The callback holds the fixture itself, so it may run only as long as the list of notes lives.
  Callback<> Note(std::string what) {
    return [this, what] { told.push_back(what); };
  }

  std::vector<std::string> told;
};

TEST_F(UIControlsTest, AButtonSinksAtOnceAndWearsThePictureOfItsState) {
  Texture texture(Image(8, 8));
  // Four pictures, each 2 of the 8 pixels wide, begin at u = 0, 0.25, 0.5 and 0.75. Multiplied by
  // 4, the first corner's u is thus the index of the picture's name. There is no state picture for
  // "plain".
  Atlas atlas(R"({"sprites": {"button_red": {"rect": [0, 0, 2, 8]}, "button_red_down": {"rect": [2, 0, 2, 8]},
                              "button_off": {"rect": [4, 0, 2, 8]}, "plain": {"rect": [6, 0, 2, 8]}}})",
              "kit", &texture);
  auto& sprite = Add<UISprite>("button");
  sprite.SetAtlas(&atlas);
  sprite.SetSprite("button_red");
  sprite.SetSize({200, 60});
  auto& button = sprite.node().AddComponent<UIButton>();
  button.onClick.Add(Note("click"));
  button.onRefuse.Add(Note("refuse"));
  auto& caption = Add<UILabel>("caption", &sprite.node());
  caption.SetText("A");
  const auto low_end = [](const UIWidget& widget) { return widget.GetDrawCall()->GetQuads()[0].position.y; };
  // Runs a frame before it reads, because the corners are those of the last draw. Whoever wants
  // low_end of a new state has to call this first.
  const auto picture = [&](const UIWidget& widget) {
    Frame();
    const Vertex& corner = widget.GetDrawCall()->GetQuads()[0];
    const char* names[] = {"red", "down", "off", "plain"};
    return std::string(names[static_cast<size_t>(corner.uv.x * 4)]) + (corner.grey ? " gray" : "");
  };
  EXPECT_EQ(picture(sprite), "red");
  const float rest = low_end(caption);

  Down({});
  EXPECT_EQ(picture(sprite), "down");
  // The caption sinks with the button in the same frame, but only as it is drawn: its node stays
  // in place, so layout and code that read the position notice nothing.
  EXPECT_EQ(low_end(caption), rest - 5);
  EXPECT_EQ(caption.node().Position(), Vec3());
  Move({50, 0});  // a drag ends without a click
  EXPECT_EQ(picture(sprite), "red");
  Up({50, 0});
  Frame();
  EXPECT_THAT(told, IsEmpty());

  button.SetEnabled(false);
  EXPECT_EQ(picture(sprite), "off");
  Tap({});
  // Cloned while the original wears the "off" picture. The copy must still know "red" as its
  // normal one, or it would look disabled for good.
  Node& copy = sprite.node().Clone(&root.node());
  copy.GetComponent<UIButton>()->SetEnabled(true);
  EXPECT_EQ(picture(*copy.GetComponent<UISprite>()), "red");
  // The copy lies over the original and would take the taps that follow.
  copy.DestroyNow();
  button.SetEnabled(true);
  Rest();
  Tap({});
  // A waiting button looks pressed and swallows the tap: it adds neither a "click" nor a "refuse"
  // to the notes.
  button.SetWaiting(true);
  Tap({});
  EXPECT_EQ(picture(sprite), "down");
  EXPECT_THAT(told, ElementsAre("refuse", "click"));
  button.SetWaiting(false);

  sprite.SetSprite("plain");  // without pictures of its states it sinks as a whole, and turns gray
  button.SetEnabled(false);
  EXPECT_EQ(picture(sprite), "plain gray");
  button.SetEnabled(true);
  // The comma makes sure that the frame inside picture has run before the edge is read.
  const float edge = (picture(sprite), low_end(sprite));
  Down({});
  EXPECT_EQ(picture(sprite), "plain");
  EXPECT_EQ(low_end(sprite), edge - 5);
}

TEST_F(UIControlsTest, EventListsCallEachOnceAndMuteOnRequest) {
  auto& button = Control<UIButton>("button");
  struct Handler : Component {
    void Run() { ++runs; }
    int runs = 0;
  };
  auto& handler = Add<Handler>("handler");
  button.onClick.Add(&handler, &Handler::Run);
  // The same method of the same object is already in the list, so this adds nothing and one tap
  // counts one run.
  button.onClick.Add(&handler, &Handler::Run);
  button.onClick.Add(Callback<>([] { throw GameError("a broken handler ends nobody else's"); }));
  button.onClick.Add(Note("last"));
  Tap({});
  EXPECT_EQ(handler.runs, 1);
  EXPECT_THAT(told, ElementsAre("last"));
  EventDelegate& first = *button.onClick.Delegates()[0];
  // Execute tells whether the call went through. It gives false while the delegate is muted, and
  // again once the handler's node is gone, so a dead target is never called.
  first.isInterceptEvent = true;
  EXPECT_FALSE(first.Execute());
  first.isInterceptEvent = false;
  EXPECT_TRUE(first.Execute());
  handler.node().DestroyNow();
  EXPECT_FALSE(first.Execute());
}

class Receiver : public Component {
 public:
  void OnChosen(Ref<Node> node) { chosen = node; }
  Ref<Node> chosen;
};
// Registers the method that the button finds by the string "OnChosen"; C++ itself has no lookup of
// methods by name. It stands at namespace scope so that it exists before the tests run.
const ComponentClass<Receiver, &Receiver::OnChosen> kReceiver("TestReceiver");

TEST_F(UIControlsTest, AMessageButtonSendsItsParameterOnItsTrigger) {
  auto& receiver = Add<Receiver>("receiver");
  auto& button = Control<UIButtonCustomMessage>("button");
  MakeTouchable(button.node());
  button.target = &receiver.node();
  button.functionName = "OnChosen";
  button.parameter = &root.node();
  // Muted, the tap must leave the receiver untouched; the same tap goes through as soon as the
  // flag is cleared.
  button.isInterceptEvent = true;
  Tap({});
  EXPECT_EQ(receiver.chosen, nullptr);
  button.isInterceptEvent = false;
  Tap({});
  EXPECT_EQ(receiver.chosen, &root.node());
  receiver.chosen = nullptr;
  button.trigger = UIButtonCustomMessage::Trigger::OnPress;
  // There is no Up: with this trigger the press alone has to send.
  Down({});
  Frame();
  EXPECT_EQ(receiver.chosen, &root.node());
}

TEST_F(UIControlsTest, OfAGroupOnlyOneIsOnInEachScreen) {
  const auto tab = [&](const char* name, float x) -> UIToggle& {
    auto& toggle = Control<UIToggle>(name, {x, 0});
    toggle.group = 1;
    // Notes the value at the moment of the call, which shows that the old toggle goes off before
    // the new one reports that it is on.
    toggle.onChange.Add(Callback<>(
        [&toggle, this] { told.push_back(Join(toggle.node().Name(), toggle.Value() ? " on" : " off")); }));
    return toggle;
  };
  UIToggle& a = tab("a", -200);
  UIToggle& b = tab("b", 200);
  auto& mark = Add<UIWidget>("mark", &b.node());
  b.mark = &mark;
  // It has the same group number but a panel of its own, so switching a or b must leave it on.
  auto& elsewhere = Add<UIPanel>("screen").node().AddComponent<UIToggle>();
  elsewhere.group = 1;
  Frame();
  a.SetValue(true);
  elsewhere.SetValue(true);
  Tap({200, 0});
  Tap({200, 0});  // one stays on
  EXPECT_TRUE(b.Value() && !a.Value() && elsewhere.Value());
  EXPECT_THAT(told, ElementsAre("a on", "a off", "b on"));
  Frames(10);
  EXPECT_EQ(mark.Alpha(), 1);
  // Without this the mark fades over several frames; with it the new alpha is there as soon as
  // SetValue returns. Code may switch off the last toggle of a group, although a tap may not.
  b.instant = true;
  b.SetValue(false);
  EXPECT_EQ(mark.Alpha(), 0);
}

TEST_F(UIControlsTest, ASliderFollowsTheFingerInSteps) {
  auto& slider = Control<UISlider>("slider");
  // Five steps are the values 0, 0.25, 0.5, 0.75 and 1. The first value is set before the callback
  // is added, so it leaves no note.
  slider.steps = 5;
  slider.SetValue(0);
  auto& thumb = NewNode("thumb", &slider.node(), {0, 3});
  slider.thumb = &thumb;
  slider.onChange.Add(Callback<>([&] { told.push_back(Join(slider.Value())); }));
  // On a slider 200 wide, -35 is (100 - 35) / 200 = 0.325, which snaps to 0.25. The move to 300
  // lies beyond the end and is held at 1, with the thumb at x = 100 and its own y unchanged.
  Down({-35, 0});
  Frame();
  Move({300, 0});
  Frame();
  EXPECT_THAT(told, ElementsAre("0.25", "1"));
  EXPECT_EQ(thumb.Position(), Vec3(100, 3));
}

TEST_F(UIControlsTest, TextIsWrittenWhereTheCaretStands) {
  auto& field = Control<UIInput>("field");
  auto& label = Add<UILabel>("label", &field.node());
  field.label = &label;
  field.defaultText = "Your name";
  field.characterLimit = 6;
  // Called by hand once label, default text and limit are set; right after it the label shows the
  // default text.
  field.OnWake();
  field.onSubmit.Add(Note("submit"));
  EXPECT_EQ(label.Text(), "Your name");
  input.Type("lost");
  Frame();
  Tap({});
  // The limit counts UTF-16 units: the emoji takes two, so these five characters fill all six.
  input.Type("ab\U0001F600de");
  Frame();
  EXPECT_EQ(field.Value(), "ab\U0001F600de");
  input.KeyDown(Key::Left);
  Frame();
  // Without the release, the next KeyDown would not be a second press.
  input.KeyUp(Key::Left);
  input.KeyDown(Key::Left);
  Frame();
  input.Type("\bxyz");  // takes a whole character, and then two more units than it had fit
  Frame();
  EXPECT_EQ(field.Value(), "abxyde");
  // Delete takes the character behind the caret, here the d, where backspace took the one before
  // it.
  input.Type("\x7f");
  Frame();
  EXPECT_EQ(field.Value(), "abxye");
  for (const auto& [typed, left] :
       {std::pair("z", "z"), std::pair("\b", "")}) {  // both replace what is marked
    input.KeyDown(Key::SelectAll);
    Frame();
    input.KeyUp(Key::SelectAll);
    input.Type(typed);
    Frame();
    EXPECT_EQ(field.Value(), left);
  }
  // This input has a single line, so a line break becomes a space.
  field.SetValue("to\nyou");
  EXPECT_EQ(field.Value(), "to you");
  field.inputType = UIInput::Type::Password;
  // One bullet stands for each character, and the brackets are not read as a tag.
  field.SetValue("[u]");
  EXPECT_EQ(label.Text(), "\u2022\u2022\u2022");
  Tap({500, 300});
  input.Type("lost");
  Frame();
  EXPECT_EQ(field.Value(), "[u]");
}

TEST_F(UIControlsTest, TheEnterKeySendsOnceWhatWasWritten) {
  auto& field = Control<UIInput>("field");
  field.label = &Add<UILabel>("label", &field.node());
  field.OnWake();
  field.onSubmit.Add(Note("submit"));
  auto& cover = Control<UIButton>("cover");  // as while an answer is awaited
  cover.node().SetActive(false);
  Tap({});
  // Gives the number of submits caused by this text alone, since the exchange empties the notes
  // each time.
  const auto sends = [&](std::string_view typed) {
    input.Type(typed);
    Frame();
    return std::exchange(told, {}).size();
  };
  EXPECT_EQ(sends("a\n\n"), 1u);
  EXPECT_EQ(sends("\n"), 0u);
  EXPECT_EQ(sends("b\n"), 1u);  // that is something else
  // Soon after a submit, Enter on the same text is ignored. After this pause it counts as a new
  // wish and sends again.
  Frames(32);
  EXPECT_EQ(sends("\n"), 1u);
  // The cover lies over the selected input, and while it does, Enter must not send.
  cover.node().SetActive(true);
  EXPECT_EQ(sends("c\n"), 0u);
}

TEST_F(UIControlsTest, AnOwnTextReplacesTheProposedOne) {
  auto& field = Control<UIInput>("field");
  auto& label = Add<UILabel>("label", &field.node());
  field.label = &label;
  field.OnWake();
  // The proposal is marked by the first tap, so "Mi" replaces it and "ra" goes on behind. After 32
  // frames the second tap is no double click: it drops the marking and sets the caret in the
  // middle of "Winter", which gives "Win", "Mira", "ter".
  constexpr int kNever = -1;  // frames until the second tap; a double click marks it as well
  for (const auto& [pause, left] :
       {std::pair(kNever, "Mira"), std::pair(0, "Mira"), std::pair(32, "WinMirater")}) {
    field.Propose("Winter");
    Tap({});
    Frames(pause);
    if (pause != kNever) Tap({});
    input.Type("Mi");
    Frame();
    input.Type("ra");
    Frame();
    EXPECT_EQ(field.Value(), left);
    Tap({500, 300});
  }
}

TEST_F(UIControlsTest, ADoubleClickMarksANumberAndNoSentence) {
  auto& field = Control<UIInput>("field");
  field.label = &Add<UILabel>("label", &field.node());
  field.OnWake();
  // A number is marked as a whole, so "3" replaces "12" and one character is left. In standard
  // text the double click only sets the caret, and "3" makes it three.
  for (const auto& [type, left] :
       {std::pair(UIInput::Type::Number, 1u), std::pair(UIInput::Type::Standard, 3u)}) {
    field.inputType = type;
    field.SetValue("12");
    for (int i = 0; i < 2; ++i) Tap({});
    input.Type("3");
    Frame();
    EXPECT_EQ(field.Value().size(), left);
    Tap({500, 300});
  }
}

TEST_F(UIControlsTest, WhatWasWrittenHasTheColourOfItsLabel) {
  auto& field = Control<UIInput>("field");
  auto& label = Add<UILabel>("label", &field.node());
  const Color ink = Color::Hex(0x123456);
  label.SetColor(ink);
  field.label = &label;
  field.defaultText = "Your name";
  // The default text already has a colour of its own here. If OnWake took that one for the label's
  // colour, written text would keep it.
  field.OnFieldSet();  // on a page that opens later
  EXPECT_NE(label.GetColor(), ink);
  field.OnWake();
  field.SetValue("ann");
  EXPECT_EQ(label.GetColor(), ink);
}

TEST_F(UIControlsTest, KeysAndTextOfOneFrameKeepTheirOrder) {
  auto& field = Control<UIInput>("field");
  Frame();
  Tap({});
  input.Type("bd");
  input.KeyDown(Key::Left);
  input.KeyUp(Key::Left);
  input.Type("c");
  input.KeyDown(Key::Home);
  // Home has to act between the two texts: "bd" with c put before the d is "bcd", and the a then
  // goes in front.
  input.Type("a");
  Frames(5);
  EXPECT_EQ(field.Value(), "abcd");
  input.Type("e");
  // Comes after the "e" in the queue. Were the key handled first, the letter would replace the
  // whole text.
  input.KeyDown(Key::SelectAll);
  Frames(2);
  EXPECT_EQ(field.Value(), "aebcd");
  for (int press = 0; press < 2; ++press) {
    input.KeyDown(Key::Left);
    input.KeyUp(Key::Left);
  }
  input.Type("f");
  Frames(5);
  EXPECT_EQ(field.Value(), "faebcd") << "two presses of a key are two steps";
}

TEST_F(UIControlsTest, TheTabKeyLeadsThroughTheInputsOfAForm) {
  Node& form = NewNode("form");
  std::vector<UIInput*> inputs;
  auto& row = Add<UIWidget>("row", &form);
  for (const char* name : {"account", "password"}) inputs.push_back(&Add<UIInput>(name, &row.node()));
  inputs.push_back(&Add<UIInput>("notice", &form));
  PointerEvents::Current().Select(&inputs[0]->node());
  input.Type("ann");
  Frame();
  // From account, Tab leads to password, then notice, then around to account again, where "a"
  // turns "ann" into "anna". The text queued after each Tab belongs to the input that the key
  // leads to.
  for (const char* typed : {"secret", "hello", "a"}) {
    input.KeyDown(Key::Tab);
    input.Type(typed);  // before the next frame, as fast typists do
    Frame();
    input.KeyUp(Key::Tab);
    Frame();
  }
  EXPECT_EQ(inputs[0]->Value(), "anna");
  EXPECT_EQ(inputs[1]->Value(), "secret");
  EXPECT_EQ(inputs[2]->Value(), "hello") << "below their row";
  input.Type("\n");  // nothing else happens on it
  Frames(2);
  EXPECT_TRUE(inputs[1]->IsSelected());
}

TEST_F(UIControlsTest, ArrowsLeadThroughTheLinesOfALongText) {
  auto& field = Control<UIInput>("field");
  auto& label = Add<UILabel>("label", &field.node());
  field.label = &label;
  // Ten letters fit into a width of 100, so the text breaks into "one two", "three four" and "five
  // six".
  label.SetSize({100, 0});
  label.SetPivot(Pivot::TopLeft);
  Frame();
  Tap({});
  field.SetValue("one two three four five six");
  const auto press = [&](Key key) {
    input.KeyDown(key);
    input.KeyUp(key);
    Frames(2);
  };
  press(Key::Home);
  press(Key::Down);
  input.Type("A");
  Frame();
  press(Key::End);
  press(Key::Down);  // there is none
  input.Type("B");
  Frame();
  EXPECT_THAT(field.Value(), testing::EndsWith("sixB"));
  const size_t at = field.Value().find('A');
  EXPECT_GT(at, 0u);
  EXPECT_EQ(field.Value()[at - 1], ' ') << "the second line begins with a word";
  // With everything marked, Left goes to the beginning of the marking and not one step back from
  // the caret.
  press(Key::SelectAll);
  press(Key::Left);
  input.Type("C");
  Frame();
  EXPECT_THAT(field.Value(), testing::StartsWith("Cone"));
}

TEST_F(UIControlsTest, ACountTakesTheDigitsOfEachKeyboard) {
  auto& count = Control<UIInput>("count");
  count.inputType = UIInput::Type::Number;
  std::vector<std::string> heard;
  count.onChange.Add([&] { heard.push_back(count.Value()); });
  Frame();
  Tap({});
  // An Arabic-Indic 1, an extended Arabic-Indic 2 and a full-width 3 are stored as plain digits,
  // and the letter and the comma are dropped, which leaves "1234".
  input.Type("\u0661\u06F2a\uFF13,4");
  input.KeyDown(Key::Home);
  input.Type("x0");  // what it doesn't take moves no cursor
  input.Type("5");
  Frames(4);
  EXPECT_EQ(count.Value(), "051234");
  // One call for what was typed before Home and one for what came after it, not one for each
  // digit. Losing the selection adds the third.
  EXPECT_EQ(heard.size(), 2u);
  PointerEvents::Current().Select(nullptr);
  EXPECT_EQ(heard.size(), 3u) << "it is finished";
}

TEST_F(UIControlsTest, WhatIsWrittenGoesToTheInputThatWasPressedBefore) {
  std::vector<UIInput*> inputs;
  for (const float y : {100, -100}) inputs.push_back(&Control<UIInput>("field", {0, y}));
  Frame();
  Tap({0, 100});
  input.Type("secret1");
  Frame();
  // Text, press and text must be taken in the order they came. If the press went first, the "2"
  // would end up in the second input.
  input.Type("2");  // all within one frame of a busy machine
  Down({0, -100});
  Up({0, -100});
  input.Type("ann");
  Frames(4);
  EXPECT_EQ(inputs[0]->Value(), "secret12");
  EXPECT_EQ(inputs[1]->Value(), "ann");
}

TEST_F(UIControlsTest, WhatAnInputMethodStillShowsIsKeptByWhoLeavesTheInput) {
  std::vector<UIInput*> inputs;
  for (const float y : {100, -100}) {
    inputs.push_back(&Control<UIInput>("field", {0, y}));
    inputs.back()->label = &Add<UILabel>("label", &inputs.back()->node());
  }
  Frame();
  inputs[0]->Propose("Winter");
  Tap({0, 100});
  // What is being composed shows in the label and replaces the marked proposal, but it is not part
  // of the value yet.
  input.Compose("ni");
  Frame();
  EXPECT_EQ(inputs[0]->label->Text(), "ni");
  EXPECT_EQ(inputs[0]->Value(), "");
  input.Compose("");
  input.Type("\u4F60");
  Frame();
  input.Compose("\uB155");  // in Korean, each last syllable
  Frame();
  EXPECT_EQ(inputs[0]->Value(), "\u4F60");
  // Leaving the input takes over the syllable still being composed, and none of it may appear in
  // the input that was tapped.
  Tap({0, -100});
  EXPECT_EQ(inputs[0]->Value(), "\u4F60\uB155");
  EXPECT_EQ(inputs[1]->label->Text(), "");
}

TEST_F(UIControlsTest, TweensAreReusedAndUnscaled) {
  Node& node = NewNode("node");
  // With the time scale at 0 the world stands still, so movement proves that tweens count real
  // time.
  world.SetTimeScale(0);
  auto& tween = TweenPosition::Start(node, 0.5f, {100, 0});
  tween.onFinished.Add(Note("there"));
  Frames(2, 0.125);
  EXPECT_EQ(node.Position(), Vec3(50, 0));
  // Starting again on the same node gives back the same tween, with its callbacks. A duration of 0
  // arrives within the call and finishes at once.
  EXPECT_EQ(&TweenPosition::Start(node, 0, {80, 0}), &tween);
  EXPECT_EQ(node.Position(), Vec3(80, 0));
  EXPECT_THAT(told, ElementsAre("there"));
  tween.duration = 0.5f;
  tween.delay = 0.25f;
  // Three frames make 0.375 seconds, of which the delay takes 0.25. The rest is a quarter of the
  // duration, so the node goes back a quarter of the way from 80 to 50: 80 - 7.5 = 72.5.
  tween.PlayReverse();
  Frames(3, 0.125);
  EXPECT_EQ(node.Position(), Vec3(72.5f, 0));
  tween.style = TweenStyle::PingPong;
  // Six frames are one and a half durations: three quarters down to the start and three quarters
  // up again, which ends at 72.5 as before.
  Frames(6, 0.125);
  EXPECT_EQ(node.Position(), Vec3(72.5f, 0));
}

TEST_F(UIControlsTest, ATweenThatRestsLeavesFramesAsTheyAreAndStillArrives) {
  Node& node = NewNode("node");
  // Eight frames of 0.125 fill the one second exactly. At most five of them may move the node, and
  // it must still stand precisely at its goal after the last.
  TweenPosition::Start(node, 1, {80, 0}).rest = 1;
  int moves = 0;
  for (int frame = 0; frame < 8; ++frame) {
    const Vec3 before = node.Position();
    Frames(1, 0.125);
    moves += node.Position() != before;
  }
  EXPECT_LE(moves, 5);
  EXPECT_EQ(node.Position(), Vec3(80, 0));
}

TEST_F(UIControlsTest, WhatIsDroppedStaysInAContainerOrReturns) {
  NewNode("drag root").AddComponent<UIDragDropRoot>();
  auto& bag = Add<UIGrid>("bag", nullptr, {-300, 0});
  bag.node().SetScale({0.5f, 0.5f, 1});
  auto& item = Control<UIDragDropItem>("item", {-300, 0}, {60, 60});
  item.node().SetParent(&bag.node());
  // The item lies in the middle of the bag, whose scale of 0.5 must not rub off on it when it is
  // dragged out and put back.
  item.node().SetPosition({});
  auto& slot = Control<UIDragDropContainer>("slot", {300, 0}, {100, 100});
  MakeTouchable(slot.node());
  Frame();
  const auto drag = [&](Vec2 from, Vec2 to) {
    Down(from);
    Frame();
    Move(to);
    Frame();
    // Asked while the item is still held, so that the answer shows what lies beneath it.
    Node* below = PointerEvents::Current().HitAt(OnScreen(to)).node;
    Up(to);
    Frames(2);
    return below;
  };
  drag({-300, 0}, {0, 200});
  EXPECT_EQ(item.node().Parent(), &bag.node());
  EXPECT_EQ(item.node().Position(), Vec3());
  EXPECT_EQ(item.node().Scale(), Vec3(1, 1, 1)) << "as large as before";
  // The finger is over the slot when it is lost. That is no drop, so the item goes back to the
  // bag.
  Down({-300, 0});
  Frame();
  Move({310, 10});
  Frame();
  input.CancelAll();
  Frames(2);
  EXPECT_EQ(item.node().Parent(), &bag.node()) << "the window has lost the finger";
  EXPECT_EQ(drag({-300, 0}, {310, 10}), &slot.node());  // the item itself is not in the way
  EXPECT_EQ(item.node().Parent(), &slot.node());
  // Now a copy is dragged. Dropped where there is no container it vanishes, and the original
  // remains the slot's one child.
  item.cloneOnDrag = true;
  drag({310, 10}, {0, 0});
  EXPECT_EQ(item.node().Parent(), &slot.node());
  EXPECT_EQ(slot.node().Children().size(), 1u);
}

TEST_F(UIControlsTest, AClickWithoutAClipHasTheGamesOwnSound) {
  // No line hands this object on: constructing a UIPort is enough to make it the one in use.
  struct Game : UIPort {
    void PlaySound(int id) override { played.push_back(id); }
    std::vector<int> played;
  } game;
  auto& sound = Control<UIPlaySound>("button");
  MakeTouchable(sound.node());
  Frame();
  Tap({});
  // The default sound belongs to clicks. Without a clip, a press stays silent, so the second tap
  // adds nothing.
  sound.trigger = SoundTrigger::OnPress;
  Tap({});
  EXPECT_THAT(game.played, ElementsAre(kClickSound));

  // Also one that closes its screen, whichever of the two comes first.
  auto& button = Control<UIButton>("closes", {0, 200});
  button.node().AddComponent<UIPlaySound>();
  // The click switches off the node that also carries the sound, which must be heard nevertheless.
  button.onClick.Add(Callback<>([&] { button.node().SetActive(false); }));
  Frame();
  Tap({0, 200});
  EXPECT_THAT(game.played, ElementsAre(kClickSound, kClickSound));
}

}  // namespace
}  // namespace game
