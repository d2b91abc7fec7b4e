/*
 * Checks that a panel still works when its layout is missing or lacks parts: fields and click
 * handlers without a widget get one, captioned from their names, and the log says what was added.
 * Small panels are registered here under ids, opened in a scene and used as a player would, by
 * tapping what is visible. Their handlers write into a shared list, which shows whether a tap has
 * reached the right one. The last test covers the captions alone.
 */
#include "framework/layout/completion.h"

#include <gmock/gmock.h>

#include "engine/ui/button.h"
#include "engine/ui/dump.h"
#include "engine/ui/label.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "framework/anim/number_effect.h"
#include "framework/panels/panel_class.h"
#include "support/log.h"
#include "support/panels.h"

namespace game {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Global because the scene creates the components, so a test has no way to hand them a list. The
// fixture clears it before each test.
std::vector<std::string> called;

class Reward : public Component {
 public:
  void OnTakeClick() { called.push_back("take reward"); }
  Field<UILabel> price{"price"};
  // Filling this in would take another Reward, which would need yet another, without end.
  Field<Reward> next{"next"};  // only code can know it
};
const ComponentClass<Reward, &Reward::OnTakeClick> kReward("Test/Reward");

class ShopPanel : public UIPanelCtrlBase {
 public:
  void OnOpen(const Args&) override { gold->SetText("1200"); }
  // Goes on at the end of the frame, so the entry is missing right after the tap. TapOn lets one
  // frame pass before it returns.
  KXTask<> OnBuyAllClick() {
    co_await WaitInScene(EndOfFrame());
    called.push_back("buy all");
  }
  // No field belongs to this handler, so its button has to be made from the handler alone. That
  // button passes 0 as the tab.
  void OnTabClick(int tab) { called.push_back(Join("tab ", tab)); }

  Field<UILabel> title{"title"};
  Field<UILabel> gold{"gold"};
  Field<UISprite> icon{"icon"};
  Field<UIGrid> goods{"goods"};
  Field<UIToggle> onlyNew{"onlyNew"};
  Field<UIButton> buyAllBtn{"buyAllBtn"};
  Field<Node> empty{"empty"};
  Field<NumberEffect> power{"power"};
  Field<Reward> reward{"reward"};
};
const PanelClass<ShopPanel, &ShopPanel::OnBuyAllClick, &ShopPanel::OnTabClick> kPlainShop("Test/ShopPanel");
// The same fields and handlers as a full screen. Both ids end in ShopPanel, the name under which a
// layout is looked up.
class ShopScreen : public ShopPanel {
 public:
  ShopScreen() { isFullscreen = true; }
};
const PanelClass<ShopScreen> kShopScreen("Full/ShopPanel");

// Has handlers and no fields at all, so what it shows comes from the names of its methods.
class Dialog : public UIPanelCtrlBase {
 public:
  void OnCloseBtnClick() {}
  void OnAgreeClick() {}
  void OnReadClick() {}
};
const PanelClass<Dialog, &Dialog::OnCloseBtnClick, &Dialog::OnAgreeClick, &Dialog::OnReadClick> kDialog(
    "Test/Dialog");

class CompletionTest : public testing::Test, protected Panels {
 protected:
  CompletionTest() { called.clear(); }

  ShopPanel& Open(const std::string& id) {
    scene.OpenPanel(id);
    Frames(30);
    return dynamic_cast<ShopPanel&>(*scene.TryGetPanel(id));
  }
  // Taps the middle of what a player sees under this name.
  void TapOn(const std::string& name) {
    // Searches what is visible and taps the first match, so a hidden widget counts as missing. A
    // failure is noted without ending the test.
    for (const VisibleWidget& widget : VisibleWidgets()) {
      if (widget.node->Name() != name) continue;
      const Vec2 point = widget.rect.Centre();
      input.Down(0, point);
      input.Up(0, point);
      Frame();
      return;
    }
    ADD_FAILURE() << name << " is not in sight";
  }
  std::vector<std::string> Texts() {
    std::vector<std::string> texts;
    for (const VisibleWidget& widget : VisibleWidgets()) {
      if (widget.type == "UILabel") texts.push_back(widget.text);
    }
    return texts;
  }
  LoggedLines log;
};

TEST_F(CompletionTest, APanelWithoutALayoutCanBeReadAndUsed) {
  for (const char* id : {"Test/ShopPanel", "Full/ShopPanel"}) {
    called.clear();
    ShopPanel& panel = Open(id);
    for (const FieldInfo& field : ClassOf<ShopPanel>().Fields()) {
      // Fields inherited from the base class may stay empty; those the shop declares itself must
      // be filled.
      if (ClassOf<UIPanelCtrlBase>().FindField(field.name)) continue;
      EXPECT_FALSE(panel.Get(field.name).IsNone()) << field.name;
    }
    // One line for the whole panel, however much was added.
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr(": gold icon")));
    EXPECT_THAT(Texts(), testing::IsSupersetOf({"Shop", "Gold", "1200", "Buy all", "Tab"}));
    // The handler is called OnBuyAllClick and the field buyAllBtn: the two have to be matched by
    // name for this tap to arrive.
    TapOn("buyAllBtn");
    TapOn("OnTabClick");
    EXPECT_THAT(called, ElementsAre("buy all", "tab 0"));
    // The fields of a component within the panel are filled as well, and a number effect gets the
    // label it writes into.
    EXPECT_TRUE(panel.reward->price);
    EXPECT_TRUE(panel.power->node().GetComponent<UILabel>());
    TapOn("back");
    EXPECT_FALSE(scene.IsPanelOpen(id));
    Frames(10);
  }
}

TEST_F(CompletionTest, OnlyWhatALayoutLacksIsAdded) {
  // Title and gold are given, and a button named "buy" already calls OnBuyAllClick. That handler
  // is therefore not in the logged list, while OnTabClick is, and so is buyAllBtn, since no node
  // has that name.
  source.layouts["ShopPanel"] = R"({"components": [{"type": "UIPanel"}, {"type": "ShopPanel"}], "children": [
    {"name": "title", "components": [{"type": "UILabel", "text": "Shop"}]},
    {"name": "gold", "components": [{"type": "UILabel"}]},
    {"name": "buy", "components": [{"type": "UIButton", "onClick": "/:OnBuyAllClick"}]}]})";
  ShopPanel& panel = Open("Test/ShopPanel");
  EXPECT_EQ(panel.title->Text(), "Shop");
  // The label from the layout is used where it stands, not moved or made anew.
  EXPECT_EQ(panel.gold->node().Parent(), &panel.node());
  EXPECT_TRUE(panel.goods);
  EXPECT_THAT(log.Take(),
              ElementsAre("panel Test/ShopPanel: laid out by itself: icon goods onlyNew buyAllBtn empty "
                          "power reward OnTabClick"));
  scene.ClosePanel("Test/ShopPanel", true);
  EXPECT_THAT(source.released, ElementsAre("ShopPanel"));
}

TEST_F(CompletionTest, AFieldThatCannotBeReadCostsOneLine) {
  // A word where a number belongs leaves nLayer at 1, and a name that no field has is passed over.
  // The panel opens in spite of both.
  source.layouts["ShopPanel"] = R"({"components": [{"type": "ShopPanel", "nLayer": "high", "colour": 3}]})";
  EXPECT_EQ(Open("Test/ShopPanel").nLayer, 1);
  const auto lines = log.Take();
  EXPECT_THAT(lines, Contains(HasSubstr("nLayer")));
  EXPECT_THAT(lines, Contains(HasSubstr("colour: unknown field")));
}

TEST_F(CompletionTest, TheOneRedButtonIsWhatTheScreenIsFor) {
  scene.OpenPanel("Test/Dialog");
  Frames(30);
  std::vector<std::string> red;
  for (const VisibleWidget& widget : VisibleWidgets()) {
    // For a picture, the text of a visible widget is the name of its image. Of the three buttons
    // just the one for agreeing may be red, not the ones for closing or reading.
    if (widget.text == "ui/button_red") red.push_back(widget.node->Name());
  }
  EXPECT_THAT(red, ElementsAre("OnAgreeClick"));
}

TEST(Captions, SpellNamesOut) {
  // Beginnings such as On, UI and m_ and endings such as Click, Panel, Btn and Label are dropped,
  // and later words become lower case. VIP keeps its capitals, and a bare "Click" stays, as
  // nothing would be left of it.
  const std::pair<const char*, const char*> kCases[] = {{"OnTakeAllClick", "Take all"},
                                                        {"UIHeroInfoPanel", "Hero info"},
                                                        {"takeBtn", "Take"},
                                                        {"VIPLabel", "VIP"},
                                                        {"m_level", "Level"},
                                                        {"Click", "Click"}};
  for (const auto& [name, caption] : kCases) EXPECT_EQ(Caption(name), caption);
}

}  // namespace
}  // namespace game
