/*
 * Tests points and segments against outlines on the ground. Both kinds of test walk over pairs of
 * neighbouring corners, so they rely on the closing corner that `FromCorners` appends, without
 * which the last edge would be missed.
 */
#include "battle/sim/paths/polygon_area.h"

namespace game::battle {
namespace {

float Determinant(float a, float b, float c, float d) { return a * d - b * c; }

}  // namespace

bool PolygonContains(std::span<const Vec3> closed_corners, Vec3 p) {
  bool inside = false;
  for (size_t k = 1; k < closed_corners.size(); ++k) {
    const Vec3 a = closed_corners[k - 1], b = closed_corners[k];
    // An end at exactly `p.z` counts as below, so a corner shared by two edges is not counted
    // twice by mistake. Level edges are skipped too, which keeps the divisor below from being
    // zero.
    if ((a.z <= p.z) == (b.z <= p.z)) continue;
    // Counts the edges on the side of greater x. In a square from 0 to 4, the point (1, 2) has
    // just the edge at x = 4 there, and one flip means inside.
    if (p.x < b.x + (a.x - b.x) * (p.z - b.z) / (a.z - b.z)) inside = !inside;
  }
  return inside;
}

PathPolygonAreaMark PathPolygonAreaMark::FromCorners(std::vector<Vec3> corners) {
  if (!corners.empty()) corners.push_back(corners.front());
  return {std::move(corners)};
}

bool PathPolygonAreaMark::IsPointInside(Vec3 p) const { return PolygonContains(vec3PointList, p); }

int32_t PathPolygonAreaMark::SegmentCross(Vec3 startPos, Vec3 targetPos,
                                          std::vector<int32_t>* crossedEdges) const {
  if (crossedEdges) crossedEdges->clear();
  int32_t count = 0;
  for (size_t k = 0; k + 1 < vec3PointList.size(); ++k) {
    if (!intersect3(vec3PointList[k], vec3PointList[k + 1], startPos, targetPos)) continue;
    ++count;
    if (crossedEdges) crossedEdges->push_back(static_cast<int32_t>(k));
  }
  return count;
}

bool PathPolygonAreaMark::intersect3(Vec3 aa, Vec3 bb, Vec3 cc, Vec3 dd) {
  // Every monster near a post asks each tick, and most edges lie far from its segment.
  const bool apart =
      (std::max(aa.x, bb.x) < std::min(cc.x, dd.x)) | (std::min(aa.x, bb.x) > std::max(cc.x, dd.x)) |
      (std::max(aa.z, bb.z) < std::min(cc.z, dd.z)) | (std::min(aa.z, bb.z) > std::max(cc.z, dd.z));
  if (apart) return false;
  // Solves for the shares of both segments at which their lines meet. For (0, 0)-(4, 0) and (1,
  // -1)-(1, 3) `delta` is -16 and both shares are 0.25, so they cross.
  const float delta = Determinant(bb.x - aa.x, cc.x - dd.x, bb.z - aa.z, cc.z - dd.z);
  // Close to zero the lines are parallel or a segment has almost no length, so even overlapping
  // segments do not count as crossing.
  if (std::abs(static_cast<double>(delta)) <= 1e-6) return false;
  const float along_first = Determinant(cc.x - aa.x, cc.x - dd.x, cc.z - aa.z, cc.z - dd.z) * (1 / delta);
  if (along_first < 0 || along_first > 1) return false;
  const float along_second = Determinant(bb.x - aa.x, cc.x - aa.x, bb.z - aa.z, cc.z - aa.z) * (1 / delta);
  return along_second >= 0 && along_second <= 1;
}

}  // namespace game::battle
