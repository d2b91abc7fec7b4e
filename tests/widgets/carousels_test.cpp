/*
 * Fills several kinds of moving lists from a sample cell, drives them by drags, taps, buttons or
 * time, and checks which entry ends up where. Places and scales are read from the nodes, so the
 * arithmetic of spacing, wrapping and stopping shows in the expected numbers. Frames are run
 * between action and check, because the lists move over time, and some requests made during a move
 * are ignored.
 */
#include <gmock/gmock.h>

#include "support/interface.h"
#include "widgets/lists/circle_scroll_loop.h"
#include "widgets/lists/dynamic_list.h"
#include "widgets/lists/rolling_list.h"
#include "widgets/lists/scroll_loop.h"
#include "widgets/lists/scroll_picker.h"
#include "widgets/stage/enhance_show.h"

namespace game {
namespace {

using testing::ElementsAre;

struct CarouselsTest : testing::Test, Interface {
  template <class Cell>
  Ref<Cell> Sample(Node* parent = nullptr) {
    auto& box = Add<UIWidget>("sample", parent);
    box.SetSize({80, 80});
    return &box.node().AddComponent<Cell>();
  }
  void Swipe(Vec2 from, Vec2 to, double seconds = 0.05) {
    Down(from);
    Frame();
    Move(to);
    Frame();
    // This extra time passes with the finger still down, so it makes the swipe slower. The empty
    // frame at the end delivers the release without moving time on.
    Frame(seconds);
    Up(to);
    Frame(0);
  }
  template <class Cells>
  static std::vector<float> Xs(const Cells& cells) {
    std::vector<float> xs;
    for (const auto& cell : cells) xs.push_back(cell->node().Position().x);
    return xs;
  }
};

struct LoopCell : UIScrollLoopItemCtrlBase {
  void SetSelectState(bool isCenter) override { marked = isCenter; }
  bool marked = false;
};

struct ScrollLoopTest : CarouselsTest {
  // The one marked cell, if it stands in the middle at full size.
  int Centre() {
    // Gives the spring time to bring the cell to rest.
    Frames(8);
    int centre = -1;
    for (const auto& cell : loop.scrollLoopItemList()) {
      if (!cell.As<LoopCell>()->marked) continue;
      // The exchange returns the earlier find, so a second marked cell fails here.
      EXPECT_EQ(std::exchange(centre, cell->OffsetIndex), -1);
      EXPECT_NEAR(cell->node().Position().x, 0, 0.5);
      EXPECT_NEAR(cell->node().Scale().x, 1, 0.01);
    }
    return centre;
  }
  UIScrollLoopCtrl& loop = Add<UIScrollLoopCtrl>("loop");
  Ref<LoopCell> cell = Sample<LoopCell>();
};

TEST_F(ScrollLoopTest, BeginsOnTheChosenCellOrTheMiddleOne) {
  // A choice of -1 or past the end falls back to the middle, (count - 1) / 2: 2 of five and 1 of
  // four. An empty list marks nothing.
  for (const auto [count, chosen, centre] :
       {std::array{5, 4, 4}, {5, -1, 2}, {4, 9, 1}, {1, 0, 0}, {0, 0, -1}}) {
    loop.Set(std::vector<int>(count), cell, chosen);
    loop.OnDragScrollEnd();
    EXPECT_EQ(Centre(), centre) << count;
  }
}

TEST_F(ScrollLoopTest, ComesToRestOnTheNearestCellAlsoAcrossItsSeam) {
  // Dragging right lowers the index. From the middle of five, -590 goes three cells on, from 2
  // past 4 to 0; of four, 530 goes two back, from 1 past 0 to 3.
  for (const auto [count, drag, centre] : {std::array{5, 200, 1}, {5, -590, 0}, {4, 530, 3}, {4, -1480, 3}}) {
    loop.Set(std::vector<int>(count), cell);
    loop.OnDragScrollStart({static_cast<float>(drag), 0});
    const float released_at = loop.curMoveValue();
    loop.OnDragScrollEnd();
    // Letting go may only close the small distance to the nearest cell, not send the list round to
    // reach it.
    EXPECT_LT(std::abs(loop.curMoveValue() - released_at), 0.13f) << drag;
    EXPECT_EQ(Centre(), centre) << drag;
  }
}

TEST_F(ScrollLoopTest, ButtonsWrapAndATapWaitsForTheSpring) {
  loop.Set(std::vector<int>(5), cell, 4);
  loop.OnRightBtnClick();
  // The second click comes while the first is still moving the list and is dropped, so 4 goes to 0
  // and not to 1.
  loop.OnRightBtnClick();
  EXPECT_EQ(Centre(), 0);
  loop.OnLeftBtnClick();
  EXPECT_EQ(Centre(), 4);
  Tap(loop.scrollLoopItemList()[3]->node().Position().Xy());
  EXPECT_EQ(Centre(), 3);
}

TEST_F(CarouselsTest, APickerReportsWhatDragsChooseAndStopsAtItsEnds) {
  auto& picker = Add<UIScrollPickerCtrl>("picker");
  picker.itemWidth = 100;
  picker.itemGap = 10;
  picker.pickedItemScale = 1.2f;
  std::vector<int> reported;
  picker.Set(std::vector<int>(5), Sample<UIScrollPickerItemCtrlBase>(), 2,
             [&](UIScrollPickerItemCtrlBase&, int index) { reported.push_back(index); });
  // Width and gap make 110 from cell to cell, with the chosen one at 0.
  EXPECT_THAT(Xs(picker.itemList()), ElementsAre(-220, -110, 0, 110, 220));
  for (const float drag : {-70.0f, -15.0f}) picker.OnDrag({drag, 0});
  // Both drags add up to -85, which leaves cell 3 at 110 - 85 = 25 and with half of the extra 0.2
  // in size.
  EXPECT_FLOAT_EQ(picker.itemList()[3]->node().Scale().x, 1.1f);
  picker.OnDrag({5000, 0});
  EXPECT_EQ(Xs(picker.itemList())[0], 0);

  Tap({220, 0});
  Frames(18, 0.2);
  // Eighteen frames count as 0.9 s, so the cell is still on its way; three more bring it in.
  EXPECT_GT(Xs(picker.itemList())[2], 0) << "long frames count as 0.05 s";
  Frames(3, 0.2);
  EXPECT_EQ(Xs(picker.itemList())[2], 0);
  // The tap also moved the list, to cell 2, but that is not reported.
  EXPECT_THAT(reported, ElementsAre(3, 0));
}

struct CircleTest : CarouselsTest {
  void Fill(int slots, int entries) {
    circle.circlePositionList.clear();
    for (int i = 0; i < slots; ++i) {
      // Each slot lies at its own index on the x axis, so a rounded position gives the slot.
      circle.circlePositionList.push_back(&NewNode("slot", &circle.node(), {static_cast<float>(i), 0}));
    }
    circle.SetInfoList(std::vector<int>(entries), Sample<UICircleScrollLoopItemBase>());
  }
  // The entry that is seen on each of the first six slots, or -1.
  std::vector<int> Seen() {
    Frames(30, 0.1);
    // There is room for a seventh slot, which is dropped at the end so that both sizes can share
    // their expectations.
    std::vector<int> seen(7, -1);
    for (const auto& item : circle.itemGoList()) {
      if (item->node().IsActive() && item->IsActive())
        seen.at(std::lround(item->node().Position().x)) = item->CurDataIndex;
    }
    seen.pop_back();
    return seen;
  }
  UICircleScrollLoopCtrl& circle = Add<UICircleScrollLoopCtrl>("circle");
};

TEST_F(CircleTest, ScrollsSeveralStepsUpAndBackWithoutGaps) {
  for (const int slots : {6, 7}) {
    Fill(slots, 8);
    EXPECT_THAT(Seen(), ElementsAre(-1, 0, 1, 2, 3, 4));
    int arrivals = 0;
    // The item on slot 5 goes to slot 1, four steps up, so entry 4 ends there. The next call takes
    // entry 7 from slot 4 to slot 1 in the same way.
    circle.ScrollTo(*circle.GetItem(5), [&] { ++arrivals; });
    EXPECT_THAT(Seen(), ElementsAre(3, 4, 5, 6, 7, -1));
    circle.ScrollTo(*circle.GetItem(4), [&] { ++arrivals; });
    EXPECT_THAT(Seen(), ElementsAre(6, 7, -1, -1, -1, -1));
    circle.MoveUp();
    // The last entry is on slot 1 already, so there is no step left to begin.
    EXPECT_FALSE(circle.isMove());
    circle.ScrollTo(*circle.GetItem(0), [&] { ++arrivals; });
    EXPECT_THAT(Seen(), ElementsAre(5, 6, 7, -1, -1, -1));
    // This item is in place already, yet its callback must still come, which makes the fourth
    // arrival.
    circle.ScrollTo(*circle.GetItem(1), [&] { ++arrivals; });
    EXPECT_EQ(arrivals, 4);
  }
}

TEST_F(CircleTest, ANewListEndsAStepButAnEmptyOneChangesNothing) {
  Fill(6, 8);
  circle.MoveUp();
  // This comes in the middle of a step, which must end with the old list and not carry over to the
  // new one.
  Fill(6, 2);
  Fill(6, 0);
  circle.MoveUp();
  EXPECT_THAT(Seen(), ElementsAre(0, 1, -1, -1, -1, -1));
}

TEST_F(CarouselsTest, ADynamicListFillsRowsAndKeepsItsSurplus) {
  auto& list = Add<UIDynamicListCtrl>("list");
  list.itemWidth = 100;
  list.itemHeight = 50;
  list.itemCountPerLine = 2;
  list.itemList = {Sample<UIDynamicListItemCtrlBase>(&list.node())};
  list.SetList(5, {});
  EXPECT_THAT(Xs(list.itemList), ElementsAre(0, 100, 0, 100, 0));
  // Two to a line puts the fifth cell in the third line, 2 * 50 down.
  EXPECT_EQ(list.itemList[4]->node().Position().y, -100);
  list.SetList(2, {});
  // The surplus cells are hidden, which keeps them out of this search, but their nodes stay for a
  // longer list.
  EXPECT_EQ(list.node().GetComponentsInChildren<UIDynamicListItemCtrlBase>().size(), 2u);
  EXPECT_EQ(list.node().Children().size(), 5u);
}

struct TickerRow : UICirculationRollingListItemBase {
  void SetData(int dataIndex, const CellData&) override { entry = dataIndex; }
  int entry = -1;
};

TEST_F(CarouselsTest, ATickerGoesOnAfterItsLastShownEntry) {
  auto& ticker = Add<UICirculationRollingList>("ticker");
  ticker.rollAreaHeight = 170;
  ticker.itemHeight = 50;
  ticker.itemGap = 10;
  ticker.rollSpeed = 250;
  for (int i = 0; i < 4; ++i) Sample<TickerRow>(&ticker.node());
  const auto shown = [&] {
    auto rows = ticker.node().GetComponentsInChildren<TickerRow>();
    // Sorted from the top down, so the entries read as they are seen.
    std::ranges::sort(rows, std::greater(), [](TickerRow* row) { return row->node().Position().y; });
    std::vector<int> entries;
    for (const TickerRow* row : rows) entries.push_back(row->entry);
    return entries;
  };
  ticker.SetList(3, {});
  Frames(20);
  // Three rows with two gaps are exactly 170, so everything fits and nothing rolls.
  EXPECT_THAT(shown(), ElementsAre(0, 1, 2));
  ticker.SetList(5, {});
  Frames(12, 0.5);  // 10 units each
  // Twelve frames of 10 units are 120, two rows of 60, so entry 2 is on top and 0 follows after 4.
  EXPECT_THAT(shown(), ElementsAre(2, 3, 4, 0));
  ticker.Reposition();
  Frames(6, 0.5);
  EXPECT_THAT(shown(), ElementsAre(3, 4, 0, 1));
  ticker.Renew(6, {}, 1);  // a new entry before the others
  // The new entry in front moves the old numbers up by one: 3 and 4 become 4 and 5, and after them
  // the list begins again with 0.
  EXPECT_THAT(shown(), ElementsAre(4, 5, 0, 1));

  ticker.itemHeight = ticker.itemGap = 0;
  ticker.SetList(0, {});
  Frame();
  EXPECT_THAT(shown(), testing::IsEmpty());
}

TEST_F(CarouselsTest, ARingOfModelsTurnsByQuickSidewaysSwipes) {
  auto& ring = Add<EnhanceShow>("ring");
  ring.r = 300;
  ring.perspectiveFactor = 0.5f;
  for (int i = 0; i < 7; ++i) Sample<EnhanceShowModel>(&ring.node());
  std::vector<int> fronts, clicks;
  ring.SelectedOnLevel = [&](int index) { fronts.push_back(index); };
  ring.ClickOneLevel = [&](int index) { clicks.push_back(index); };
  Frame();
  const Vec2 front = ring.modelList[0]->node().Position().Xy();
  // Three swipes that must not turn the ring: too short, too slanted, and held too long.
  Swipe(front, front + Vec2{40, 0});
  Swipe(front, front + Vec2{90, 60});
  Swipe(front, front + Vec2{90, 0}, 0.31);
  EXPECT_THAT(fronts, ElementsAre(0));

  Swipe(front, front + Vec2{90, 0});
  // The ring is still turning, so this request is dropped and only model 6 is reported.
  ring.Roate(false, 0);
  Frames(21, 0.2);
  EXPECT_THAT(fronts, ElementsAre(0, 6));
  // The front of the ring is at 270 degrees.
  EXPECT_EQ(ring.GetNearestRotate(270).index, 6);
  EXPECT_NEAR(ring.modelList[6]->node().Scale().x, 1, 1e-4);
  Tap(front);
  EXPECT_THAT(clicks, ElementsAre(6));
  Swipe(front, front - Vec2{90, 0});
  // The new centre is set as soon as the swipe ends, before the models have arrived.
  EXPECT_EQ(ring.centerModelIndex(), 0);
  Frames(21, 0.2);
  ring.TurnTo(5);
  Frames(21, 0.2);
  EXPECT_EQ(ring.GetNearestRotate(270).index, 5);
}

}  // namespace
}  // namespace game
