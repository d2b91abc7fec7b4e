/*
 * Builds a small scrolling grid for tests that derive from the fixture. The constructor makes a
 * clipped view, a grid inside it and one template cell, then lets a frame pass. A test calls Fill
 * to hand over the numbers from 0 to count - 1, moves the view with Scroll, and reads the result
 * through Shown and Below. Since an item's data equals its index, Shown tells directly which items
 * have cells.
 */
#pragma once

#include <gmock/gmock.h>

#include <numeric>

#include "engine/ui/panel.h"
#include "support/interface.h"
#include "widgets/grid/super_grid.h"

namespace game {

#define EXPECT_ABOUT(value, wanted) EXPECT_NEAR(value, wanted, 0.05f)

class TestCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    SetSelectedState(info->bSelectedState);
    if (rootGrid && tall) cellHeight = static_cast<float>(100 + 10 * nDataIndex);
  }
  void SetSelectedState(bool selected) override { marked = selected; }
  bool marked = false;
  // One flag for all cells, which outlives a single test, so a test that sets it has to clear it
  // again. While it is set, item 3 becomes 130 high.
  static inline bool tall = false;
};
inline const ComponentClass<TestCell> kCell;

// A view of 300 x 600 in the middle of the screen, with cells of 100 x 100.
class GridFixture : public testing::Test, protected Interface {
 protected:
  GridFixture() {
    UIPanel& panel = view.node().AddComponent<UIPanel>();
    panel.clipSize = Vec2{300, 600};
    view.node().AddComponent<UIScrollView>();
    // The centre of the first cell, half a cell in from the view's upper left corner at (-150,
    // 300).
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
    // Unscrolled, item 0 has its centre at 250 and its upper edge at 300, which gives 0. An item
    // without a cell gives -1.
    return found ? 300 - (OnRoot(*found).y + 50) : -1;
  }
  Vec3 OnRoot(const Component& shown) { return root.node().FromWorld(shown.node().WorldPosition()); }

  UIWidget& view = Add<UIWidget>("view");
  Ref<UISuperGrid> grid;
  Ref<TestCell> cell;
};

}  // namespace game
