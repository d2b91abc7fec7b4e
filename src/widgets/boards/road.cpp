/*
 * Samples the curve between two neighbouring marks as a chain of short lines, notes the length
 * reached at each joint, and looks the wanted distances up in that table. A bad index or a road
 * too short for both gaps gives no points.
 */
#include "widgets/boards/road.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game {

// The point at `t`, 0 to 1, of the way from `start` to `end` on a Catmull-Rom spline, as the map draws it.
static Vec3 OnSpline(Vec3 before, Vec3 start, Vec3 end, Vec3 after, float t) {
  // Twice the point, halved below: at t = 0 this is start * 2, at t = 1 it is end * 2.
  const Vec3 twice = start * 2 + (end - before) * t + (before * 2 - start * 5 + end * 4 - after) * (t * t) +
                     (start * 3 - before - end * 3 + after) * (t * t * t);
  return twice * 0.5f;
}

std::vector<Vec3> RoadPoints(std::span<const Vec3> marks, size_t to, int count, float clear) {
  if (to < 1 || to >= marks.size()) return {};
  // At either end of the route the missing neighbour is replaced by the end mark itself.
  const Vec3 before = marks[to > 1 ? to - 2 : 0], start = marks[to - 1], end = marks[to],
             after = marks[std::min(to + 1, marks.size() - 1)];
  // The road is measured in short straight pieces.
  constexpr size_t kPieces = 32;
  std::array<Vec3, kPieces + 1> line;
  std::array<float, kPieces + 1> reached{};
  for (size_t i = 0; i <= kPieces; ++i) {
    const float t = static_cast<float>(i) / kPieces;
    line[i] = OnSpline(before, start, end, after, t);
    if (i > 0) reached[i] = reached[i - 1] + std::hypot(line[i].x - line[i - 1].x, line[i].y - line[i - 1].y);
  }
  const float room = reached.back() - 2 * clear;
  if (room <= 0) return {};
  std::vector<Vec3> points;
  for (int point = 1; point <= count; ++point) {
    // A road of 100 with 10 clear and 3 points leaves a room of 80, so they lie at 30, 50 and 70.
    const float way = clear + room * static_cast<float>(point) / static_cast<float>(count + 1);
    // As long as `clear` is not negative, `way` is above 0, the length at the first joint. So
    // `next` is at least 1, and the piece that ends there has a length to divide by.
    const auto next = static_cast<size_t>(std::ranges::lower_bound(reached, way) - reached.begin());
    const float part = (way - reached[next - 1]) / (reached[next] - reached[next - 1]);
    points.push_back(line[next - 1] + (line[next] - line[next - 1]) * part);
  }
  return points;
}

}  // namespace game
