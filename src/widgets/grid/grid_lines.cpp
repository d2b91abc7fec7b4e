/*
 * Works out the places of a list's items from the pitch and the number per line, which Fill, Widen
 * and Spread adjust and so must do before PlaceOf is asked.
 */
#include "widgets/grid/grid_lines.h"

#include <algorithm>
#include <cmath>

namespace game {

Vec2 GridLines::PlaceOf(int item, float along) const {
  const int line = item / perLine, place = item % perLine;
  const float shift = lineGap * static_cast<float>(line);
  const float step = Across(pitch);
  const Vec2 on = WayOn(along);
  return on + (sideways
                   ? Vec2{0, shift - step * static_cast<float>(place)}
                   : Vec2{step * static_cast<float>(fromRight ? perLine - 1 - place : place) + shift, 0});
}

void GridLines::Fill(float breadth, float wanted, float gap) {
  // Cells have one gap fewer than their number, so the breadth gets one more: 320 with 100 wanted
  // and a gap of 10 is 330 / 110 = 3.
  if (wanted > 0) perLine = std::max(1, TruncTo<int>((breadth + gap) / (wanted + gap)));
  pitch = SizeOf(Along(pitch) + gap, (breadth + gap) / static_cast<float>(perLine));
}

void GridLines::Widen(float length, float most) {
  if (items > 0)
    pitch.x = std::max(pitch.x, std::min(std::floor(length / static_cast<float>(Count())), most));
}

// Needs at least one item, as it divides by the lines. Four items at three per line stay two
// lines, now of two columns, each 1.5 times as wide.
void GridLines::Spread(float room) {
  constexpr float kMostGrowth = 0.5f;
  const int lines = Count();
  const int columns = (items + lines - 1) / lines;
  pitch.x *= static_cast<float>(perLine) / static_cast<float>(columns);
  pitch.y += std::floor(std::min(room / static_cast<float>(lines), pitch.y * kMostGrowth));
  perLine = columns;
}

}  // namespace game
