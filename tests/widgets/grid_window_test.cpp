#include "widgets/grid/grid_window.h"

#include <gmock/gmock.h>

namespace game {
namespace {

// A window is given by its items, how many stand in a line, the way from line to line, and the length in
// sight.
TEST(GridWindowTest, HasCellsForWhatIsInSightAndTwoLinesMore) {
  struct Case {
    GridWindow window;
    int cells;
    float end;
  };
  const Case cases[] = {
      {{100, 1, 100, 600}, 8, 9400},   {{1000, 4, 200, 600}, 20, 49550}, {{7, 1, 100, 600}, 7, 100},
      {{0, 3, 100, 600}, 0, 0},        {{4, 2, 100, 150}, 4, 100},       {{6, 1, 100, 600}, 6, 0},
      {{500, 5, 0.001f, 600}, 500, 0},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(c.window.Cells(), c.cells) << c.window.items;
    EXPECT_FLOAT_EQ(c.window.End(), c.end) << c.window.items;
  }
}

TEST(GridWindowTest, FollowsTheOffsetByWholeLines) {
  struct Case {
    GridWindow window;
    int first;
    float offset;
    bool forward;
    int next;
  };
  const GridWindow list = {100, 1, 100, 600};   // 8 cells
  const GridWindow table = {100, 3, 100, 600};  // 24 cells
  const Case cases[] = {
      {list, 0, 149, true, 0},
      {list, 0, 150, true, 1},
      {list, 1, 120, true, 1},
      {list, 1, 151, false, 1},
      {list, 1, 150, false, 0},
      {list, 1, 5050, true, 50},  // a jump
      {list, 50, 0, false, 0},
      {list, 90, 9400, true, 92},
      {table, 0, 150, true, 3},
      // The last line is not full, so the window ends within a line and begins there, too.
      {table, 72, 9999, true, 76},
      {table, 76, 2600, false, 75},
      {table, 3, 0, false, 0},
  };
  for (const Case& c : cases) {
    EXPECT_EQ(c.window.FirstAfter(c.first, c.offset, c.forward), c.next) << c.first << " at " << c.offset;
  }
}

TEST(GridWindowTest, KeepsItsPlaceWhenTheListChanges) {
  const GridWindow grown = {200, 3, 100, 600}, shorter = {60, 3, 100, 600}, few = {5, 3, 100, 600};
  EXPECT_EQ(grown.FirstAmong(30, 1000), 30);
  // Begun within a line, the window goes back to its beginning and on to what is in sight.
  EXPECT_EQ(grown.FirstAmong(76, 2750), 81);
  EXPECT_EQ(shorter.FirstAmong(76, 2750), 36);
  EXPECT_EQ(few.FirstAmong(76, 2750), 0);
}

// Whatever moves in whatever order: each line in sight has cells, and they begin with a line unless the list
// ends with them.
TEST(GridWindowTest, AlwaysCoversWhatIsInSight) {
  for (const int perLine : {1, 3, 4}) {
    for (const float view : {90.0f, 600.0f, 655.0f}) {
      const GridWindow window = {101, perLine, 100, view};
      const int lines = (window.items + perLine - 1) / perLine;
      const float most = static_cast<float>(lines) * window.pitch - view;
      int first = 0;
      float last = 0;
      for (int i = 1; i < 3000; ++i) {
        const float offset = most * static_cast<float>(i * i % 997) / 996;
        first = window.FirstAfter(first, offset, offset > last);
        last = offset;
        ASSERT_LE(static_cast<float>(first / perLine) * 100, offset);
        const int end = first + window.Cells();
        ASSERT_TRUE(end == window.items || first % perLine == 0) << first;
        ASSERT_GE(end == window.items ? 1e9f : static_cast<float>(end / perLine) * 100, offset + view);
      }
    }
  }
}

TEST(GridWindowTest, ScrollsAPieceIntoSight) {
  struct Case {
    float start, offset, margin, way;
  };
  const Case cases[] = {
      {500, 100, 0, 0},   {0, 100, 0, -100},  {650, 100, 0, 50},
      {600, 100, 30, 30}, {650, 100, 30, 50},  // out of sight, the margin does not count
  };
  for (const Case& c : cases) EXPECT_EQ(WayIntoView(c.start, 100, c.offset, 600, c.margin), c.way) << c.start;
}

}  // namespace
}  // namespace game
