/*
 * Tries the lists built on the super grid, the views and adapters that work with them, a strip
 * that loops, and the remembered order of goods. Make sets up a view, a grid and a template cell
 * for the types a test names. The test then fills the grid from that cell, drives it by calls,
 * touches and frames, and reads offsets and marks. A mark is read from the cells that exist at
 * that moment, so a selected item without a cell does not count.
 */
#include <gmock/gmock.h>

#include "engine/draw/particle_system.h"
#include "engine/ui/layout.h"
#include "engine/ui/panel.h"
#include "support/interface.h"
#include "support/log.h"
#include "widgets/grid/battle_pass_grid.h"
#include "widgets/grid/kept_places.h"
#include "widgets/waiting/grid_adapter.h"
#include "widgets/waiting/scroll_views.h"
#include "widgets/waiting/super_list.h"

namespace game {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

class MarkedItem : public UISuperListItemCtrl {
 public:
  void SetSelectedState(bool selected) override { marked = selected; }
  bool marked = false;
};
const ComponentClass<MarkedItem> kItem;

class ListsTest : public testing::Test, protected Interface {
 protected:
  // A view of 300 x 300 with cells of 100 x 100.
  template <class View, class Grid>
  Grid& Make(ScrollMovement movement = ScrollMovement::Vertical) {
    Node& node = NewNode("view");
    node.AddComponent<UIPanel>().clipSize = Vec2{300, 300};
    auto& view = node.AddComponent<View>();
    view.movement = movement;
    auto& grid = Add<Grid>("grid", &node, {-100, 100});
    auto& box = Add<UIWidget>("cell");
    box.SetSize({100, 100});
    item = &box.node().AddComponent<MarkedItem>();
    Frame();
    return grid;
  }
  // Gives the index of the marked cell, or -1 if there is none; with several marks the last one in
  // the list wins. The cast needs cells made from item, so it does not suit a grid filled from
  // another template.
  static int Marked(const UISuperGrid& grid) {
    int marked = -1;
    for (const auto& cell : grid.itemObjList()) {
      if (static_cast<MarkedItem&>(*cell).marked) marked = cell->nDataIndex;
    }
    return marked;
  }
  Ref<MarkedItem> item;
};

TEST_F(ListsTest, ItemsComeAndGoAndTheSelectionFollows) {
  auto& list = Make<UIScrollView, UISuperList>();
  list.InitList(item);
  list.CreateList(0);
  // Nothing can be selected in an empty list, which is told by -1. Otherwise an index past the end
  // is drawn back to the last item, as 50 is to 9 below.
  EXPECT_EQ(list.SelectItem(3), -1);
  list.CreateList(10);
  EXPECT_EQ(list.SelectItem(50), 9);
  EXPECT_EQ(Marked(list), 9);
  list.RemoveItem(0);
  // The same item is still selected, but one before it has gone, so its index fell from 9 to 8.
  EXPECT_EQ(Marked(list), 8);
  list.AddItem();
  EXPECT_EQ(list.infoCount(), 10);
  EXPECT_EQ(list.SelectItem(0), 0);
  list.RemoveItem(0);
  // Removing the selected item itself does not pass the selection on to its neighbour.
  EXPECT_EQ(Marked(list), -1);

  LoggedLines log;
  list.RemoveItem(9);
  // A negative index is refused with the same message as one past the end, and the count stays at
  // 9.
  list.RemoveItem(-1);
  EXPECT_THAT(log.Take(), ElementsAre("UISuperList:RemoveItem infoIndex(9) >= infoCount(9)",
                                      "UISuperList:RemoveItem infoIndex(-1) >= infoCount(9)"));
}

TEST_F(ListsTest, AViewGoesToTheCellsOfItsGrid) {
  auto& grid = Make<UIScrollViewEx, UISuperGrid>();
  // All twenty entries are copies of one pointer and share one info, so the selection has to be
  // told apart by index.
  const auto items = std::vector(20, MakeShared<UISuperListItemInfo>());
  grid.SetInfoList(items, item, {.varyH = true});
  auto& view = dynamic_cast<UIScrollViewEx&>(*grid.scrollview());
  const auto offset = [&] { return std::lround(grid.GetCurrentOffset()); };
  view.SelectItem(10);
  // The centre of item 10 lies at 1050, and half the view of 300 is taken off to bring it to the
  // middle.
  EXPECT_EQ(offset(), 1050 - 150);
  EXPECT_EQ(Marked(grid), 10);
  view.SelectItem(0);
  EXPECT_EQ(offset(), 0);
  view.SelectItem(99);
  // Item 99 becomes item 19, and the offset stops where the end of the list meets the end of the
  // view. In the same way item 0 stops at 0 instead of -100.
  EXPECT_EQ(offset(), 2000 - 300);
  EXPECT_EQ(Marked(grid), 19);
  view.MoveToFirst(true);
  Frames(60);
  EXPECT_EQ(offset(), 0);
}

TEST_F(ListsTest, ALevelSnapsToTheMark) {
  auto& grid = Make<UIScrollView, UISuperGridForBattlePass>(ScrollMovement::Horizontal);
  grid.isHorizontally = true;
  grid.IsScaleEffect = true;
  grid.scaleIntensity = 1;  // 0 shrinks all cells to nothing, which nobody can touch
  // The mark lies where the first cell starts, so an offset of 100 times the level puts that
  // level's cell onto it.
  grid.tarPos = &NewNode("mark", nullptr, {-100, 0});
  grid.SetInfoList(std::vector(50, MakeShared<UISuperListItemInfo>()), item);
  std::vector<int> beyond;
  grid.SetMoveingCallback(
      Callback<const std::vector<int>&>([&](const std::vector<int>& now) { beyond = now; }),
      root.node().ToWorld().Point({450, 0}));
  EXPECT_EQ(beyond.front(), 7);
  Down({0, 100});
  Frame();
  // Ten moves of 30 drag the strip by three cells, a frame apart. Then 200 frames let it come to
  // rest, and the level may end up higher than 3.
  for (int i = 1; i <= 10; ++i) {
    Move({-30.0f * static_cast<float>(i), 100});
    Frame();
  }
  Up({-300, 100});
  Frames(200);
  const int level = grid.selectedIndex();
  EXPECT_GT(level, 2);
  EXPECT_NEAR(grid.GetCurrentOffset(), 100 * level, 0.1);
  // The point at 450 stays where it is while the cells pass it, so the first index beyond it grows
  // by one for each level.
  EXPECT_EQ(beyond.front(), 7 + level);
}

TEST_F(ListsTest, AStripHasNoEnd) {
  Node& view = NewNode("view");
  view.AddComponent<UIPanel>().clipSize = Vec2{300, 300};
  auto& scroll = view.AddComponent<UIScrollView>();
  // The strip must be free to leave its bounds, as the test moves it 2000 each way and its items
  // take up only 600.
  scroll.restrictWithinPanel = false;
  Node& node = NewNode("strip", &view, {0, 100});
  auto& grid = node.AddComponent<UIGrid>();
  grid.arrangement = UIGrid::Arrangement::Vertical;
  grid.cellHeight = 100;
  auto& strip = node.AddComponent<LoopScrollView>();
  std::vector<Ref<Node>> items;
  for (int i = 0; i < 6; ++i) {
    auto& widget = Add<UIWidget>("", &node);
    widget.SetSize({100, 100});
    items.push_back(&widget.node());
  }
  strip.perfix = std::string("item");
  strip.SetItems(items);
  EXPECT_EQ(items[1]->Name(), "item_001");
  Frames(3);
  for (const float way : {20.0f, -20.0f}) {
    for (int i = 0; i < 100; ++i) {
      scroll.MoveRelative({0, way});
      Frame();
    }
    std::vector<float> places;
    for (const auto& item : items) places.push_back(item->Position().y);
    std::ranges::sort(places);
    // However often items were moved to the other end, they must still stand one cell apart, with
    // no gap and no two in one place.
    for (size_t i = 1; i < places.size(); ++i) EXPECT_FLOAT_EQ(places[i] - places[i - 1], 100);
    // The middle of the view as seen from the strip. At the start it is -100, so the view reaches
    // from -250 to 50 in the strip's coordinates.
    const float middle = -node.Position().y - view.Position().y;
    EXPECT_LT(places.front(), middle - 150);
    EXPECT_GT(places.back(), middle + 50);
  }
}

TEST_F(ListsTest, ASteppedMoveGoesItsWayAndNoFurther) {
  auto& list = Make<UIScrollView, UISuperList>();
  list.varySize = true;
  list.InitList(item);
  list.CreateList(20);
  // With varySize set, each of the twenty items has a cell of its own.
  EXPECT_EQ(list.itemObjList().size(), 20u);
  list.SetMoveSpeed(5);
  list.moveOffset = 50;
  list.isMoving = true;
  // A frame covers 20 at this speed, the third only the 10 that are left, and the fourth must add
  // nothing.
  for (const float offset : {20.0f, 40.0f, 50.0f, 50.0f}) {
    Frame();
    EXPECT_NEAR(list.GetCurrentOffset(), offset, 0.01);
  }
  EXPECT_FALSE(list.isMoving);
}

TEST_F(ListsTest, ParticlesInCellsAreClippedByTheView) {
  auto& list = Make<UIScrollView, UISuperList>();
  // Added to the template before the list makes its cells, so that they come with particles of
  // their own.
  item->node().AddComponent<ParticleSystem>();
  list.InitList(item);
  list.CreateList(20);
  Frame();
  EXPECT_EQ(list.itemObjList().back()->node().GetComponent<ParticleSystem>()->clip.region.Size(),
            Vec2(300, 300));
}

struct ChoiceScreen : Component {
  void OnChosen(UISuperGridItemCtrl* cell) { chosen.push_back(*cell->Data<int>()); }
  std::vector<int> chosen;
};
// OnChosen is registered with the class because the adapter is given only its name, as text.
const ComponentClass<ChoiceScreen, &ChoiceScreen::OnChosen> kChoiceScreen;

struct PlainMarkedItem : UISuperGridItemCtrl {
  // Takes the state from the info, so that a cell used again for another item does not keep its
  // old mark.
  void SetInfo() override { marked = info->bSelectedState; }
  void SetSelectedState(bool selected) override { marked = selected; }
  bool marked = false;
};

TEST_F(ListsTest, AnAdapterFindsItsSelectionInEachNewList) {
  auto& grid = Make<UIScrollView, UISuperGrid>();
  auto& box = Add<UIWidget>("plain", nullptr, {2000, 0});
  box.SetSize({100, 100});
  const Ref<PlainMarkedItem> cell = &box.node().AddComponent<PlainMarkedItem>();
  auto& screen = Add<ChoiceScreen>("screen");
  auto& adapter = screen.node().AddComponent<GridAdapter>();
  // The lists are made anew each time, so a selection can be found again only by comparing values.
  adapter.Init(grid, [](const CellData& a, const CellData& b) { return *a.As<int>() == *b.As<int>(); });
  const auto fill = [&](const std::vector<int>& ids) {
    adapter.SetInfoList(ids, cell, &screen.node(), "OnChosen");
    Frame();
    const auto marked = [](const auto& shown) { return shown.template As<PlainMarkedItem>()->marked; };
    // Exactly one cell is marked when there are items, and none when the list is empty.
    EXPECT_EQ(std::ranges::count_if(grid.itemObjList(), marked), !ids.empty());
  };
  fill({7, 8, 9});
  // Hits the second cell, which holds 8.
  Tap({-100, 0});
  fill({});
  fill({1, 2, 3, 4, 5, 6, 7, 9, 10, 11, 8});
  fill({3, 4});
  // The first list selects its first item, 7, and the tap 8. The empty list reports nothing and
  // does not lose the 8, which is found again at the end of the long list. The last list lacks it
  // and falls back on its first item, 3.
  EXPECT_THAT(screen.chosen, ElementsAre(7, 8, 8, 3));
}

TEST(KeptPlacesTest, WhatIsSoldOutMakesRoomOnceThePlayerComesBack) {
  KeptPlaces places;
  const auto show = [&](std::vector<int> goods) {
    places.Arrange(goods, std::identity());
    return goods;
  };
  EXPECT_THAT(show({3, 1, 2}), ElementsAre(3, 1, 2));
  EXPECT_THAT(show({}), IsEmpty());
  // The earlier order 3, 1, 2 holds although an empty list came in between, and the new 4 goes to
  // the end. Only Forget lets the order of the next list count.
  EXPECT_THAT(show({4, 1, 2, 3}), ElementsAre(3, 1, 2, 4));
  places.Forget();
  EXPECT_THAT(show({1, 2, 3}), ElementsAre(1, 2, 3));
}

}  // namespace
}  // namespace game
