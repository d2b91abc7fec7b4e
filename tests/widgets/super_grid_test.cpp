/*
 * Checks a scrolling grid that shows a long list with a few cells and hands them on to other items
 * as it moves. Fill gives the grid a list, Scroll moves it, Shown lists the items that have cells,
 * and Below tells how far an item lies under the top of the view. The expected numbers follow from
 * lines of 100 in a view 600 high and 300 wide, unless a test changes these. The furthest offset
 * is therefore the length of all lines less that of the view.
 */
#include "engine/draw/text_direction.h"
#include "engine/ui/box.h"
#include "engine/ui/toggle.h"
#include "support/allocations.h"
#include "support/log.h"
#include "widgets/grid_fixture.h"

namespace game {
namespace {

using testing::ElementsAre;

class SuperGridTest : public GridFixture {};

TEST_F(SuperGridTest, GivesItsCellsTheNextItems) {
  std::vector<int> fresh;
  grid->onShowItem = Callback<int>([&](int item) { fresh.push_back(item); });
  Fill(10000);
  // Six lines fill the view and two more are kept ready, so 10000 items need eight cells.
  EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
  // The first fill reports just its last item. Later on, items are reported as they get a cell, in
  // the order in which they get it.
  EXPECT_THAT(std::exchange(fresh, {}), ElementsAre(7));
  const auto top = grid->itemObjList().front();
  EXPECT_ABOUT(Below(0), 0);

  Scroll(150);
  EXPECT_THAT(Shown(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
  // The cell that left at the top is the one that now shows item 8.
  EXPECT_EQ(grid->GetItemObjectByDataIndex(8), top);
  EXPECT_ABOUT(Below(1), -50);
  Scroll(500000);
  EXPECT_EQ(Shown().front(), 5001);
  Scroll(-500150);
  EXPECT_EQ(Shown().front(), 0);
  EXPECT_THAT(fresh, ElementsAre(8, 5001, 5002, 5003, 5004, 5005, 5006, 5007, 5008, 7, 6, 5, 4, 3, 2, 1, 0));
}

TEST_F(SuperGridTest, KeepsTheScrolledPlaceOfAChangedList) {
  grid->maxPerLine = 3;
  Fill(100);
  Scroll(100000);
  View().RestrictWithinBounds(true);
  EXPECT_EQ(Shown().back(), 99);
  const float offset = grid->GetCurrentOffset();
  // 100 items in threes make 34 lines, the last one not full.
  EXPECT_ABOUT(offset, 3400 - 600);

  Fill(200);
  EXPECT_ABOUT(grid->GetCurrentOffset(), offset);
  // The first cell shown has to begin a line, or the columns would be shifted.
  EXPECT_EQ(Shown().front() % 3, 0);
  Scroll(-100000);
  EXPECT_EQ(Shown().front(), 0);

  // A shorter list is never scrolled out of sight.
  View().ResetPosition();
  Scroll(5000);
  Fill(30);
  // 30 items make 10 lines, so the old offset of 5000 is cut to 400. Six items make two lines,
  // which fit, and the offset becomes 0.
  EXPECT_ABOUT(grid->GetCurrentOffset(), 1000 - 600);
  EXPECT_EQ(Shown().back(), 29);
  Fill(6);
  EXPECT_ABOUT(grid->GetCurrentOffset(), 0);
  grid->SetInfoList(std::vector<std::string>{"another", "kind"}, cell);
  EXPECT_EQ(*grid->itemObjList()[1]->Data<std::string>(), "kind");
}

TEST_F(SuperGridTest, MarksTheSelectedItemWhereverItIsShown) {
  Fill(100);
  grid->SelectItem(2);
  Scroll(1000);
  // The mark belongs to the item. A cell that is handed on must drop it, and item 2 gets it back
  // when it returns.
  for (const auto& shown : grid->itemObjList()) EXPECT_FALSE(static_cast<TestCell&>(*shown).marked);
  Scroll(-1000);
  EXPECT_TRUE(static_cast<TestCell&>(*grid->GetItemObjectByDataIndex(2)).marked);

  grid->SelectItem(50);
  // The list moves just far enough: an item from below ends in the last line, at 500, and one from
  // above in the first, at 0, as item 40 does further down.
  EXPECT_ABOUT(Below(50), 500);
  Scroll(-1000);
  const float seen = grid->GetCurrentOffset();
  Fill(100);
  grid->SelectItem(50);
  // Selecting the item that is already selected doesn't scroll back to it.
  EXPECT_ABOUT(grid->GetCurrentOffset(), seen) << "the player has scrolled away from it";
  grid->SelectItem(99, {.bcenter = true});
  // Centring would need an offset of 9650, but the list ends at 9400, which leaves the last item
  // at 500.
  EXPECT_ABOUT(Below(99), 500);
  grid->SelectItem(40, {.beSelect = false, .inTime = 0.5f});
  EXPECT_EQ(grid->selectedIndex(), 99);
  Frames(32);
  EXPECT_ABOUT(Below(40), 0);

  LoggedLines log;
  grid->SelectItem(-1);
  grid->SelectItem(100);
  // The upper number is the count, so 100 itself is already out of range.
  EXPECT_THAT(log.Take(), ElementsAre("SelectItem(-1) failed, out of range 0-100",
                                      "SelectItem(100) failed, out of range 0-100"));
  Fill(100);
  EXPECT_FALSE(grid->itemInfoList()[99].bSelectedState);
  grid->SelectItem(1);
  Fill(50, {.bResetPos = true});
  EXPECT_EQ(grid->selectedIndex(), -1) << "in a new list nobody has chosen yet";
}

// Where one reads from the right, a list that moves sideways is the mirror image of itself.
TEST_F(SuperGridTest, ScrollsSidewaysFromWhereOneBeginsToRead) {
  grid->isHorizontally = true;
  View().movement = ScrollMovement::Horizontal;
  UIBox& box = Add<UIBox>("box");
  view.node().SetParent(&box.node());
  const struct {
    bool from_right, keeps_order;
    float on;  // the side on which the list goes on
  } kCases[] = {{false, false, 1}, {true, false, -1}, {true, true, 1}};
  // All places are multiplied by the direction, so one set of numbers serves the three cases. The
  // view reaches from -150 to 150, which puts the centres of its three cells at -100, 0 and 100.
  for (const auto& [from_right, keeps_order, on] : kCases) {
    SCOPED_TRACE(testing::Message() << from_right << keeps_order);
    SetReadsFromRight(from_right);
    box.keepsOrder = keeps_order;
    const auto place = [&, on = on](int item) {
      return on * OnRoot(*grid->GetItemObjectByDataIndex(item)).x;
    };
    // Two items are narrower than the view and still start at its beginning.
    for (const int count : {2, 100}) {
      Fill(count, {.bResetPos = true});
      EXPECT_ABOUT(place(0), -100);
      EXPECT_ABOUT(place(1), 0);
    }
    View().MoveRelative({on * -1000, 0});
    EXPECT_ABOUT(grid->GetCurrentOffset(), 1000);
    // Items 10 to 12 fill the view, while 9 and 13 just touch its edges.
    EXPECT_THAT(Shown(), ElementsAre(9, 10, 11, 12, 13));
    grid->SelectItem(50);
    EXPECT_ABOUT(place(50), 100);
    Fill(200);  // more have come
    EXPECT_ABOUT(place(50), 100);
    grid->SelectItem(3, {.inTime = 0.5f});
    Frames(32);
    EXPECT_ABOUT(place(3), -100);
    grid->SelectItem(199);
    View().RestrictWithinBounds(true);
    EXPECT_ABOUT(place(199), 100);
    Fill(5);
    EXPECT_ABOUT(place(4), 100) << "a shorter list ends in sight";
  }
  // The reading direction is global, so it must be put back for the tests that follow.
  SetReadsFromRight(false);
}

TEST_F(SuperGridTest, OnlyWhatFitsIsCentred) {
  grid->isHorizontally = true;
  View().movement = ScrollMovement::Horizontal;
  View().contentPivot = Pivot::Top;
  Fill(2);
  // Two cells take 200 of 300, and half of the rest goes in front: (200 - 300) / 2 = -50. In a
  // view of 500 it is -150. Nine cells don't fit and start at 0.
  EXPECT_ABOUT(grid->GetCurrentOffset(), -50);
  view.node().GetComponent<UIPanel>()->clipSize = Vec2{500, 600};
  Fill(2);
  EXPECT_ABOUT(grid->GetCurrentOffset(), -150);
  Fill(9, {.bResetPos = true});
  EXPECT_ABOUT(grid->GetCurrentOffset(), 0);
}

TEST_F(SuperGridTest, ScrollsUnderAFingerOnWhateverIsInACell) {
  // The toggle goes into the sample cell before Fill, because the cells of the list are made from
  // it.
  auto& box = Add<UIWidget>("toggle", &cell->node());
  box.SetSize({100, 100});
  box.node().AddComponent<UIToggle>();
  Fill(100);
  Down({-100, 0});
  Frame();
  Move({-100, 100});
  Frame();
  Up({-100, 100});
  EXPECT_GT(grid->GetCurrentOffset(), 50);
}

TEST_F(SuperGridTest, AShorterListStaysInSightWhateverMovesIt) {
  Fill(100);
  Scroll(5000);
  Down({-100, 0});
  Frame();
  // The list shrinks while the finger is down. After release it has to settle at its new end and
  // not at the old offset.
  Fill(10);
  Up({-100, 0});
  Frames(60);
  EXPECT_NEAR(grid->GetCurrentOffset(), 1000 - 600, 0.2);

  Fill(100);
  grid->SelectItem(80, {.inTime = 0.5f});
  Frame();
  // This comes in the middle of the ride to item 80, which no longer exists.
  Fill(10);
  Frames(60);
  EXPECT_NEAR(grid->GetCurrentOffset(), 1000 - 600, 0.2);
}

TEST_F(SuperGridTest, MayBeFilledBeforeItsPageIsSeen) {
  Fill(100);
  Scroll(3000);
  view.node().SetActive(false);
  Fill(100, {.bResetPos = true});
  view.node().SetActive(true);
  EXPECT_ABOUT(Below(0), 0);

  view.node().SetActive(false);
  grid->SelectItem(70);
  view.node().SetActive(true);
  EXPECT_ABOUT(Below(70), 500);

  view.node().SetActive(false);
  grid->SelectItem(90);
  // Item 90 was still waiting to be shown when the list shrank to 10, so the end of the new list
  // is shown instead.
  Fill(10);
  view.node().SetActive(true);
  EXPECT_ABOUT(Below(9), 500) << "what was to be shown is gone";
}

TEST_F(SuperGridTest, FollowsTheSizeOfItsView) {
  Fill(100);
  const auto panel = view.node().GetComponent<UIPanel>();
  panel->clipSize = Vec2{300, 1200};
  Frame();
  // Twelve lines in sight and two spare ones.
  EXPECT_EQ(Shown().size(), 14u);

  grid->scrollview()->MoveRelative({0, 250, 0});
  for (const float height : {500.0f, 800.0f, 750.0f}) {
    panel->clipSize = Vec2{300, height};
    Frame();
    EXPECT_NEAR(grid->GetCurrentOffset(), 250, 0.01f) << "the list keeps its place in a view of " << height;
  }

  // A list that was put away doesn't come back with another size.
  grid->ClearObjList(false);
  panel->clipSize = Vec2{300, 600};
  Frame();
  EXPECT_FALSE(grid->itemObjList().front()->node().IsActive());
  Fill(100);
  EXPECT_EQ(Shown().size(), 8u);
  auto& loose = Add<UISuperGrid>("without a view");
  loose.SetInfoList(std::vector<int>(50), cell);
  // With no view to limit it, the grid makes a cell for every item.
  EXPECT_EQ(loose.itemObjList().size(), 50u);
}

TEST_F(SuperGridTest, StaysAtItsBeginningWhenItsLinesGrow) {
  Fill(50);
  grid->cellHeight = 140;
  Fill(50);
  EXPECT_ABOUT(grid->GetCurrentOffset(), 0);
}

TEST_F(SuperGridTest, KeepsTheSameItemsInSightWhenItsLinesChange) {
  Fill(100);
  Scroll(1000);
  grid->cellHeight = 140;
  Fill(100);
  // A cell of 100 in a line of 140 has 20 above it. The offset follows the item from 1000 to 1400,
  // and to 700 when two share a line.
  EXPECT_ABOUT(Below(10), 20) << "in the middle of its line";
  grid->maxPerLine = 2;
  Fill(100);
  EXPECT_ABOUT(Below(10), 20);
}

TEST_F(SuperGridTest, StaysAtItsEndInASmallerView) {
  Fill(100);
  Scroll(9400);
  view.node().GetComponent<UIPanel>()->clipSize = Vec2{300, 400};
  Frame();
  EXPECT_NEAR(grid->GetCurrentOffset(), 9600, 0.01f);
}

TEST_F(SuperGridTest, SnapsToTheItemNearestToTheMiddle) {
  grid->IsScaleEffect = true;
  grid->scaleIntensity = 2;
  grid->disIntensity = 300;
  Fill(100);
  Scroll(1030);
  Down({-100, 0});
  Frame();
  Move({-100, 20});
  Frame();
  Up({-100, 20});
  Frames(8);
  const auto middle = grid->GetItemObjectByDataIndex(grid->selectedIndex());
  EXPECT_NEAR(OnRoot(*middle).y, 0, 1);
  EXPECT_NEAR(middle->node().Scale().x, 1 + (1 - 100.0f / 300), 0.1f);
}

TEST_F(SuperGridTest, StandsStillForFree) {
  Fill(10000);
  // Let the grid settle first, so that work left over from the fill isn't counted.
  Frames(4);
  const size_t before = Allocations();
  Frames(30);
  EXPECT_EQ(Allocations(), before);
}

TEST_F(SuperGridTest, AShorterListGivenWhileOffIsInSightAgain) {
  Fill(50);
  Scroll(4000);
  view.node().SetActive(false);
  Fill(10);
  view.node().SetActive(true);
  EXPECT_ABOUT(Below(9), 500);
}

TEST_F(SuperGridTest, NoFingerMovesItWhileDragsAreBlocked) {
  Fill(50);
  const auto drag = [&] {
    Down({-100, 0});
    Frame();
    for (const float y : {50.0f, 100.0f, 150.0f}) {
      Move({-100, y});
      Frame();
    }
    Up({-100, 150});
    Frame();
    return grid->GetCurrentOffset();
  };
  Blocker::Token token = ui.drags.Hold();
  EXPECT_ABOUT(drag(), 0);
  // Letting go of the token ends the block, and the same drag now moves the list.
  token = nullptr;
  EXPECT_GT(drag(), 100);
}

TEST_F(SuperGridTest, TellsWhetherLinesFollow) {
  grid->shownIfMore = &NewNode("arrow");
  const struct {
    int items;
    float scrolled;
    // Six lines fit exactly. Nine can scroll by 300, so at 250 something still follows and at 300
    // nothing does.
    bool told;
  } kCases[] = {{6, 0, false}, {7, 0, true}, {9, 250, true}, {9, 300, false}, {0, 0, false}};
  for (const auto& [items, scrolled, told] : kCases) {
    SCOPED_TRACE(testing::Message() << items << " items, scrolled by " << scrolled);
    Fill(items, {.bResetPos = true});
    Scroll(scrolled);
    Frame();
    EXPECT_EQ(grid->shownIfMore->IsActive(), told);
  }
}

}  // namespace
}  // namespace game
