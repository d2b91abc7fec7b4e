/*
 * Fills a scrolling grid, sends it simulated fingers and checks where the cells lie, which items
 * report a tap and what data the cells hold. A list comes in as a count through Fill or as records
 * through SetInfoList, and may be replaced while a finger is down or from inside a tap callback.
 * Tests run frames by hand, so most checks of layout and input follow a Frame call.
 */
#include <optional>

#include "engine/ui/drag_drop.h"
#include "framework/anim/anim_center.h"
#include "net/net_service.h"
#include "widgets/grid/cell_entrance.h"
#include "widgets/grid/whole_lines.h"
#include "widgets/grid_fixture.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct Mail : Record {
  explicit Mail(std::string title) : title(std::move(title)) {}
  std::string title;
};

class Listener : public Component {
 public:
  void OnItemClick(Ref<TestCell> cell) { clicked.push_back(cell->nDataIndex); }
  std::vector<int> clicked;
};
// Makes OnItemClick reachable by name, which SetCallBackFunction below is given as a string.
const ComponentClass<Listener, &Listener::OnItemClick> kListener;

class CellGridTest : public GridFixture {};

TEST_F(CellGridTest, StacksCellsThatSetTheirOwnSizes) {
  TestCell::tall = true;
  Fill(20, {.varyH = true});
  TestCell::tall = false;
  EXPECT_EQ(Shown().size(), 20u);
  // Item i is 100 + 10 * i high here. All 20 take 2000 + 10 * 190 = 3900, and selecting the last
  // scrolls until the end meets the bottom of the view of 600.
  EXPECT_ABOUT(Below(3), 100 + 110 + 120);
  grid->SelectItem(19);
  EXPECT_ABOUT(grid->GetCurrentOffset(), 2000 + 1900 - 600);
}

TEST_F(CellGridTest, TellsWhoeverAsksOfTaps) {
  auto& screen = Add<Listener>("screen");
  std::vector<int> tapped;
  const Callback<UISuperGridItemCtrl&> note(
      &screen, [&](UISuperGridItemCtrl& it) { tapped.push_back(it.nDataIndex); });
  grid->SetCallBackFunction(&screen.node(), "OnItemClick");
  grid->SetItemCallbackAction(note);
  Fill(100);
  // The view reaches from 300 down to -300 and cells are 100 high, so item 1 covers 200 to 100.
  Tap({-100, 150});
  Tap({0, 150});  // beside the cells
  EXPECT_THAT(screen.clicked, ElementsAre(1));
  EXPECT_THAT(tapped, ElementsAre(1));

  // A finger on a cell scrolls the list and taps nothing.
  Down({-100, 0});
  Frame();
  for (int i = 1; i <= 10; ++i) {
    Move({-100, 20.0f * static_cast<float>(i)});
    Frame();
  }
  Frames(8);
  Up({-100, 200});
  Frame();
  EXPECT_NEAR(grid->GetCurrentOffset(), 182, 3);
  EXPECT_THAT(tapped, ElementsAre(1));
}

TEST_F(CellGridTest, MayBeFilledAnewByATap) {
  std::vector<int> tapped;
  std::function<void(int)> fill = [&](int count) {
    Fill(count);
    const std::vector<int> mine = {count, count, count};
    // The tap on item 1 calls fill(2), which replaces this very callback while it runs. Reading
    // mine afterwards, a copy held by the callback, shows that a running callback stays alive
    // until it returns.
    grid->SetItemCallbackAction({&*grid, [&, mine](UISuperGridItemCtrl& it) {
                                   fill(it.nDataIndex + 1);  // the tapped cell stays
                                   tapped.insert(tapped.end(), mine.begin(), mine.end());
                                 }});
  };
  fill(100);
  Tap({-100, 150});
  EXPECT_EQ(Shown().size(), 2u);
  EXPECT_THAT(tapped, ElementsAre(100, 100, 100));
}

TEST_F(CellGridTest, AFingerNeverTapsAnotherItemThanItCameDownOn) {
  const auto a = MakeShared<Mail>("a"), b = MakeShared<Mail>("b"), c = MakeShared<Mail>("c");
  std::string tapped;
  grid->SetItemCallbackAction({&*grid, [&](UISuperGridItemCtrl& it) { tapped += it.Data<Mail>()->title; }});
  // Puts a finger on the second item, swaps the list and lifts the finger before another frame
  // runs. Returns the tapped titles and empties them for the next call.
  const auto tap_second = [&](const std::vector<Shared<Mail>>& before,
                              const std::vector<Shared<Mail>>& after) {
    grid->SetInfoList(before, cell);
    Frame();
    Down({-100, 150});
    Frame();
    grid->SetInfoList(after, cell);
    Up({-100, 150});
    Frame();
    return std::exchange(tapped, "");
  };
  EXPECT_EQ(tap_second({a, b, c}, {a, b}), "b");
  EXPECT_EQ(tap_second({a, b, c}, {a, c}), "") << "b was sold";
  EXPECT_EQ(tap_second({a, b}, {c, a, b}), "") << "c is new";
  // Both records are new objects, so comparing pointers alone would lose this tap.
  EXPECT_EQ(tap_second({a, b}, {MakeShared<Mail>("a"), MakeShared<Mail>("b")}), "b")
      << "the list is made anew";
}

TEST_F(CellGridTest, ADraggedCellComesBackToItsItem) {
  cell->node().AddComponent<UIDragDropItem>().restriction = DragStart::Horizontal;
  Add<UIDragDropRoot>("table");
  Fill(100);
  Down({-100, 0});
  Frame();
  Move({100, 0});
  Frame();
  const auto dragged = grid->itemObjList()[2];
  EXPECT_ABOUT(OnRoot(*dragged).x, 100);
  Fill(100);  // news from the server
  EXPECT_ABOUT(OnRoot(*dragged).x, 100);
  Scroll(1000);
  Up({100, 0});
  Frames(2);
  EXPECT_ABOUT(OnRoot(*dragged).x, -100);
  // Scrolling may have given the cell another item, so its index is read now. After 1000, item 12
  // for example lies 1200 - 1000 = 200 below the top.
  EXPECT_ABOUT(Below(dragged->nDataIndex), 100 * dragged->nDataIndex - 1000);
}

TEST_F(CellGridTest, HoldsRecordsRowsAndNothing) {
  const auto mails = MakeShared<List<Shared<Mail>>>();
  mails->push_back(MakeShared<Mail>("Hello"));
  grid->SetInfoList(mails, cell);
  EXPECT_EQ(grid->itemObjList()[0]->Data<Mail>()->title, "Hello");
  EXPECT_THROW(grid->itemObjList()[0]->Data<int>(), GameError);
  EXPECT_FALSE(grid->GetBaseData<Mail>(7));
  EXPECT_FALSE(grid->GetBaseData<Mail>(-1));
  grid->SetInfoList(std::vector(3, mails->front()), cell);
  grid->SetInfoList(mails, cell);
  EXPECT_FALSE(grid->GetBaseData<Mail>(1));  // what came after it in the longer list
  EXPECT_EQ(grid->itemInfoList().size(), 1u);

  // Static, so that the raw pointer the grid is given outlives the fixture.
  static const Mail row("of a table");
  grid->SetInfoList(std::vector<const std::string*>{&row.title}, cell);
  EXPECT_EQ(*grid->itemObjList()[0]->Data<std::string>(), "of a table");
  grid->SetInfoList(Shared<List<Shared<Mail>>>(), cell);
  EXPECT_THAT(grid->itemObjList(), IsEmpty());

  cell->Show(MakeShared<Mail>("my own row"));
  EXPECT_EQ(cell->Data<Mail>()->title, "my own row");
}

TEST_F(CellGridTest, ItsCellsPopUpWhenTheListAppearsOrBeginsAnew) {
  UIAnimCenter anims;
  auto& entrance = grid->node().AddComponent<CellEntrance>();
  Frame();
  const auto size_after = [&](int ticks) {
    Frame();
    while (ticks-- > 0) anims.Tick();
    return grid->itemObjList().front()->node().Scale().x;
  };
  Fill(3);
  EXPECT_LT(size_after(0), 0.1f);
  EXPECT_EQ(size_after(10), 1);
  Fill(4);
  EXPECT_EQ(size_after(0), 1) << "news of the same list";
  entrance.Play();
  EXPECT_LT(size_after(0), 0.1f);
}

TEST_F(CellGridTest, FitsItsColumnsToItsWidthAndSaysWhenItIsEmpty) {
  auto& area = Add<UIWidget>("area");
  area.SetSize({250, 600});
  grid->fitTo = &area;
  grid->gap = 10;
  grid->shownIfEmpty = &NewNode("note");
  const auto box = [&](int item) {
    return grid->GetItemObjectByDataIndex(item)->node().GetComponent<UIWidget>()->BoxIn(area.node());
  };
  Fill(9);
  EXPECT_FALSE(grid->shownIfEmpty->IsActive());
  // A third column would need 3 * 100 + 2 * 10 = 320, so two share the width: (250 - 10) / 2 =
  // 120. The next row lies 100 + 10 lower. At a width of 320 the third column just fits.
  EXPECT_EQ(box(1), (Rect{5, 195, 120, 100}));
  EXPECT_EQ(box(2), (Rect{-125, 85, 120, 100}));
  area.SetWidth(320);
  Frame();
  EXPECT_EQ(box(2), (Rect{60, 195, 100, 100}));
  const ReceiverTable receivers;
  std::optional<NetService> session(std::in_place, SessionPorts{{}, [] { return 0.0; }, [] { return true; }},
                                    receivers);
  session->SetUrl("http://server/");
  session->SendPackage(1, Bytes{0, 0}, false);  // its answer may fill the list
  Fill(0);
  Frame();
  EXPECT_FALSE(grid->shownIfEmpty->IsActive());
  // Ends the open request, which until now kept the note of the empty list hidden.
  session.reset();
  Frame();
  EXPECT_TRUE(grid->shownIfEmpty->IsActive());
}

TEST_F(CellGridTest, MayShowWholeLinesOnly) {
  auto& area = Add<UIWidget>("area");
  // Two columns would need 210, so items 0 and 1 lie in different lines.
  area.SetSize({200, 600});
  area.node().AddComponent<WholeLines>();
  grid->fitTo = &area;
  grid->gap = 10;
  struct Case {
    float view;
    int items;
    float pitch;
  };
  // Lines normally lie 100 + 10 apart. Five lines of 120 make 600 for a view of 597, and six of
  // 108 make 648 for one of 645, so the gap grows or shrinks. Three items that fit, or a view
  // lower than one line, leave 110.
  const Case cases[] = {{597, 50, 120}, {645, 50, 108}, {600, 3, 110}, {60, 50, 110}};
  for (const Case& c : cases) {
    view.node().GetComponent<UIPanel>()->clipSize = Vec2{300, c.view};
    Fill(c.items, {.bResetPos = true});
    const auto height = [&](int item) { return OnRoot(*grid->GetItemObjectByDataIndex(item)).y; };
    EXPECT_ABOUT(height(0) - height(1), c.pitch) << "in a view of " << c.view;
  }
}

}  // namespace
}  // namespace game
