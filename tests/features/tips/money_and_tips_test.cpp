/*
 * Checks the bar with the player's money, the tips that open on items, and two small dialogs for
 * costs and help. A screen asks for counters and the bar shows them above it until the screen
 * closes; several tests follow that link through late creation, flying gems and clean-up. The
 * tests of tips tap at points on the screen instead of at named nodes, because what matters is
 * which layer gets the touch. The first test is plain geometry and needs no game.
 */
#include "data/items/item_tips.h"
#include "data/role/role_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/input.h"
#include "engine/scene/template.h"
#include "engine/ui/system.h"
#include "enums/items.h"
#include "features/tips/public/tip_panel.h"
#include "framework/ui_context.h"
#include "panels/AllStarPreheatingHelpPanel.h"
#include "panels/CDKpanel.h"
#include "panels/DailyTaskBoxAwardPanel.h"
#include "panels/DailyTaskPanel.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/MailPanel.h"
#include "panels/UIHelpPanel.h"
#include "panels/UIMoneyTipsPanel.h"
#include "protocol/common.h"
#include "shell/game_content.h"
#include "support/game_test.h"
#include "widgets/money/money_bar.h"
#include "widgets/screen_points.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

TEST(TipPlaceTest, ABoxStaysOnTheScreen) {
  // The origin is the middle of the screen, so its edges lie at 640 and 360. A box of 400 by 200
  // may have its centre at most at 440 and 260. The box of height 800 can't fit: with its lower
  // edge at -360 the centre comes to -360 + 400 = 40.
  const struct {
    Vec2 centre, box, place;
  } kCases[] = {{{10, 20}, {400, 200}, {10, 20}},
                {{630, -350}, {400, 200}, {440, -260}},
                {{-630, 350}, {400, 200}, {-440, 260}},
                {{0, 100}, {400, 800}, {0, 40}}};  // too high: its lower edge stays in sight
  for (const auto& each : kCases) EXPECT_EQ(KeepOnScreen(each.centre, each.box, {1280, 720}), each.place);
}

class MoneyAndTipsTest : public GameTest {
 protected:
  MoneyAndTipsTest() : GameTest("veteran") {}

  // The returned screen is the one on top, and the bar is asked for in its name.
  UIPanelCtrlBase& OpenScreen() {
    Open(panels::AllStarPreheatingHelpPanel);
    return *UIPanelManagerLocal::Instance().GetTopPanel();
  }
  std::vector<std::pair<EItemType, int>> Counters() {
    std::vector<std::pair<EItemType, int>> shown;
    for (const UIMoneyCtrl* counter : Bar().GetComponentsInChildren<UIMoneyCtrl>()) {
      shown.emplace_back(counter->moneyType, counter->itemID);
    }
    return shown;
  }
  // The bar hangs beside the root of the global panels, not below it, so the search starts at the
  // parent.
  static Node& Bar() { return *UIPanelManagerGlobal::Instance().UiRoot()->Parent()->Find("MoneyBar"); }
};

TEST_F(MoneyAndTipsTest, TheBarShowsTheCountersThatAScreenAsksFor) {
  using enum EItemType;
  using Counter = std::pair<EItemType, int>;
  UIPanelCtrlBase& screen = OpenScreen();
  UIMoneyPanel::ShowMoney(screen, ExpItem);
  EXPECT_THAT(Counters(), ElementsAre(Counter(Silver, 0), Counter(ExpItem, 0)));
  // Strength brings back the usual pair of silver and gems, where the request before had put
  // another counter in the second place.
  UIMoneyPanel::ShowMoney(screen, Strength);
  EXPECT_THAT(Counters(), ElementsAre(Counter(Silver, 0), Counter(Diamond, 0)));
  UIMoneyPanel::ShowMoneyCustom(screen, NormalItem, 1005);
  UIMoneyPanel::ShowMoneyCustom(screen, NormalItem, 1014);
  Settle();
  // A single text is left: the second custom counter has replaced the first instead of joining it.
  EXPECT_THAT(Texts("MoneyBar"), ElementsAre("9"));
  EXPECT_EQ(Bar().GetComponent<UIPanel>()->Depth(), screen.panel()->Depth() + 8);
  UIMoneyPanel::RestoreDepth();
  EXPECT_EQ(Bar().GetComponent<UIPanel>()->Depth(), 0) << "however often it was raised";
}

TEST_F(MoneyAndTipsTest, TheBarFollowsThePurseAndLeavesWithItsScreen) {
  // Counted before the bar has anything to show, and compared at the end, so a listener left
  // behind would be noticed.
  const auto subscribed = UiContext::Current().data.SubscribedTypes().size();
  OpenScreen().showMoney = true;
  // Setting the flag isn't enough here; the overlays are refreshed so that the bar follows it at
  // once.
  UiContext::Current().overlays.Refresh();
  RoleDataCenter::Resources().diamond = -30;
  // Changing the purse tells nobody; this message makes the bar read it again.
  UiContext::Current().data.ReceiveData(EmDataType::PLAYERINFO);
  Settle();
  EXPECT_THAT(Texts("diamondCtrl"), ElementsAre("-30"));
  Tap("diamondCtrl/punishSign");
  EXPECT_THAT(Texts("ItemDetailTipsPanel"), Contains("Gems owed"));
  Tap("ItemDetailTipsPanel");

  UIMoneyPanel::PlayYuanBaoEffect();
  Frames(40);
  EXPECT_TRUE(Bar().FindInTree("gem 1")->IsActiveInScene());
  Close(panels::AllStarPreheatingHelpPanel);
  EXPECT_THAT(Counters(), IsEmpty());
  // Looks at the gem's own flag, so it must have been switched off itself and not just hidden
  // along with the bar.
  EXPECT_FALSE(Bar().FindInTree("gem 1")->IsActive());
  EXPECT_EQ(UiContext::Current().data.SubscribedTypes().size(), subscribed);
}

TEST_F(MoneyAndTipsTest, ABarThatComesLateShowsWhatTheScreenHasAskedFor) {
  // Taken before the bar is destroyed, since it is reached through the bar and is needed as the
  // parent of the new one.
  Node& root = *Bar().Parent();
  Bar().DestroyNow();
  // Asked for while no bar exists; the one created below has to pick up the request.
  UIMoneyPanel::ShowMoney(OpenScreen());
  Content().Keep<Template>({"MoneyBar"})[0]->Instantiate(&root).SetLayerOfTree(root.Layer());
  Frames(2);
  EXPECT_TRUE(IsShown("silverCtrl") && IsShown("diamondCtrl"));
}

TEST_F(MoneyAndTipsTest, WhatFliesToTheBarWaitsForTheDialogAboveIt) {
  OpenScreen().showMoney = true;
  UiContext::Current().overlays.Refresh();
  Open(panels::CDKpanel);
  UIMoneyPanel::PlayYuanBaoEffect();
  // 40 frames are enough for a gem to appear when nothing is in the way, so 60 without one show
  // that it is waiting.
  Frames(60);
  EXPECT_FALSE(Bar().FindInTree("gem 1")->IsActive());
  Close(panels::CDKpanel);
  Frames(40);
  EXPECT_TRUE(Bar().FindInTree("gem 1")->IsActiveInScene());
}

TEST_F(MoneyAndTipsTest, ATipTakesTheQualityOfItsRewardOnlyOnce) {
  const auto name = [this](int quality) {
    const auto reward = MakeShared<RewardData>();
    reward->rewardKind = static_cast<int32_t>(EItemType::NormalItem);
    reward->rewardId = 202;  // the Grand Ticket, red by its row
    reward->quality = quality;
    MUtils::ShowItemPoptips(reward, {});
    Settle();
    const std::string text = Find("nameLable").GetComponent<UILabel>()->Text();
    Tap("ItemDetailTipsPanel");
    return text;
  };
  // Quality 2 overrides the colour of the item's row, while 0 falls back to it. The whole string
  // is compared, so a colour wrapped around the name twice would fail.
  EXPECT_EQ(name(2), "[1CAEFA]Grand Ticket[-]");
  EXPECT_EQ(name(0), "[FF3030]Grand Ticket[-]");
}

TEST_F(MoneyAndTipsTest, ATipCountsThingsOfItsOwnKind) {
  constexpr int kSoulAndTicket = 204;  // the player has 3 and 17
  Open(panels::ITEMPOPTIPS, {EItemType::flag, kSoulAndTicket, nullptr});
  // Two kinds of things share this id, so a count by id alone could give 17.
  EXPECT_THAT(Texts("numLabel"), ElementsAre("You have 3"));
}

// With a tip open, `Tap` would find the tip there.
class TapThroughTest : public GameTest {
 protected:
  void TapAt(std::string_view name) {
    // Touches the place where the widget is drawn, whatever lies on top of it, with a frame
    // between press and release so that both are noticed.
    const Vec2 point = UISystem::RectOnScreen(*Find(name).GetComponent<UIWidget>())->Centre();
    Input::Current().Down(0, point);
    Frames(1);
    Input::Current().Up(0, point);
    Settle();
  }
};

TEST_F(TapThroughTest, ATapClosesTheTipAndPressesWhatItMeets) {
  constexpr std::string_view kIcon = "gifts/prefabAwardCtrl";
  Open(panels::MailPanel);
  Tap("letters/2");
  Tap(kIcon);
  EXPECT_TRUE(IsOpen(panels::ITEMPOPTIPS));
  Pass(4);
  TapAt(kIcon);
  EXPECT_FALSE(IsOpen(panels::ITEMPOPTIPS)) << "its own icon doesn't open it anew";
  Pass(4);
  Tap(kIcon);
  Sent();
  TapAt("collect");
  EXPECT_FALSE(IsOpen(panels::ITEMPOPTIPS));
  // One tap has closed the tip and pressed the button below it, and exactly one request went out.
  EXPECT_THAT(Sent(), ElementsAre(testing::StartsWith("CG_Receive_Annex")));
}

TEST_F(TapThroughTest, AScreenThatClosesByItselfTakesItsTipAlong) {
  Open(panels::MailPanel);
  Tap("letters/2");
  Tap("gifts/prefabAwardCtrl");
  Pass(1);
  ASSERT_TRUE(IsOpen(panels::ITEMPOPTIPS));
  Close(panels::MailPanel);
  EXPECT_FALSE(IsOpen(panels::ITEMPOPTIPS));
}

TEST_F(TapThroughTest, ATapBesideADialogClosesOnlyTheTip) {
  Open(panels::DailyTaskPanel);
  Tap("chest1");
  Tap("contents/prefabAwardCtrl");
  EXPECT_TRUE(IsOpen(panels::ITEMPOPTIPS));
  // This button lies under the dialog. The first touch there closes the tip and the second the
  // dialog, but neither may reach the button, so the panel below stays open.
  constexpr std::string_view kBeside = "DailyTaskPanel/closeButton";
  TapAt(kBeside);
  EXPECT_FALSE(IsOpen(panels::ITEMPOPTIPS));
  EXPECT_TRUE(IsOpen(panels::DailyTaskBoxAwardPanel));
  Pass(4);
  TapAt(kBeside);
  EXPECT_FALSE(IsOpen(panels::DailyTaskBoxAwardPanel));
  EXPECT_TRUE(IsOpen(panels::DailyTaskPanel));
}

TEST_F(MoneyAndTipsTest, ACostIsConfirmedToTheScreenThatAskedOnce) {
  struct Asker : Component {
    void Sure() { ++confirmed; }
    int confirmed = 0;
  };
  // The dialog is given the method as the text "Sure", so the component is registered together
  // with it.
  static const ComponentClass<Asker, &Asker::Sure> kAsker("MoneyAsker");
  auto& asker = World::Current().NewNode("asker").AddComponent<Asker>();
  for (const char* button : {"cancelButton", "okButton"}) {
    Open(panels::UIMoneyTipsPanel, {ENoticType::GoldEnough, 50, false, Ref<Node>(&asker.node()), "Sure"});
    Settle();
    EXPECT_THAT(Texts("UIMoneyTipsPanel"), Contains("Spend 50 gems?"));
    Tap(button);
    EXPECT_FALSE(IsOpen(panels::UIMoneyTipsPanel));
  }
  // Both dialogs named the same method, but cancelling must not call it: only the second one
  // counts.
  EXPECT_EQ(asker.confirmed, 1);
}

TEST_F(MoneyAndTipsTest, HelpTellsTheTimeLeft) {
  // 86,461 seconds are one day and 61 seconds. From a day on, hours and minutes are shown and the
  // last second is dropped; the 3,723 seconds below come out as 1 hour, 2 minutes and 3 seconds.
  Open(panels::UIHelpPanel, {"Ends in {0}", int64_t{86'461'000}});
  EXPECT_THAT(Texts("lblHelpInfo"), ElementsAre("Ends in 1d 00:01"));
  Open(panels::UIHelpPanel, {"Ends in {0}", int64_t{3'723'000}});
  EXPECT_THAT(Texts("lblHelpInfo"), ElementsAre("Ends in 01:02:03"));
}

}  // namespace
}  // namespace game
