#include "widgets/grid/super_grid.h"

#include <gmock/gmock.h>

#include <numeric>
#include <optional>

#include "engine/ui/drag_drop.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/toggle.h"
#include "framework/anim/anim_center.h"
#include "net/net_service.h"
#include "support/allocations.h"
#include "support/interface.h"
#include "support/log.h"
#include "widgets/grid/cell_entrance.h"
#include "widgets/grid/whole_lines.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

#define EXPECT_ABOUT(value, wanted) EXPECT_NEAR(value, wanted, 0.05f)

struct Mail : Record {
  explicit Mail(std::string title) : title(std::move(title)) {}
  std::string title;
};

class TestCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    SetSelectedState(info->bSelectedState);
    if (rootGrid && tall) cellHeight = static_cast<float>(100 + 10 * nDataIndex);
  }
  void SetSelectedState(bool selected) override { marked = selected; }
  bool marked = false;
  static inline bool tall = false;
};
const ComponentClass<TestCell> kCell;

class Listener : public Component {
 public:
  void OnItemClick(Ref<TestCell> cell) { clicked.push_back(cell->nDataIndex); }
  std::vector<int> clicked;
};
const ComponentClass<Listener, &Listener::OnItemClick> kListener;

// A view of 300 x 600 in the middle of the screen, with cells of 100 x 100.
class SuperGridTest : public testing::Test, protected Interface {
 protected:
  SuperGridTest() {
    UIPanel& panel = view.node().AddComponent<UIPanel>();
    panel.clipSize = Vec2{300, 600};
    view.node().AddComponent<UIScrollView>();
    grid = &Add<UISuperGrid>("grid", &view.node(), {-100, 250});
    auto& box = Add<UIWidget>("cell");
    box.SetSize({100, 100});
    cell = &box.node().AddComponent<TestCell>();
    Frame();
  }

  void Fill(int count, GridUpdate how = {}) {
    std::vector<int> items(static_cast<size_t>(count));
    std::iota(items.begin(), items.end(), 0);
    grid->SetInfoList(items, cell, how);
  }
  UIScrollView& View() { return *view.node().GetComponent<UIScrollView>(); }
  void Scroll(float way) { View().MoveRelative({0, way}); }
  std::vector<int> Shown() {
    std::vector<int> items;
    for (const auto& shown : grid->itemObjList()) items.push_back(*shown->Data<int>());
    return items;
  }
  // Where the upper edge of an item lies below that of the view.
  float Below(int item) {
    const auto found = grid->GetItemObjectByDataIndex(item);
    return found ? 300 - (OnRoot(*found).y + 50) : -1;
  }
  Vec3 OnRoot(const Component& shown) { return root.node().FromWorld(shown.node().WorldPosition()); }

  UIWidget& view = Add<UIWidget>("view");
  Ref<UISuperGrid> grid;
  Ref<TestCell> cell;
};

TEST_F(SuperGridTest, GivesItsCellsTheNextItems) {
  std::vector<int> fresh;
  grid->onShowItem = Callback<int>([&](int item) { fresh.push_back(item); });
  Fill(10000);
  EXPECT_THAT(Shown(), ElementsAre(0, 1, 2, 3, 4, 5, 6, 7));
  EXPECT_THAT(std::exchange(fresh, {}), ElementsAre(7));
  const auto top = grid->itemObjList().front();
  EXPECT_ABOUT(Below(0), 0);

  Scroll(150);
  EXPECT_THAT(Shown(), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8));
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
  EXPECT_ABOUT(offset, 3400 - 600);

  Fill(200);
  EXPECT_ABOUT(grid->GetCurrentOffset(), offset);
  EXPECT_EQ(Shown().front() % 3, 0);
  Scroll(-100000);
  EXPECT_EQ(Shown().front(), 0);

  // A shorter list is never scrolled out of sight.
  View().ResetPosition();
  Scroll(5000);
  Fill(30);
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
  for (const auto& shown : grid->itemObjList()) EXPECT_FALSE(static_cast<TestCell&>(*shown).marked);
  Scroll(-1000);
  EXPECT_TRUE(static_cast<TestCell&>(*grid->GetItemObjectByDataIndex(2)).marked);

  grid->SelectItem(50);
  EXPECT_ABOUT(Below(50), 500);
  Scroll(-1000);
  const float seen = grid->GetCurrentOffset();
  Fill(100);
  grid->SelectItem(50);
  EXPECT_ABOUT(grid->GetCurrentOffset(), seen) << "the player has scrolled away from it";
  grid->SelectItem(99, {.bcenter = true});
  EXPECT_ABOUT(Below(99), 500);
  grid->SelectItem(40, {.beSelect = false, .inTime = 0.5f});
  EXPECT_EQ(grid->selectedIndex(), 99);
  Frames(32);
  EXPECT_ABOUT(Below(40), 0);

  LoggedLines log;
  grid->SelectItem(-1);
  grid->SelectItem(100);
  EXPECT_THAT(log.Take(), ElementsAre("SelectItem(-1) failed, out of range 0-100",
                                      "SelectItem(100) failed, out of range 0-100"));
  Fill(100);
  EXPECT_FALSE(grid->itemInfoList()[99].bSelectedState);
  grid->SelectItem(1);
  Fill(50, {.bResetPos = true});
  EXPECT_EQ(grid->selectedIndex(), -1) << "in a new list nobody has chosen yet";
}

TEST_F(SuperGridTest, ScrollsSideways) {
  grid->isHorizontally = true;
  View().movement = ScrollMovement::Horizontal;
  Fill(100);
  View().MoveRelative({-1000, 0});
  EXPECT_ABOUT(grid->GetCurrentOffset(), 1000);
  EXPECT_THAT(Shown(), ElementsAre(9, 10, 11, 12, 13));
  grid->SelectItem(50);
  EXPECT_ABOUT(grid->GetCurrentOffset(), 5100 - 300);
  grid->SelectItem(3);
  EXPECT_ABOUT(grid->GetCurrentOffset(), 300);
}

TEST_F(SuperGridTest, OnlyWhatFitsIsCentred) {
  grid->isHorizontally = true;
  View().movement = ScrollMovement::Horizontal;
  View().contentPivot = Pivot::Top;
  Fill(2);
  EXPECT_ABOUT(grid->GetCurrentOffset(), -50);
  view.node().GetComponent<UIPanel>()->clipSize = Vec2{500, 600};
  Fill(2);
  EXPECT_ABOUT(grid->GetCurrentOffset(), -150);
  Fill(9, {.bResetPos = true});
  EXPECT_ABOUT(grid->GetCurrentOffset(), 0);
}

TEST_F(SuperGridTest, StacksCellsThatSetTheirOwnSizes) {
  TestCell::tall = true;
  Fill(20, {.varyH = true});
  TestCell::tall = false;
  EXPECT_EQ(Shown().size(), 20u);
  EXPECT_ABOUT(Below(3), 100 + 110 + 120);
  grid->SelectItem(19);
  EXPECT_ABOUT(grid->GetCurrentOffset(), 2000 + 1900 - 600);
}

TEST_F(SuperGridTest, TellsWhoeverAsksOfTaps) {
  auto& screen = Add<Listener>("screen");
  std::vector<int> tapped;
  const Callback<UISuperGridItemCtrl&> note(
      &screen, [&](UISuperGridItemCtrl& it) { tapped.push_back(it.nDataIndex); });
  grid->SetCallBackFunction(&screen.node(), "OnItemClick");
  grid->SetItemCallbackAction(note);
  Fill(100);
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

TEST_F(SuperGridTest, MayBeFilledAnewByATap) {
  std::vector<int> tapped;
  std::function<void(int)> fill = [&](int count) {
    Fill(count);
    const std::vector<int> mine = {count, count, count};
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

TEST_F(SuperGridTest, AFingerNeverTapsAnotherItemThanItCameDownOn) {
  const auto a = MakeShared<Mail>("a"), b = MakeShared<Mail>("b"), c = MakeShared<Mail>("c");
  std::string tapped;
  grid->SetItemCallbackAction({&*grid, [&](UISuperGridItemCtrl& it) { tapped += it.Data<Mail>()->title; }});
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
  EXPECT_EQ(tap_second({a, b}, {MakeShared<Mail>("a"), MakeShared<Mail>("b")}), "b")
      << "the list is made anew";
}

TEST_F(SuperGridTest, ScrollsUnderAFingerOnWhateverIsInACell) {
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

TEST_F(SuperGridTest, ADraggedCellComesBackToItsItem) {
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
  EXPECT_ABOUT(Below(dragged->nDataIndex), 100 * dragged->nDataIndex - 1000);
}

TEST_F(SuperGridTest, AShorterListStaysInSightWhateverMovesIt) {
  Fill(100);
  Scroll(5000);
  Down({-100, 0});
  Frame();
  Fill(10);
  Up({-100, 0});
  Frames(60);
  EXPECT_NEAR(grid->GetCurrentOffset(), 1000 - 600, 0.2);

  Fill(100);
  grid->SelectItem(80, {.inTime = 0.5f});
  Frame();
  Fill(10);
  Frames(60);
  EXPECT_NEAR(grid->GetCurrentOffset(), 1000 - 600, 0.2);
}

TEST_F(SuperGridTest, HoldsRecordsRowsAndNothing) {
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

  static const Mail row("of a table");
  grid->SetInfoList(std::vector<const std::string*>{&row.title}, cell);
  EXPECT_EQ(*grid->itemObjList()[0]->Data<std::string>(), "of a table");
  grid->SetInfoList(Shared<List<Shared<Mail>>>(), cell);
  EXPECT_THAT(grid->itemObjList(), IsEmpty());

  cell->Show(MakeShared<Mail>("my own row"));
  EXPECT_EQ(cell->Data<Mail>()->title, "my own row");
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
}

TEST_F(SuperGridTest, FollowsTheSizeOfItsView) {
  Fill(100);
  const auto panel = view.node().GetComponent<UIPanel>();
  panel->clipSize = Vec2{300, 1200};
  Frame();
  EXPECT_EQ(Shown().size(), 14u);

  grid->scrollview()->MoveRelative({0, 250, 0});
  for (const float height : {500.0f, 800.0f}) {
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
  EXPECT_EQ(loose.itemObjList().size(), 50u);
}

TEST_F(SuperGridTest, ItsCellsPopUpWhenTheListAppearsOrBeginsAnew) {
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
  token = nullptr;
  EXPECT_GT(drag(), 100);
}

TEST_F(SuperGridTest, FitsItsColumnsToItsWidthAndSaysWhenItIsEmpty) {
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
  session.reset();
  Frame();
  EXPECT_TRUE(grid->shownIfEmpty->IsActive());
}

TEST_F(SuperGridTest, TellsWhetherLinesFollow) {
  grid->shownIfMore = &NewNode("arrow");
  const struct {
    int items;
    float scrolled;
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

TEST_F(SuperGridTest, MayShowWholeLinesOnly) {
  auto& area = Add<UIWidget>("area");
  area.SetSize({200, 600});
  area.node().AddComponent<WholeLines>();
  grid->fitTo = &area;
  grid->gap = 10;
  struct Case {
    float view;
    int items;
    float pitch;
  };
  const Case cases[] = {{600, 50, 120}, {648, 50, 108}, {600, 3, 110}, {60, 50, 110}};
  for (const Case& c : cases) {
    view.node().GetComponent<UIPanel>()->clipSize = Vec2{300, c.view};
    Fill(c.items, {.bResetPos = true});
    const auto height = [&](int item) { return OnRoot(*grid->GetItemObjectByDataIndex(item)).y; };
    EXPECT_ABOUT(height(0) - height(1), c.pitch) << "in a view of " << c.view;
  }
}

}  // namespace
}  // namespace game
