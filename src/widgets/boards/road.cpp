#include "widgets/boards/road.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace game {

std::vector<Vec3> RoadPoints(std::span<const Vec3> marks, size_t to, int count, float clear) {
  if (to < 1 || to >= marks.size()) return {};
  const Vec3 a = marks[to > 1 ? to - 2 : 0], b = marks[to - 1], c = marks[to],
             d = marks[std::min(to + 1, marks.size() - 1)];
  // The same Catmull-Rom spline that the map's art draws, measured in short pieces.
  constexpr size_t kPieces = 32;
  std::array<Vec3, kPieces + 1> line;
  std::array<float, kPieces + 1> reached{};
  for (size_t i = 0; i <= kPieces; ++i) {
    const float t = static_cast<float>(i) / kPieces;
    line[i] = (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
               (b * 3 - a - c * 3 + d) * (t * t * t)) *
              0.5f;
    if (i > 0) reached[i] = reached[i - 1] + std::hypot(line[i].x - line[i - 1].x, line[i].y - line[i - 1].y);
  }
  const float room = reached.back() - 2 * clear;
  if (room <= 0) return {};
  std::vector<Vec3> points;
  for (int point = 1; point <= count; ++point) {
    const float way = clear + room * static_cast<float>(point) / static_cast<float>(count + 1);
    const auto end = static_cast<size_t>(std::ranges::lower_bound(reached, way) - reached.begin());
    const float part = (way - reached[end - 1]) / (reached[end] - reached[end - 1]);
    points.push_back(line[end - 1] + (line[end] - line[end - 1]) * part);
  }
  return points;
}

}  // namespace game
