/*
 * Runs real panels through the scene with a fake loader, clock and ports, and checks what they go
 * through from opening to release. Small panel classes write each step into one shared list, which
 * a test takes and compares, so the order of calls matters as much as their number. Static hooks
 * let a test open or close panels in the middle of such a step. Frames have to be run by hand
 * before animations, redraws and the dark sheet have caught up. Further panels cover the money
 * bar, watched data, typed arguments, failures and script panels.
 */
#include <gmock/gmock.h>

#include "core/deadline.h"
#include "core/durations.h"
#include "data_types/PLAYERINFO.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/still.h"
#include "support/allocations.h"
#include "support/log.h"
#include "support/panels.h"
#include "support/small_device.h"
#include "support/toasts.h"

namespace game {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

std::vector<std::string> life;
std::vector<std::string> Take() { return std::exchange(life, {}); }

// Writes down what happens to it: "A open 5".
class Diary : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args& args) override {
    Note(args.empty() ? "open" : "open " + args[0].Text());
    // Unlike the hooks for resume and close, this one stays set and runs for every Diary that
    // opens, so a hook that opens panels must check which one called it.
    if (on_open) on_open(*this);
  }
  void OnResume() override {
    Note("resume");
    // The hook is removed before it runs, so it fires for the first panel to resume and cannot
    // call itself again through the panels it opens.
    if (on_resume) std::exchange(on_resume, nullptr)(*this);
  }
  void OnPause() override { Note("pause"); }
  void OnClose() override {
    Note("close");
    if (on_close) std::exchange(on_close, nullptr)(*this);
  }
  void ClearLogicRef() override { Note("clear"); }
  static inline std::function<void(Diary&)> on_open, on_resume, on_close;

 private:
  void Note(const std::string& event) {
    // Cuts the id after its first slash: "Test/PopUp" is noted as "PopUp". An id without a slash
    // stays whole, as npos + 1 is 0.
    life.push_back(PanelID().substr(PanelID().find('/') + 1) + " " + event);
  }
};
// The number makes a separate type for each id that is registered below.
template <int kNumber>
struct Screen : Diary {
  Screen() { isFullscreen = true; }
};
template <int kNumber>
struct PopUp : Diary {};
const PanelClass<Screen<1>> kScreen("Test/Screen");
const PanelClass<Screen<2>> kScreen2("Test/Screen2");
const PanelClass<PopUp<1>> kPopUp("Test/PopUp");
const PanelClass<PopUp<2>> kPopUp2("Test/PopUp2");

class PanelsTest : public testing::Test, protected Panels {
 protected:
  PanelsTest() { life.clear(); }
  // The hooks are static and may hold references to a test's local variables, so they must not
  // outlive the test.
  ~PanelsTest() override { Diary::on_open = Diary::on_resume = Diary::on_close = nullptr; }

  // The panel must be loaded and not yet released, since the result of the lookup is dereferenced
  // unchecked.
  UIPanelCtrlBase& Get(const std::string& id) { return *scene.TryGetPanel(id); }
  // The panel directly above the dark sheet, or nothing.
  std::string Dimmed() {
    // The sheet needs some frames to move to its new place.
    Frames(8);
    bool above = false;
    for (UIPanel* panel : ui.Panels()) {
      const auto controller = panel->node().GetComponent<UIPanelCtrlBase>();
      if (above && controller) return controller->PanelID();
      // Set after the check above, so the sheet's own node is not taken for the panel above it.
      above |= panel->node().GetComponent<UIBlackPanel>() != nullptr;
    }
    return "";
  }
  LoggedLines log;
};

TEST_F(PanelsTest, LivesFromOpeningToClosing) {
  // The argument passed in the call comes first, so args[0] is 5 and not the 7 from the id.
  scene.OpenPanel("Test/Screen|7", {5});
  EXPECT_THAT(Take(), ElementsAre("Screen open 5", "Screen resume"));
  scene.OpenPanel("Test/PopUp");
  scene.OpenPanel("Test/Screen2");
  // The covered panels are paused from the top down before the new screen opens, and they are not
  // closed.
  EXPECT_THAT(Take(), ElementsAre("PopUp open", "PopUp resume", "PopUp pause", "Screen pause", "Screen2 open",
                                  "Screen2 resume"));
  EXPECT_FALSE(Get("Test/PopUp").isUIActive());
  Frames(4);
  Get("Test/Screen2").CloseClick();
  EXPECT_THAT(Take(), ElementsAre("Screen2 pause", "Screen2 close", "PopUp resume", "Screen resume"));
  // Closing a screen takes along what stands on it, topmost first. With true the panels are also
  // cleared and forgotten, while the plain close above keeps them for reuse.
  scene.ClosePanel("Test/Screen", true);
  EXPECT_THAT(Take(), ElementsAre("PopUp pause", "PopUp close", "PopUp clear", "Screen pause", "Screen close",
                                  "Screen clear"));
  EXPECT_EQ(scene.TryGetPanel("Test/Screen"), nullptr);
  EXPECT_THAT(scene.Stack().Entries(), IsEmpty());
}

TEST_F(PanelsTest, WhatIsClosedAlreadyIsNotClosedAgainWithItsScene) {
  scene.OpenPanel("Test/PopUp");
  scene.ClosePanel("Test/PopUp");
  Take();
  // The close has run already, so the release adds just the clearing.
  scene.ReleasePanelMap();
  EXPECT_THAT(Take(), ElementsAre("PopUp clear"));
}

TEST_F(PanelsTest, WhatAnEarlierResumeClosesOrCoversIsNotResumed) {
  const std::function<void(Diary&)> steps[] = {[&](Diary&) { scene.ClosePanel("Test/Screen"); },
                                               [&](Diary&) { scene.OpenPanel("Test/Screen2"); }};
  for (const auto& step : steps) {
    for (const char* id : {"Test/Screen", "Test/PopUp", "Test/Screen2"}) scene.OpenPanel(id);
    Take();
    // Set only now, so that the resume of PopUp uses it up. Screen would be resumed next, but by
    // then it is closed in the first round and covered again in the second.
    Diary::on_resume = step;
    scene.ClosePanel("Test/Screen2");
    EXPECT_THAT(Take(), Each(testing::Ne("Screen resume")));
    EXPECT_FALSE(Get("Test/Screen").isUIActive());
    scene.ReleasePanelMap();
  }
}

TEST_F(PanelsTest, ASheetShownByHandGoesWithItsPanel) {
  const auto takes_touches = [&] {
    Frames(8);
    // A point near the corner of the screen, beside the pop-ups, where a hit can come from the
    // sheet alone.
    return static_cast<bool>(ui.HitAt(OnScreen({600, 340})).node);
  };
  scene.OpenPanel("Test/PopUp");
  Get("Test/PopUp").useBlackBg = false;
  UIBlackPanel::Show(Get("Test/PopUp").panel());
  scene.OpenPanel("Test/PopUp2");
  scene.ClosePanel("Test/PopUp2");
  EXPECT_TRUE(takes_touches());
  scene.ClosePanel("Test/PopUp");
  EXPECT_FALSE(takes_touches());
  // A sheet shown for no panel has none to leave with and stays until the scene is released.
  UIBlackPanel::Show({});
  EXPECT_TRUE(takes_touches());
  scene.ReleasePanelMap();
  EXPECT_FALSE(takes_touches());
}

TEST_F(PanelsTest, ALatePanelIsToldOfAndOpensOnlyWhereItWasAskedForLast) {
  SmallDevice device;
  CaughtToasts tips;
  for (const bool stays : {true, false}) {
    SCOPED_TRACE(stays);
    scene.OpenPanel("Test/Screen");
    ports.Take();
    source.slow = true;
    device.space = 1 << 30;
    scene.OpenPanel("Test/PopUp", {1});
    Frames(4, 1);
    EXPECT_THAT(ports.Take(), ElementsAre("blocked"));
    EXPECT_THAT(tips.texts, IsEmpty());
    // The load is still pending, yet touches are given back after a while: still blocked after
    // four of these long frames, free after six.
    Frames(2, 1);
    EXPECT_THAT(ports.Take(), ElementsAre("free"));
    device.space = 0;
    // Asking again once touches are free replaces the arguments, so the panel later opens with 2
    // and not with 1. The player is told of the missing download and, with no space left, of that
    // too.
    scene.OpenPanel("Test/PopUp", {2});
    EXPECT_THAT(tips.Take(), ElementsAre("DownloadMissing", "StartUp_NoRoom"));

    source.slow = false;
    if (!stays) scene.OpenPanel("Test/Screen2");
    Take();
    source.Arrive("PopUp");
    if (stays) {
      EXPECT_THAT(Take(), ElementsAre("PopUp open 2", "PopUp resume"));
    } else {
      // Another screen was opened in the meantime, so the panel is loaded but stays inactive. The
      // next request opens it at once with its own arguments.
      EXPECT_THAT(Take(), IsEmpty());
      EXPECT_FALSE(Get("Test/PopUp").node().IsActive());
      scene.OpenPanel("Test/PopUp", {3});
      EXPECT_THAT(Take(), ElementsAre("PopUp open 3", "PopUp resume"));
    }
    scene.ReleasePanelMap();
  }
}

TEST_F(PanelsTest, APanelLoadsFirstOfAllAndIsActiveWhileItOpens) {
  bool active = false;
  Diary::on_open = [&](Diary& panel) { active = panel.isUIActive(); };
  scene.OpenPanel("Test/PopUp");
  EXPECT_TRUE(active);
  EXPECT_EQ(source.priorities["PopUp"], LoadPriority::HighestPrior);
}

TEST_F(PanelsTest, WhatNamesNoPanelIsRefusedWithOneLine) {
  // An unknown id, an empty one, a bad argument and a path outside the known names each end in a
  // single log line and no panel.
  for (const char* id : {"City/NoSuchPanel", "", "Test/Screen|x", "../Screen"}) {
    log.Take();
    scene.OpenPanel(id);
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("no panel"))) << id;
  }
  // Known, but nobody wrote or drew it yet.
  scene.OpenPanel("City/ImpressPanel");
  EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("City/ImpressPanel")));
  EXPECT_THAT(scene.Stack().Entries(), IsEmpty());
  EXPECT_THAT(life, IsEmpty());
}

TEST_F(PanelsTest, TheDarkSheetServesTheTopmostPanelThatWantsIt) {
  scene.OpenPanel("Test/PopUp");
  EXPECT_EQ(Dimmed(), "Test/PopUp");
  scene.OpenPanel("Test/PopUp2");
  EXPECT_EQ(Dimmed(), "Test/PopUp2");
  scene.ClosePanel("Test/PopUp2");
  // Gives the closed pop-up time to leave before the sheet is looked for again.
  Frames(10);
  EXPECT_EQ(Dimmed(), "Test/PopUp");
  Take();
  Tap({-600, 0});  // beside it
  EXPECT_THAT(Take(), ElementsAre("PopUp pause", "PopUp close"));
  EXPECT_EQ(Dimmed(), "");
  scene.OpenPanel("Test/PopUp");
  UIPanelManagerLocal::Release();
  EXPECT_EQ(Dimmed(), "");
}

TEST_F(PanelsTest, ATapForWhatLayThereBeforeClosesNoPopUp) {
  scene.OpenPanel("Test/PopUp");
  // One frame of great length does not use up the time in which a new pop-up ignores taps beside
  // it; the ten ordinary frames below do.
  Frames(1, 2);  // it took long to load
  Tap({-600, 0});
  EXPECT_TRUE(scene.IsPanelOpen("Test/PopUp"));
  Frames(10);
  Tap({-600, 0});
  EXPECT_FALSE(scene.IsPanelOpen("Test/PopUp"));
}

TEST_F(PanelsTest, LastStepsMayOpenPanels) {
  scene.OpenPanel("Test/Screen");
  scene.OpenPanel("Test/Screen2");
  // Two panels are opened by one closing, this one by request and PopUp2 from the close step. Both
  // must stand in the end, on top of the uncovered Screen.
  Get("Test/Screen2").OpenWhenClose("Test/PopUp");
  Diary::on_close = [&](Diary&) { scene.OpenPanel("Test/PopUp2"); };
  scene.ClosePanel("Test/Screen2");
  EXPECT_TRUE(Get("Test/PopUp").isUIActive());
  EXPECT_TRUE(Get("Test/PopUp2").isUIActive());
  EXPECT_TRUE(Get("Test/Screen").isUIActive());
  EXPECT_THAT(scene.Stack().Entries(), SizeIs(3));

  // Also one that was to close next.
  Diary::on_close = [&](Diary&) { scene.OpenPanel("Test/PopUp"); };
  scene.CloseAll();
  EXPECT_TRUE(Get("Test/PopUp").isUIActive());
  EXPECT_THAT(scene.Stack().Entries(), SizeIs(1));

  Get("Test/PopUp").OpenWhenClose("Test/Screen2");
  scene.ReleasePanelMap();  // opens nothing
  EXPECT_THAT(scene.Stack().Entries(), IsEmpty());
  Frame();
  EXPECT_THAT(scene.UiRoot()->Children(), IsEmpty());
}

TEST_F(PanelsTest, WhatLiesBelowIsKeptOnlyOnceItIsBackInSight) {
  scene.OpenPanel("Test/PopUp");
  Get("Test/PopUp").useBlackBg = false;  // it draws nothing here
  scene.OpenPanel("Test/Screen2");
  Frames(30);
  bool kept = true;
  // The close step runs before the panels below are resumed, so at this moment PopUp is not yet
  // back in sight and must not count as at rest.
  Diary::on_close = [&](Diary&) { kept = IsAtRestBelow(nullptr); };  // as a pop-up does that opens here
  scene.ClosePanel("Test/Screen2");
  EXPECT_FALSE(kept);
  Frames(30);
  EXPECT_TRUE(IsAtRestBelow(nullptr));
}

TEST_F(PanelsTest, APanelMayCloseItselfWhileItOpens) {
  Diary::on_open = [](Diary& panel) { panel.ClosePanel(); };
  scene.OpenPanel("Test/PopUp");
  EXPECT_FALSE(Get("Test/PopUp").isUIActive());
  // The object still exists after a plain close, but it must be neither active nor visible, and it
  // must leave no sheet behind.
  EXPECT_TRUE(Get("Test/PopUp").node().UiHidden());
  EXPECT_EQ(Dimmed(), "");
  // Here the panel is released while its own opening step is still running.
  Diary::on_open = [&](Diary& panel) { scene.ClosePanel(panel.PanelID(), true); };
  scene.OpenPanel("Test/PopUp");
  EXPECT_EQ(scene.TryGetPanel("Test/PopUp"), nullptr);
  // Holds for an empty log too: a line is allowed, but no other than this one.
  EXPECT_THAT(log.Take(), Each(HasSubstr("Close panel too fast")));
}

TEST_F(PanelsTest, AScreenThatOpensMeanwhileCoversThePanel) {
  Diary::on_open = [&](Diary& panel) {
    // Screen runs the same hook when it opens, and without this check it would open itself again.
    if (panel.PanelID() == "Test/PopUp") scene.OpenPanel("Test/Screen");
  };
  scene.OpenPanel("Test/PopUp");
  // PopUp gets neither resume nor pause: it was covered before its opening was finished. It
  // becomes active once Screen closes.
  EXPECT_THAT(Take(), ElementsAre("PopUp open", "Screen open", "Screen resume"));
  EXPECT_FALSE(Get("Test/PopUp").isUIActive());
  scene.ClosePanel("Test/Screen");
  EXPECT_TRUE(Get("Test/PopUp").isUIActive());
}

TEST_F(PanelsTest, AScreenThatFollowsTheEdgesFoldsUpAsAWholeHoweverLongItsListIs) {
  source.layouts["PopUp"] =
      R"({"components": [{"type": "UIWidget", "left": 0, "right": 0, "bottom": 0, "top": 0}],
          "children": [{"name": "list", "pos": [0, -3000], "components": [{"type": "UIWidget", "height": 6000}]}]})";
  scene.OpenPanel("Test/PopUp");
  Frames(2);
  const UIWidget& all = *Get("Test/PopUp").node().GetComponent<UIWidget>();
  EXPECT_LT(all.node().Scale().y, 1);
  EXPECT_EQ(all.Size(), Vec2(1280, 720));
  // The foot stays at -360 while the height shrinks: at scale 0.5 the centre is at -180, and -180
  // - 0.5 * 360 = -360. The 6000 units of the list do not count.
  EXPECT_NEAR(all.node().Position().y - all.node().Scale().y * 360, -360, 0.1f);  // stands on its foot
  Frames(20);
  EXPECT_EQ(all.node().Scale().y, 1);
  // The tie to the upper edge must be in force again once the folding is over.
  EXPECT_TRUE(static_cast<const Edge&>(all.top).used);
}

TEST_F(PanelsTest, ReopenedWhileItLeavesAPanelStandsAsBefore) {
  scene.OpenPanel("Test/PopUp");
  Frames(30);
  Node& node = Get("Test/PopUp").node();
  const Vec3 scale = node.Scale(), position = node.Position();
  scene.ClosePanel("Test/PopUp");
  Frames(2);
  EXPECT_LT(node.Scale().y, scale.y);  // folding away
  EXPECT_FALSE(node.UiHidden());
  // A panel on its way out takes no touches, though it can still be seen.
  EXPECT_EQ(events.HitAt(OnScreen({0, 0})).node, nullptr);
  scene.OpenPanel("Test/PopUp");
  Frames(30);
  EXPECT_EQ(node.Scale(), scale);
  EXPECT_EQ(node.Position(), position);
  EXPECT_EQ(node.GetComponent<UIPanel>()->Alpha(), 1);
  scene.ClosePanel("Test/PopUp");
  Frames(10);
  EXPECT_TRUE(node.UiHidden());
  // The scale is restored once the panel is hidden, so the next opening does not start from a
  // folded one.
  EXPECT_EQ(node.Scale(), scale);
}

TEST_F(PanelsTest, LoadsAreSharedBlockTouchesAndAreDroppedWithTheScene) {
  source.slow = true;
  std::vector<std::string> opened;
  context.OnOpenPanel.Add(Callback<const std::string&>([&](const std::string& id) { opened.push_back(id); }));
  const auto got = scene.GetPanel("Test/PopUp", false);
  scene.OpenPanel("Test/PopUp", {1});
  // While the first request is still blocking touches, a second one does not replace its
  // arguments: the panel opens with 1.
  scene.OpenPanel("Test/PopUp", {2});  // somebody is opening it
  scene.OpenPanel("Test/PopUp2");
  EXPECT_THAT(ports.Take(), ElementsAre("blocked"));
  // Four requests for two panels make two loads.
  EXPECT_THAT(source.waiting, SizeIs(2));
  source.Arrive("PopUp");
  // PopUp2 is still loading, so touches stay blocked. They are freed when it arrives, even though
  // the release has dropped it by then.
  EXPECT_THAT(ports.Take(), IsEmpty());
  EXPECT_EQ(got.GetResult(), scene.TryGetPanel("Test/PopUp"));
  EXPECT_THAT(Take(), ElementsAre("PopUp open 1", "PopUp resume"));

  scene.ReleasePanelMap();
  Take();
  source.Arrive("PopUp2");
  EXPECT_THAT(ports.Take(), ElementsAre("free"));
  EXPECT_THAT(opened, ElementsAre("Test/PopUp"));
  EXPECT_THAT(Take(), IsEmpty());
  Frame();
  EXPECT_THAT(scene.UiRoot()->Children(), IsEmpty());
  source.slow = false;
  scene.OpenPanel("Test/PopUp2");  // a dropped load does not shut the id
  EXPECT_TRUE(scene.IsPanelOpen("Test/PopUp2"));
}

class Shop : public UIPanelCtrlBase {
 public:
  Shop() {
    showMoney = true;
    functionID = 28;
  }
};
class Bank : public Shop {
 public:
  Bank() { closeHideMoney = false; }
};
const PanelClass<Shop> kShop("Test/Shop");
const PanelClass<Bank> kBank("Test/Bank");

TEST_F(PanelsTest, TheMoneyBarAndTheGuideFollowThePanels) {
  scene.OpenPanel("Test/Shop");
  scene.OpenPanel("Test/Bank");
  scene.OpenPanel("Test/PopUp");
  // Bank is closed from below PopUp, and the money bar goes back to Shop, the panel still open
  // that wants it.
  scene.ClosePanel("Test/Bank");
  const auto heard = ports.Take();
  EXPECT_THAT(heard, testing::IsSupersetOf(
                         {"money Test/Shop", "first open 28", "money Test/Bank", "first close 28"}));
  EXPECT_EQ(heard.back(), "money Test/Shop");
  scene.ClosePanel("Test/Shop");
  EXPECT_EQ(ports.Take().back(), "no money");
  scene.OpenPanel("Test/Bank");
  ports.Take();
  scene.ClosePanel("Test/Bank");
  // With closeHideMoney false the bar gets no message on closing; just the guide hears of it.
  EXPECT_THAT(ports.Take(), ElementsAre("first close 28"));
}

class Watcher : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args&) override { Watch(EmDataType::PLAYERINFO, &Watcher::Redraw); }
  void Redraw() {
    ++drawn;
    if (on_redraw) on_redraw();
  }
  int drawn = 0;
  std::function<void()> on_redraw;
};
class Inquirer : public UIPanelCtrlBase {
 public:
  Inquirer() { isFullscreen = true; }
  void OnOpen(const Args&) override {
    // Watches no kind of data, so redraws come from the panel's own returns and pauses.
    Watch({}, &Inquirer::Redraw);
    AskWith(&Inquirer::Ask);
  }
  void Redraw() { ++drawn; }
  void Ask() { ++asked; }
  int drawn = 0, asked = 0;
};
const PanelClass<Inquirer> kInquirer("Test/Inquirer");
class Watcher2 : public Watcher {};
const PanelClass<Watcher> kWatcher("Test/Watcher");
const PanelClass<Watcher2> kWatcher2("Test/Watcher2");

TEST_F(PanelsTest, AfterALongPauseAnOpenScreenIsAskedForAndDrawnAnew) {
  scene.OpenPanel("Test/Inquirer");
  const auto& panel = dynamic_cast<Inquirer&>(Get("Test/Inquirer"));
  const auto after = [&](int64_t milliseconds) {
    // The server clock jumps between two frames, as it does after a long pause. Two hours bring a
    // new question and a redraw, ten seconds do not.
    SetServerNow(ServerNow() + milliseconds);
    Frames(60 * 6);
    return std::pair(panel.drawn, panel.asked);
  };
  EXPECT_EQ(after(0), std::pair(1, 1));
  EXPECT_EQ(after(2 * kHour), std::pair(2, 2));
  EXPECT_EQ(after(10'000), std::pair(2, 2));
}

TEST_F(PanelsTest, WhatChangedElsewhereIsAskedForAndDrawnOnTheWayBack) {
  scene.OpenPanel("Test/Inquirer");
  const auto& panel = dynamic_cast<Inquirer&>(Get("Test/Inquirer"));
  const auto after = [&](int seconds) {
    Frames(60 * seconds);
    return std::pair(panel.drawn, panel.asked);
  };
  EXPECT_EQ(after(6), std::pair(1, 1));
  scene.OpenPanel("Test/Screen");
  EXPECT_EQ(after(1), std::pair(1, 1));
  scene.ClosePanel("Test/Screen");
  EXPECT_EQ(after(1), std::pair(2, 2));

  // A pop-up that changed no data causes neither a redraw nor a question when it closes.
  scene.OpenPanel("Test/PopUp");  // only to read
  scene.ClosePanel("Test/PopUp");
  EXPECT_EQ(after(6), std::pair(2, 2));
  for (int times = 0; times < 2; ++times) {
    scene.OpenPanel("Test/PopUp");
    context.data.ReceiveData(EmDataType::PLAYERINFO);
    scene.ClosePanel("Test/PopUp");
    Frames(2);
  }
  // Both returns are drawn, 2 to 4, but only the first one asks. The second question is held back,
  // not dropped, and goes out within the next five seconds.
  EXPECT_EQ(after(1), std::pair(4, 3));  // not the same question at once again
  EXPECT_EQ(after(5), std::pair(4, 4));

  scene.ClosePanel("Test/Inquirer");
  scene.OpenPanel("Test/Inquirer");
  EXPECT_EQ(after(6), std::pair(5, 5));
}

TEST_F(PanelsTest, WatchesItsDataWhileItIsOpen) {
  std::vector<DataType> asked;
  context.data.sendMsgToServer = [&](DataType type) { asked.push_back(type); };
  scene.OpenPanel("Test/Watcher");
  auto& panel = dynamic_cast<Watcher&>(Get("Test/Watcher"));
  Frames(3);
  EXPECT_EQ(panel.drawn, 1);
  EXPECT_THAT(asked, ElementsAre(EmDataType::PLAYERINFO));
  context.data.ReceiveData(EmDataType::PLAYERINFO);
  // Two arrivals before the next frame make one redraw.
  context.data.ReceiveData(EmDataType::PLAYERINFO);
  Frames(3);
  EXPECT_EQ(panel.drawn, 2);
  scene.OpenPanel("Test/Watcher");
  Frames(3);
  EXPECT_EQ(panel.drawn, 3);
  context.data.ReceiveData(EmDataType::PLAYERINFO);
  // The redraw still due from the data just received is dropped when the panel closes.
  scene.ClosePanel("Test/Watcher");
  Frames(3);
  EXPECT_EQ(panel.drawn, 3);
  // Opening it again sent no further question, since the data had arrived by then.
  EXPECT_THAT(asked, SizeIs(1));

  // One redraw may close the panel whose turn is next.
  panel.on_redraw = [&] { scene.ClosePanel("Test/Watcher2"); };
  scene.OpenPanel("Test/Watcher");
  scene.OpenPanel("Test/Watcher2");
  Frame();
  EXPECT_EQ(panel.drawn, 4);
  EXPECT_EQ(dynamic_cast<Watcher&>(Get("Test/Watcher2")).drawn, 0);
}

// The 1 is the number of values that must be given; the others fall back to defaults, so a lone 5
// arrives as motion 0 with an empty title.
constexpr PanelId<1, int32_t, PanelMotion, std::string> kBoxId("Test/Box");
class BoxPanel : public PanelOf<kBoxId> {
 public:
  void OnOpen(int32_t box, PanelMotion motion, std::string title) override {
    life.push_back(Join(box, " ", static_cast<int>(motion), " ", title));
  }
};
const PanelClass<BoxPanel> kBox("Test/Box");

TEST_F(PanelsTest, APanelOpensWithWhatItsIdDeclares) {
  Open(kBoxId, 5);
  Open(kBoxId, 5, PanelMotion::Hangs, "Box");
  // Loose values are converted to the declared types, here a 64-bit 5 and a 1 for the motion, and
  // the surplus fourth is ignored.
  scene.OpenPanel("Test/Box", {int64_t{5}, 1, "Box", "one more"});  // as a table or a script does
  EXPECT_THAT(Take(), ElementsAre("5 0 ", "5 2 Box", "5 1 Box"));

  LoggedLines log;
  scene.OpenPanel("Test/Box", {"five"});
  EXPECT_FALSE(scene.IsPanelOpen("Test/Box"));
  scene.OpenPanel("Test/Box");
  EXPECT_FALSE(scene.IsPanelOpen("Test/Box"));
  EXPECT_THAT(Take(), IsEmpty());
  EXPECT_THAT(log.Take(),
              testing::IsSupersetOf({HasSubstr("\"five\" is no"), HasSubstr("1 values needed, 0 given")}));
}

class HollowPanel : public UIPanelCtrlBase {
 public:
  // An exception from the opening step closes the panel again, and its text goes into the log.
  void OnOpen(const Args&) override { throw GameError("no row 77"); }
};
const PanelClass<HollowPanel> kHollow("Test/Hollow");

TEST_F(PanelsTest, AScreenThatCannotOpenDoesNotStandThereHalfDrawn) {
  LoggedLines log;
  scene.OpenPanel("Test/Hollow");
  EXPECT_FALSE(scene.IsPanelOpen("Test/Hollow"));
  EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("no row 77")));
}

class Scripted : public ILRPanelBase {
 public:
  Scripted() { IsOpenUpdate = true; }
  void OnPanelUpdate() override { life.push_back(PanelID() + " update"); }
};
const PanelClass<Scripted> kScripted("Test/Scripted");

TEST_F(PanelsTest, AScriptPanelIsUpdatedWhileItIsSeenAndLeavesLikeAnyOther) {
  scene.OpenPanel("Test/Scripted");
  Frame();
  // One frame gives exactly one update; while Screen covers the panel there is none.
  EXPECT_THAT(Take(), ElementsAre("Test/Scripted update"));
  scene.OpenPanel("Test/Screen");
  Take();
  Frame();
  EXPECT_THAT(Take(), IsEmpty());
  scene.ClosePanel("Test/Screen");
  Frames(20);
  Tap({-600, 0});  // beside it
  EXPECT_FALSE(scene.IsPanelOpen("Test/Scripted"));
}

TEST_F(PanelsTest, AnOpenPanelAsksForNoMemory) {
  scene.OpenPanel("Test/Screen");
  scene.OpenPanel("Test/PopUp");
  // Lets the opening animations finish first, so that the count covers panels at rest.
  Frames(60);
  const size_t before = Allocations();
  Frames(10);
  EXPECT_EQ(Allocations() - before, 0u);
}

}  // namespace
}  // namespace game
