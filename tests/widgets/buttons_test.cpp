/*
 * Presses buttons and tabs with simulated fingers and frames of chosen length, and counts what
 * gets through. Much of it is about timing: a button with settles set refuses taps for a while
 * after it appears, and goes on refusing as long as the finger keeps tapping without a pause. The
 * rest covers the looks of a disabled button, callbacks that share its node, and tab bars that
 * open pages, tell a screen and move a mark. Sounds stands in for the game and records what is
 * played.
 */
#include <gmock/gmock.h>

#include "engine/scene/box_collider.h"
#include "engine/ui/layout.h"
#include "engine/ui/localize.h"
#include "engine/ui/panel.h"
#include "engine/ui/port.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/sprite.h"
#include "framework/anim/anim_center.h"
#include "framework/pointer_callbacks.h"
#include "support/interface.h"
#include "support/log.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/waiting/tabs.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Sounds : UIPort {
  void PlaySound(int id) override { played.push_back(id); }
  // The prefix lets a test tell a caption that was looked up from one that was merely copied.
  std::string Localized(std::string_view key) override { return Join("text of ", key); }
  std::vector<int> played;
};

class ButtonsTest : public testing::Test, protected Interface {
 protected:
  template <class T>
  T& Make(std::string_view name, Vec3 place = {}) {
    auto& sprite = Add<UISprite>(name, nullptr, place);
    // The size is centred on the place, so a tap at the origin meets a button made without a
    // place, and one at 300 misses it.
    sprite.SetSize({100, 60});
    return sprite.node().AddComponent<T>();
  }
  Sounds game;
};

TEST_F(ButtonsTest, WaitsBetweenClicksAndSoundsWhenOneCounts) {
  auto& button = Make<UIButton3>("buy");
  button.clickGap = 1;
  int clicks = 0;
  button.onClick.Add(Callback<>([&] { ++clicks; }));
  Tap({});
  EXPECT_EQ(clicks, 1);
  LoggedLines log;
  Frame(0.5);
  Tap({});
  EXPECT_EQ(clicks, 1);
  EXPECT_THAT(log.Take(), ElementsAre("click fast, pls wait for seconds"));
  // The refused tap must not start the gap anew: half a second before it and half a second after
  // it make up the full second since the click that counted. That is also why three taps give only
  // two sounds.
  Frame(0.5);
  Tap({});
  EXPECT_EQ(clicks, 2);
  EXPECT_THAT(game.played, ElementsAre(200001, 200001));
}

TEST_F(ButtonsTest, ATapThatWasMeantForWhatLayThereBeforeBuysNothing) {
  auto& button = Make<UIButton3>("buy");
  int clicks = 0;
  button.onClick.Add(Callback<>([&] { ++clicks; }));
  button.node().SetActive(false);
  // The flag is set while the button is hidden, so that it already holds when the button appears.
  button.settles = true;
  button.node().SetActive(true);
  // A quarter second after appearing is too early; after another quarter the tap counts, although
  // one was refused in between.
  Frame(0.25);
  Tap({});
  EXPECT_EQ(clicks, 0);
  Frame(0.25);
  Tap({});
  EXPECT_EQ(clicks, 1);

  button.node().SetActive(false);
  button.node().SetActive(true);
  Down({});
  Up({});
  // Both finger events are waiting before this frame begins. Its 0.8 s would be long enough to
  // settle, but the tap was made before the button could be seen, so the length of the frame must
  // not count in its favour.
  Frame(0.8);
  EXPECT_EQ(clicks, 1) << "in the slow frame that has brought it";
}

TEST_F(ButtonsTest, WhatSpendsRestsAtFirstThoughItLearnsOfItOnlyThen) {
  auto& button = Make<UIButton3>("agree");
  int clicks = 0;
  button.onClick.Add(Callback<>([&] { ++clicks; }));
  button.node().SetActive(false);
  Frames(10, 0.1);
  button.node().SetActive(true);
  // The button is already active here, so the time of its appearance has to be noted whether or
  // not the flag is set. Otherwise the tap 0.3 s later would find nothing to measure from.
  button.settles = true;  // as the dialog that asks something decides
  Frame(0.3);
  Tap({});
  EXPECT_EQ(clicks, 0);
}

TEST_F(ButtonsTest, WhoseFingerMovesToWhatItHasBroughtUpNeedNotWaitLong) {
  const Vec3 aside{300, 0, 0};
  auto& buy = Make<UIButton3>("buy", aside);
  auto& agree = Make<UIButton3>("agree");
  agree.settles = true;
  int clicks = 0;
  agree.onClick.Add(Callback<>([&] { ++clicks; }));
  buy.onClick.Add(Callback<>([&] { agree.node().SetActive(true); }));
  const auto clicks_after = [&](double waited, double pause) {
    agree.node().SetActive(false);
    // Three quiet seconds keep the taps of one case from influencing the next.
    Frames(30, 0.1);
    Tap({aside.x, aside.y});
    Frames(static_cast<int>(waited * 10), 0.1);
    // Switching it off and on makes it appear now, also when the tap on the other button showed it
    // earlier. The wait thus separates that tap from this appearance, and the pause separates the
    // appearance from the next tap.
    agree.node().SetActive(false);
    agree.node().SetActive(true);
    Frame(pause);
    Tap({});
    // Returns the count and clears it for the next case.
    return std::exchange(clicks, 0);
  };
  EXPECT_EQ(clicks_after(0, 0.1), 0) << "it was on its way before";
  // A tap elsewhere just before shortens the rest, so 0.3 s is enough here. With three seconds
  // between, the same 0.3 s is too short.
  EXPECT_EQ(clicks_after(0, 0.3), 1);
  EXPECT_EQ(clicks_after(3, 0.3), 0) << "nobody awaited it any more";
}

TEST_F(ButtonsTest, WhatIsBackFromItsRequestCanBePressedAgainAtAnEasyPace) {
  auto& exchange = Make<UIButton3>("exchange");
  Node& shield = Add<UISprite>("request").node();
  // The greater depth puts the shield above the button, and its collider takes the taps while it
  // is active.
  shield.GetComponent<UISprite>()->SetDepth(5);
  shield.AddComponent<BoxCollider>();
  shield.SetActive(false);
  int clicks = 0;
  exchange.onClick.Add(Callback<>([&] {
    ++clicks;
    shield.SetActive(true);
  }));
  const auto clicks_at = [&](int frames_apart) {
    Frames(30, 0.1);
    clicks = 0;
    // Each tap that counts raises the shield, and two frames later it is lifted again. At five
    // frames apart the taps are 0.5 s from each other and all count; at three frames they are 0.3
    // s apart and some are dropped.
    for (int tap = 0; tap < 4; ++tap) {
      Tap({});
      Frames(2, 0.1);
      shield.SetActive(false);
      Frames(frames_apart - 2, 0.1);
    }
    return clicks;
  };
  EXPECT_EQ(clicks_at(5), 4);
  EXPECT_LT(clicks_at(3), 4) << "a double tap is one";
  exchange.settles = true;
  // With the flag set, taps 0.3 s apart never leave the pause it asks for, so at most the first
  // gets through.
  EXPECT_EQ(clicks_at(3), 1) << "the first one may have been free";
}

TEST_F(ButtonsTest, WhoTapsAShowAwaySpendsNothing) {
  auto& show = Make<UIButton3>("skip");
  auto& next = Make<UIButton3>("next");
  int clicks = 0;
  next.onClick.Add(Callback<>([&] { ++clicks; }));
  // Each call waits 0.6 s before its tap, which matters for the sums below.
  const auto tap_on = [&] {
    Frames(6, 0.1);
    Tap({});
    return std::exchange(clicks, 0);
  };
  for (const bool spends : {false, true}) {
    next.settles = spends;
    next.node().SetActive(false);
    show.node().SetActive(true);
    Frames(40, 0.1);
    // This tap falls on the show, and its time must be remembered for the button that takes the
    // show's place.
    tap_on();
    show.node().SetActive(false);
    next.node().SetActive(true);
    // A button that settles refuses taps that follow each other every 0.6 s, because each refused
    // tap makes it wait again. The extra 0.4 s below makes the pause a full second, and from then
    // on it takes taps at the usual pace.
    EXPECT_EQ(tap_on(), spends ? 0 : 1);
    EXPECT_EQ(tap_on(), spends ? 0 : 1);
    Frames(4, 0.1);
    EXPECT_EQ(tap_on(), 1);
    EXPECT_EQ(tap_on(), 1) << "as often as one likes";
  }
  Node& shield = Add<UISprite>("request").node();
  shield.GetComponent<UISprite>()->SetDepth(5);
  shield.AddComponent<BoxCollider>();
  Frame();
  // The shield was there for a single frame and the button itself never went away, so it need not
  // settle again.
  shield.SetActive(false);
  EXPECT_EQ(tap_on(), 1) << "back from its request";
}

TEST_F(ButtonsTest, WhoTapsThroughAShowThatTakesNoTapsSpendsNothing) {
  auto& draw = Make<UIButton3>("draw");
  draw.settles = true;
  Node& show = Make<UIButton>("show").node();
  // The show lies above the button, and while the hold below lasts it does not get the taps
  // either.
  show.GetComponent<UISprite>()->SetDepth(5);
  show.SetActive(false);
  Blocker::Token blocked;
  int draws = 0;
  draw.onClick.Add(Callback<>([&] {
    ++draws;
    show.SetActive(true);
    // The token keeps all input ignored for as long as it is held; assigning an empty one releases
    // it.
    blocked = events.ignoreAll.Hold();
  }));
  const auto tap_on = [&](int taps) {
    while (taps-- > 0) {
      Frames(6, 0.1);
      Tap({});
    }
  };
  // The first tap draws. The other five reach nobody, yet they must be noted as taps, or the two
  // after the show would look like a fresh start.
  tap_on(6);
  show.SetActive(false);
  blocked = {};
  tap_on(2);
  EXPECT_EQ(draws, 1);
  // Together with the 0.6 s inside tap_on this gives the one second without taps that lets the
  // button take one again.
  Frames(4, 0.1);
  tap_on(1);
  EXPECT_EQ(draws, 2);
}

TEST_F(ButtonsTest, AnImpatientFingerPressesNothingThatComesUnderIt) {
  auto& strengthen = Make<UIButton3>("strengthen");
  auto& several = Make<UIButton3>("several times");
  int spent = 0;
  several.onClick.Add(Callback<>([&] { ++spent; }));
  const auto show = [&](bool next) {
    strengthen.node().SetActive(!next);
    several.node().SetActive(next);
  };
  constexpr int kFrames = 60;  // of a second with five taps
  for (const bool settles : {false, true}) {
    several.settles = settles;
    // The change is tried at every third frame of the second, so that it falls at each stage of a
    // press: at 3 the finger is just being lifted, at 12 it is just coming down, at 6 it is away.
    for (int comes = 3; comes < kFrames; comes += 3) {
      show(false);
      // A second without taps, so that a round does not inherit the rhythm of the one before.
      Frames(10, 0.1);
      // A plain button has to hold out for the rest of this one second; one that settles must
      // refuse for as long as the tapping lasts, here four seconds.
      for (int frame = 0; frame < (settles ? 4 : 1) * kFrames; ++frame) {
        // The buttons change before the finger events of the same frame are sent, so a press begun
        // on the old button can end over the new one.
        if (frame == comes) show(true);
        if (frame % 12 == 0) Down({});
        if (frame % 12 == 3) Up({});
        Frame(1.0 / kFrames);
      }
      EXPECT_EQ(std::exchange(spent, 0), 0) << "settles: " << settles << ", after " << comes << " frames";
    }
  }
}

TEST_F(ButtonsTest, NorDoesItAfterASlowFrame) {
  auto& skip = Make<UIButton3>("skip");
  auto& again = Make<UIButton3>("again");
  again.settles = true;
  again.node().SetActive(false);
  int spent = 0;
  again.onClick.Add(Callback<>([&] { ++spent; }));
  constexpr int kComes = 5, kSlow = 10;
  for (int frame = 0; frame < 60; ++frame) {
    if (frame == kComes) {
      skip.node().SetActive(false);
      again.node().SetActive(true);
    }
    Down({});
    Up({});
    // Every tenth frame takes 0.5 s instead of 0.2, starting with the first. Taps come once a
    // frame, so a slow frame stretches the time between two of them, and that must not pass for a
    // pause of the finger.
    Frame(frame % kSlow == 0 ? 0.5 : 0.2);
  }
  EXPECT_EQ(spent, 0);
}

TEST_F(ButtonsTest, NorDoesWhatIsBackFromALongWaitOnASlowMachine) {
  auto& order = Make<UIButton3>("order");
  order.settles = true;
  Node& shield = Add<UISprite>("request").node();
  shield.GetComponent<UISprite>()->SetDepth(5);
  shield.AddComponent<BoxCollider>();
  shield.SetActive(false);
  int orders = 0;
  order.onClick.Add(Callback<>([&] {
    ++orders;
    shield.SetActive(true);
  }));
  for (int frame = 0; frame < 12; ++frame) {
    // At 0.5 s a frame this is four seconds in. The taps have gone on all the while, so lifting
    // the shield must not let a second order through.
    if (frame == 8) shield.SetActive(false);
    Down({});
    Up({});
    Frame(0.5);
  }
  EXPECT_EQ(orders, 1);
}

TEST_F(ButtonsTest, ItsStateColoursTheCaptionAndHidesItsEffects) {
  Node& node = NewNode("buy");
  auto& caption = Add<UILabel>("caption", &node);
  const Color own = {0, 0, 1}, off = {1, 0, 0};
  caption.SetColor(own);
  Node& glow = Add<UIParticleEffect>("glow", &node).node();
  auto& button = node.AddComponent<UIButton3>();
  button.disabledTextColor = off;
  // The round without the flag has to come first, since it leaves the glow on. The second round
  // can then show that the flag does not prevent hiding; it only keeps BeNormal from bringing the
  // effects back.
  for (const bool leaves_effects : {false, true}) {
    button.NotControlEffects = leaves_effects;
    button.BeDisabled();
    EXPECT_EQ(caption.GetColor(), off);
    EXPECT_FALSE(glow.IsActive());
    button.BeNormal();
    EXPECT_EQ(caption.GetColor(), own);
    EXPECT_EQ(glow.IsActive(), !leaves_effects);
  }
}

TEST_F(ButtonsTest, TellsWhenTheMouseComesAndGoes) {
  auto& button = Make<FBButton>("buy");
  std::string heard;
  button.AddHoverMouseOverAction([&] { heard += "old "; });
  // The second action replaces the first, so "old" is not heard.
  button.AddHoverMouseOverAction([&] { heard += "over "; });
  button.AddHoverMouseOutAction([&] { heard += "out "; });
  // The first place is over the button and the second beside it, which gives one entry and one
  // exit.
  for (const Vec2 at : {Vec2{0, 0}, Vec2{300, 0}}) {
    Move(at, kLeftButton);
    Frame();
  }
  EXPECT_EQ(heard, "over out ");
}

TEST_F(ButtonsTest, WearsTheCaptionOfItsStateAndTellsWhyItIsOff) {
  auto& button = Make<UIButton3>("buy");
  auto& caption = Add<UILabel>("caption", &button.node());
  caption.node().AddComponent<UILocalize>().key = std::string("buy");
  button.normalText = std::string("buy");
  button.disabledText = std::string("sold");
  int clicks = 0, refusals = 0;
  button.onClick.Add(Callback<>([&] { ++clicks; }));
  button.onRefuse.Add(Callback<>([&] { ++refusals; }));
  button.node().SetActive(false);
  // The state changes while the button is hidden, and the caption must be right as soon as it is
  // shown again.
  button.BeDisabled();
  button.node().SetActive(true);
  EXPECT_EQ(caption.Text(), "text of sold");
  EXPECT_TRUE(caption.Gray());
  Tap({});
  // A tap on a disabled button goes to onRefuse; it neither clicks nor makes a sound.
  EXPECT_EQ(refusals, 1);
  EXPECT_THAT(game.played, IsEmpty());
  button.BeNormal();
  EXPECT_EQ(caption.Text(), "text of buy");
  EXPECT_FALSE(caption.Gray());
  Tap({});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonsTest, SwitchedOffBeforeItsPageWasSeenItGetsItsColoursBack) {
  Node& page = NewNode("page");
  page.SetActive(false);
  auto& sprite = Add<UISprite>("buy", &page);
  auto& button = sprite.node().AddComponent<UIButton3>();
  auto& caption = Add<UILabel>("caption", &button.node());
  caption.SetColor(Color::Hex(0xFF0000));
  // The page has not been active yet, so the button has to note the caption's own colour at this
  // point, before it turns it gray. Noted later, the gray look would be what BeNormal restores.
  button.BeDisabled();
  page.SetActive(true);
  EXPECT_TRUE(caption.Gray());
  button.BeNormal();
  EXPECT_EQ(caption.GetColor(), Color::Hex(0xFF0000));
}

TEST_F(ButtonsTest, ShrinksBackThoughItWasSwitchedOffUnderTheFinger) {
  UIAnimCenter anims;
  auto& button = Make<UIButton3>("buy");
  button.BTN_PRESSED_SCALE = 1.2f;
  const auto size = [&] {
    // The animations advance only by these calls; twenty are enough to finish the change of size.
    for (int i = 0; i < 20; ++i) anims.Tick();
    return button.node().Scale().x;
  };
  Down({});
  Frame();
  EXPECT_FLOAT_EQ(size(), 1.2f);
  // The finger is still down. The release that follows reaches a disabled button, which must still
  // return to scale 1.
  button.BeDisabled();
  Up({});
  Frame();
  EXPECT_FLOAT_EQ(size(), 1);
}

TEST_F(ButtonsTest, AClickInsideAClickIsNotHeard) {
  auto& first = Make<FBButton>("first");
  auto& second = Make<FBButton>("second", {300, 0});
  int clicks = 0;
  second.onClick.Add(Callback<>([&] { ++clicks; }));
  first.onClick.Add(Callback<>([&] {
    // This click runs inside the first button's click and is to be ignored. The error after it
    // leaves the handler early, and the mark of a click in progress must be taken back even so, or
    // the tap on the second button below would be ignored as well.
    second.OnClick();
    throw GameError("broken handler");
  }));
  Tap({});
  EXPECT_EQ(clicks, 0);
  Tap({300, 0});
  EXPECT_EQ(clicks, 1);
}

TEST_F(ButtonsTest, AButtonThatIsOffMutesTheCallbacksOnItsNode) {
  auto& button = Make<UIButton3>("buy");
  int long_presses = 0, clicks = 0;
  button.AddLongPressCallBack(Callback<>([&] { ++long_presses; }));
  button.node().GetComponent<UIMouseClick>()->MouseActon = Callback<>([&] { ++clicks; });
  // The counters are not reset between the rounds, so the disabled one has to come first: it must
  // leave both at zero.
  for (const bool on : {false, true}) {
    button.SetIsEnabled(on);
    Down({});
    // The finger rests for six frames, long enough to count as a long press when the button is on.
    Frames(6);
    Up({});
    Frame();
    EXPECT_EQ(long_presses > 0, on);
    EXPECT_EQ(clicks > 0, on);
  }
}

TEST_F(ButtonsTest, ABarThatHasNotWokenKnowsItsTabs) {
  Node& page = NewNode("page");
  page.SetActive(false);
  auto& paper = Add<UISprite>("daily", &page);
  paper.node().AddComponent<UITabCellCtrl>();
  auto& bar = page.AddComponent<UITabCtrl>();
  // The page is inactive, so the bar has not set itself up; the call has to look for the cells
  // first.
  bar.EnableTabCtrl(0, false);
  EXPECT_TRUE(paper.Gray());
  EXPECT_EQ(bar.GetCellName(0), "daily");
}

TEST_F(ButtonsTest, TabsCloseRanksWhenOneGoes) {
  auto& bar = Add<UITabCtrl>("bar");
  bar.node().AddComponent<UIGrid>();
  Node &first = Add<UISprite>("first", &bar.node()).node(),
       &second = Add<UISprite>("second", &bar.node()).node();
  Frames(2);
  const Vec3 front = first.Position();
  // Without this check the last expectation would also hold if the grid had never moved the tabs
  // apart.
  ASSERT_NE(second.Position(), front);
  first.SetActive(false);
  bar.RepostionCell();
  Frames(2);
  EXPECT_EQ(second.Position(), front);
}

class TabScreen : public Component {
 public:
  void OnTabSelected(int index) { selected.push_back(index); }
  void CheckTabCanSelected(int index) { asked.push_back(index); }
  std::vector<int> selected, asked;
};
// The bar is given just the screen's node, so the two methods have to be registered with the class
// for it to reach them.
const ComponentClass<TabScreen, &TabScreen::OnTabSelected, &TabScreen::CheckTabCanSelected> kScreen;

class TabsTest : public ButtonsTest {
 protected:
  TabsTest() {
    for (int i = 0; i < 3; ++i) {
      // Tabs are 90 wide and 100 apart, so taps at 0, 100 and 200 meet the first, second and
      // third.
      auto& tab = Add<UIWidget>("tab", &tabs, {static_cast<float>(100 * i), 0});
      tab.SetSize({90, 60});
      auto& cell = tab.node().AddComponent<UITabCellCtrl>();
      cell.imgSelected = &NewNode("on", &tab.node());
      cell.attachedPage = &NewNode("page");
      pages.push_back(Ref<Node>(cell.attachedPage));
    }
    bar = &tabs.AddComponent<UITabCtrl>();
    bar->handleObj = &screen.node();
    Frame();
  }
  // The index of the page that is open; -1 for none, 99 for several.
  int Open() {
    int open = -1;
    for (size_t i = 0; i < pages.size(); ++i) {
      if (pages[i]->IsActive()) open = open == -1 ? static_cast<int>(i) : 99;
    }
    return open;
  }

  Node& tabs = NewNode("tabs");
  Ref<UITabCtrl> bar;
  TabScreen& screen = Add<TabScreen>("screen");
  std::vector<Ref<Node>> pages;
};

TEST_F(TabsTest, ShowsThePageOfTheSelectedTab) {
  EXPECT_EQ(Open(), 0);
  // The first tab opens by itself and the screen is not told of it.
  EXPECT_THAT(screen.selected, IsEmpty());
  Tap({200, 0});
  EXPECT_EQ(Open(), 2);
  EXPECT_THAT(game.played, ElementsAre(200002));
  // Selecting again tells the screen a second time, while -1 and 3 lie outside the three tabs and
  // are ignored. That makes two entries, both 2.
  bar->ReSelect();
  bar->SelectTab(-1);
  bar->SelectTab(3);
  EXPECT_THAT(screen.selected, ElementsAre(2, 2));

  int told = -1;
  bar->OnTabSelected = Callback<int>([&](int index) { told = index; });
  // With this set the callback alone hears of the change, so the screen's list stays as it was.
  bar->isInterceptEvent = true;
  bar->SelectTab(1);
  EXPECT_EQ(told, 1);
  EXPECT_THAT(screen.selected, ElementsAre(2, 2));
  bar->CancleAllCheck();
  EXPECT_EQ(Open(), -1);
  EXPECT_EQ(bar->curSelect(), -1);
}

TEST_F(TabsTest, KeepsATabThatWasSelectedBeforeItsPageWasSeen) {
  Node& page = NewNode("page");
  page.SetActive(false);
  auto& late = Add<UITabCtrl>("late", &page);
  for (int i = 0; i < 3; ++i) Add<UIWidget>("tab", &late.node()).node().AddComponent<UITabCellCtrl>();
  Node& inner = NewNode("a bar in the page of a tab", late.node().Children()[0]);
  inner.AddComponent<UITabCtrl>();
  // This cell belongs to the inner bar. The outer one must not collect it, or it would count four
  // tabs.
  Add<UIWidget>("tab", &inner).node().AddComponent<UITabCellCtrl>();
  // The choice is made before the bar wakes, and waking must not put the first tab back in its
  // place.
  late.SelectTab(2);
  page.SetActive(true);
  EXPECT_EQ(late.curSelect(), 2);
  EXPECT_EQ(late.cellList.size(), 3u);
}

TEST_F(TabsTest, ScrollsTheSelectedTabIntoSight) {
  Node& list = NewNode("list", nullptr, {0, 400});
  list.AddComponent<UIPanel>().clipSize = Vec2{100, 150};
  list.AddComponent<UIScrollView>();
  Node& mark = NewNode("mark", &list);
  for (int i = 0; i < 6; ++i) {
    auto& tab = Add<UIWidget>("tab", &list, {0, 50 - 60.0f * static_cast<float>(i)});
    tab.SetSize({90, 50});
    tab.node().AddComponent<UIAnimTabCellCtrl>();
  }
  UIAnimCenter anims;
  auto& animated = list.AddComponent<UIAnimTabCtrl>();
  animated.tabSelectBg = &mark;
  animated.SelectTab(5);
  for (int i = 0; i < 60; ++i) {
    anims.Tick();
    Frame();
  }
  // The last tab is at 50 - 5 * 60 = -250 and reaches down to -275, while the view ends at -75.
  // The list therefore moves up by 200 from 400.
  EXPECT_NEAR(list.Position().y, 400 + 200, 1);
  EXPECT_NEAR(mark.Position().y, -250, 1);
}

TEST_F(TabsTest, ItsMarkFindsATabThatMovesWhenAListCloses) {
  Node& list = NewNode("list");
  list.AddComponent<UITable>().columns = 1;
  Node& mark = NewNode("mark");
  std::vector<Ref<Node>> tabs;
  for (int i = 0; i < 3; ++i) {
    auto& tab = Add<UIWidget>("tab", &list);
    tab.SetSize({90, 50});
    auto& cell = tab.node().AddComponent<UIAnimTabCellCtrl>();
    auto& below = Add<UIWidget>("below", &tab.node(), {0, -75});
    below.SetSize({90, 100});
    // The list below a tab adds 100 to its height while it is open, which pushes down the tabs
    // after it.
    cell.table = &below.node();
    tabs.push_back(&tab.node());
  }
  UIAnimCenter anims;
  auto& bar = list.AddComponent<UIAnimTabCtrl>();
  bar.tabSelectBg = &mark;
  Frame();
  EXPECT_EQ(mark.WorldPosition(), tabs[0]->WorldPosition());
  bar.SelectTab(2);
  for (int i = 0; i < 20; ++i) {
    anims.Tick();
    Frame();
  }
  // With the first tab's list closed, three tabs of 50 are centred at -25, -75 and -125. The last
  // one stood 100 lower when it was selected, so the mark has to follow it and not go to the old
  // place.
  EXPECT_NEAR(root.node().FromWorld(tabs[2]->WorldPosition()).y, -125, 0.1);
  EXPECT_NEAR(mark.Position().y, -125, 0.1);
}

TEST_F(TabsTest, ATabPlaysTheFirstClipWhenSelectedAndTheSecondWhenLeft) {
  std::vector<std::unique_ptr<AnimationClip>> clips;
  for (const char* name : {"in", "out", "more"}) {
    clips.push_back(std::make_unique<AnimationClip>());
    clips.back()->SetName(name);
  }
  Node& list = NewNode("list");
  std::vector<Ref<ClipPlayer>> players;
  for (int i = 0; i < 2; ++i) {
    Node& tab = NewNode("tab", &list);
    tab.AddComponent<UIAnimTabCellCtrl>();
    players.push_back(&tab.AddComponent<ClipPlayer>());
    // The first two tabs get all three clips, of which the third must make no difference.
    for (const auto& clip : clips) players.back()->clips.push_back(clip.get());
  }
  players.push_back(&NewNode("tab", &list).AddComponent<ClipPlayer>());
  players.back()->clips.push_back(clips[0].get());
  players.back()->node().AddComponent<UIAnimTabCellCtrl>();
  auto& animated = list.AddComponent<UIAnimTabCtrl>();
  EXPECT_TRUE(players[0]->IsPlaying("in"));
  EXPECT_TRUE(players[1]->IsPlaying("out"));
  animated.SelectTab(1);
  EXPECT_TRUE(players[0]->IsPlaying("out"));
  EXPECT_TRUE(players[1]->IsPlaying("in"));
  EXPECT_FALSE(players[2]->IsPlaying());  // one clip alone is for the selection
  animated.SelectTab(2);
  EXPECT_TRUE(players[2]->IsPlaying());
}

TEST_F(TabsTest, AsksTheScreenFirst) {
  bar->bConditionTab = true;
  Tap({100, 0});
  // With the condition on, a tap only asks the screen; the page stays until someone selects the
  // tab. A disabled tab is asked about too.
  EXPECT_EQ(Open(), 0);
  EXPECT_THAT(screen.asked, ElementsAre(1));
  bar->EnableTabCtrl(2, false);
  Tap({200, 0});
  EXPECT_THAT(screen.asked, ElementsAre(1, 2));
}

}  // namespace
}  // namespace game
