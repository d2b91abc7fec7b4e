/*
 * Checks the arithmetic that places the items of a grid, without any nodes or frames. Each test
 * fills a GridLines by hand, lets it place items or adapt its pitch to the room there is, and
 * compares the numbers. A pitch is the way from one cell to the next, gap included.
 */
#include "widgets/grid/grid_lines.h"

#include <gmock/gmock.h>

namespace game {
namespace {

TEST(GridLinesTest, PutsEachItemIntoItsLine) {
  const GridLines rows = {.items = 8, .perLine = 3, .pitch = {100, 50}};
  GridLines arabic = rows, columns = rows, stairs = rows;
  arabic.fromRight = columns.sideways = true;
  // Copied only now, after sideways has been set on columns.
  GridLines arabic_columns = columns;
  arabic_columns.fromRight = true;
  stairs.lineGap = 7;
  const struct {
    const GridLines& lines;
    int item;
    Vec2 place;
  } kCases[] = {{rows, 0, {0, 0}},
                {rows, 5, {200, -50}},
                {arabic, 0, {200, 0}},
                {arabic, 7, {100, -100}},
                {columns, 5, {100, -100}},
                {stairs, 6, {14, -100}},
                {arabic_columns, 7, {-200, -50}}};
  for (const auto& c : kCases) EXPECT_EQ(c.lines.PlaceOf(c.item), c.place) << c.item;
  EXPECT_EQ(rows.Length(), 150);
  EXPECT_EQ(columns.Length(), 300);
}

TEST(GridLinesTest, SharesABreadthAmongAsManyCellsAsFit) {
  const struct {
    float breadth, wanted;
    int perLine;
    float pitch;
  } kCases[] = {{320, 100, 3, 110}, {319, 100, 2, 164.5}, {50, 100, 1, 60}, {430, 0, 4, 110}};
  for (const auto& c : kCases) {
    GridLines lines = {.items = 9, .perLine = 4, .pitch = {100, 50}};
    lines.Fill(c.breadth, c.wanted, 10);
    EXPECT_EQ(lines.perLine, c.perLine) << c.breadth;
    EXPECT_EQ(lines.pitch, (Vec2{c.pitch, 60})) << c.breadth;
  }
}

TEST(GridLinesTest, GrowsIntoSpareRoomInNoMoreColumnsThanItNeeds) {
  GridLines lines = {.items = 6, .perLine = 4, .pitch = {90, 100}};
  // Six items need two lines with 3 columns as with 4, so the breadth of 360 is shared by 3. Each
  // line gets half of the spare 60.
  lines.Spread(60);
  EXPECT_EQ(lines.perLine, 3);
  EXPECT_EQ(lines.pitch, (Vec2{120, 130}));
  lines.Spread(900);
  EXPECT_EQ(lines.pitch.y, 195) << "by half at most";
}

TEST(GridLinesTest, WidensTheColumnsOfARowThatIsAllInSight) {
  // A third of 100 is less than the pitch of 40, which stays. A third of 200 is rounded down to
  // 66, and a third of 900 is capped at 90.
  for (const auto& [length, pitch] : {std::pair(100.0f, 40.0f), {200.0f, 66.0f}, {900.0f, 90.0f}}) {
    GridLines lines = {.items = 3, .pitch = {40, 100}, .sideways = true};
    lines.Widen(length, 90);
    EXPECT_EQ(lines.pitch, (Vec2{pitch, 100})) << length;
  }
}

}  // namespace
}  // namespace game
