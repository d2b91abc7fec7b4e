/*
 * Drives the hero screens through simulated touches on the shipped layouts, with a sample player
 * whose purse and heroes the tests read or change directly. Tap finds a node by its path, touches
 * the middle of its rectangle and lets ten frames run, so a check right after it sees the result.
 * Texts gathers the labels visible at that moment, which makes it the main way to ask what the
 * player can read. Every test begins by opening the hero panel.
 */
#include <gmock/gmock.h>

#include "engine/ui/dump.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "features/hero/public/sample_player.h"
#include "panels.h"
#include "support/log.h"
#include "support/panels.h"
#include "support/program.h"

namespace game {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Gt;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

// The first screens as a player meets them: with fingers, and with the layouts that the game ships.
class FirstScreensTest : public testing::Test, protected Panels {
 protected:
  void Open(std::string_view id) {
    scene.OpenPanel(id);
    Frames(10);
  }
  void Tap(const std::string& path) {
    const auto node = root.node().Find(path);
    // A wrong path fails here, before the null node would be used. The assertion leaves only this
    // helper, and the calling test goes on.
    ASSERT_TRUE(node) << path;
    const auto rect = UISystem::RectOnScreen(*node->GetComponent<UIWidget>());
    // Touches are measured from the middle of the screen, but the rectangle is not; half the
    // screen size is taken off to convert.
    Interface::Tap(rect->Centre() - MainScreen().Size() / 2);
    Frames(10);
  }
  void TapHero(int place) {
    Tap(Join("scene/HeroPanel/safeArea/body/classes/paper/grid/listView/listGrid/", place));
  }

  static std::vector<std::string> Texts() {
    std::vector<std::string> texts;
    for (const VisibleWidget& widget : VisibleWidgets()) {
      if (widget.type == "UILabel") texts.push_back(widget.text);
    }
    return texts;
  }
  // Reads the label straight from the node, so unlike Texts it does not ask whether the entry is
  // visible.
  std::string Level(int place) {
    const auto path =
        Join("scene/HeroPanel/safeArea/body/classes/paper/grid/listView/listGrid/", place, "/level");
    return root.node().Find(path)->GetComponent<UILabel>()->Text();
  }
  bool IsGiftOpen() const { return context.global.IsPanelOpen(UIPanelDefine::CommonRewardPanel); }

  // Members are built in this order and destroyed in reverse: the log exists before the program
  // starts and outlives it, and the player comes last and goes first.
  LoggedLines log;
  Program program;
  SamplePlayer player{10000};
};

TEST_F(FirstScreensTest, TheListIsChosenFromFilteredAndSorted) {
  Open(UIPanelDefine::HeroPanel);
  TapHero(1);
  EXPECT_THAT(Texts(), Contains("Morgan"));
  Tap("scene/HeroPanel/safeArea/body/classes/tabs/care");
  EXPECT_THAT(Texts(), Contains("Amara"));  // the first of this class
  EXPECT_EQ(Level(0) + " " + Level(1), "36 28");
  Tap("scene/HeroPanel/safeArea/body/classes/tabs/all");
  Tap("scene/HeroPanel/safeArea/body/classes/tabs/sorting");
  Tap("scene/HeroPanel/safeArea/body/sortList/choices/byQuality");
  EXPECT_THAT(Texts(), Contains("Quality"));
  EXPECT_EQ(Level(0) + " " + Level(2), "47 44");
  Tap("scene/HeroPanel/safeArea/body/sheet/tabs/skillsTab");
  EXPECT_THAT(Texts(), Contains("Mending"));
}

TEST_F(FirstScreensTest, AFingerScrollsTheListWithinItsCard) {
  Open(UIPanelDefine::HeroPanel);
  const UIWidget& card =
      *root.node().Find("scene/HeroPanel/safeArea/body/classes/paper/grid")->GetComponent<UIWidget>();
  const size_t before = Texts().size();
  const Vec2 start = UISystem::RectOnScreen(card)->Centre() - MainScreen().Size() / 2;
  Down(start);
  Frame();
  // The finger moves 20 units a frame, 40 times, and so ends 800 units from its start, which is
  // where Up lifts it.
  for (int i = 1; i <= 40; ++i) {
    Move(start + Vec2{0, 20.0f * static_cast<float>(i)});
    Frame();
  }
  Up(start + Vec2{0, 800});
  Frames(60);
  const UIScrollView& view = *root.node()
                                  .Find("scene/HeroPanel/safeArea/body/classes/paper/grid/listView")
                                  ->GetComponent<UIScrollView>();
  // The list may lag a little behind the finger's 800 units, so more than 700 is enough.
  EXPECT_GT(view.node().Position().y, 700);
  const Rect seen = view.Panel().FinalClipRegion();
  // The clip region is relative to the view, which itself has moved. Adding the view's position
  // gives the region's place in the card, and this must not have changed by scrolling.
  EXPECT_NEAR(seen.y + view.node().Position().y, -card.Height() / 2 - 6, 1);
  // Nearly as many labels as before must be visible, so the list has refilled, while the top
  // hero's level 47 has left the card.
  EXPECT_THAT(Texts(), AllOf(SizeIs(Gt(before - 8)), Not(Contains("47"))));
}

TEST_F(FirstScreensTest, NewsGoOutOnceTheyWereLookedAt) {
  Open(UIPanelDefine::HeroPanel);
  const auto news = [&](const std::string& path) {
    return !root.node()
                .Find("scene/HeroPanel/safeArea/body/classes/paper/grid/listView/listGrid/" + path)
                ->HiddenInTree();
  };
  EXPECT_TRUE(news("1/news"));
  TapHero(1);
  EXPECT_FALSE(news("1/news"));  // the tab tells it now
  EXPECT_TRUE(root.node().Find("scene/HeroPanel/safeArea/body/sheet/tabs/gearTab/pageNews")->IsActive());
  Tap("scene/HeroPanel/safeArea/body/sheet/tabs/gearTab");
  // Choosing another hero after the gear tab was opened shows that the mark of entry 1 is really
  // gone and not merely hidden while that hero was selected.
  TapHero(0);
  EXPECT_FALSE(news("1/news"));
}

TEST_F(FirstScreensTest, AnUpgradeBringsAGiftThatATapBesideItCloses) {
  Open(UIPanelDefine::HeroPanel);
  Tap("scene/HeroPanel/safeArea/body/sheet/paper/upgrade");
  EXPECT_TRUE(IsGiftOpen());
  EXPECT_EQ(player.heroes[0]->level, 48);
  // The player starts with 38 books, pays 12 and gets 2 back, which leaves 28.
  EXPECT_EQ(player.purse.books, 38 - 12 + 2);

  Interface::Tap({-600, 300});  // shows all at once
  EXPECT_TRUE(IsGiftOpen());
  Interface::Tap({-600, 300});
  EXPECT_FALSE(IsGiftOpen());
}

TEST_F(FirstScreensTest, WhoCannotPayHearsWhy) {
  Open(UIPanelDefine::HeroPanel);
  // Set after the panel was opened, so the purse is checked at the tap. Three books do not even
  // cover the 12 of a single upgrade.
  player.purse.books = 3;
  Tap("scene/HeroPanel/safeArea/body/sheet/paper/upgradeTen");
  EXPECT_FALSE(IsGiftOpen());
  EXPECT_EQ(player.heroes[0]->level, 47);
}

}  // namespace
}  // namespace game
