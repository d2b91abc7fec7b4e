#pragma once

#include <span>
#include <vector>

#include "engine/base/math.h"

namespace game::battle {

// A region of the ground. All tests use x and z only.
struct PathPolygonAreaMark {
  std::vector<Vec3> vec3PointList;  // the first corner is repeated at the end

  static PathPolygonAreaMark FromCorners(std::vector<Vec3> corners);

  bool IsPointInside(Vec3 p) const;
  // Counts the edges that the segment crosses. Their indices replace the contents of `crossedEdges`.
  int32_t SegmentCross(Vec3 startPos, Vec3 targetPos, std::vector<int32_t>* crossedEdges = nullptr) const;
  // Whether the segments aa-bb and cc-dd cross. Ends count; parallel segments never cross.
  static bool intersect3(Vec3 aa, Vec3 bb, Vec3 cc, Vec3 dd);
};

// The even-odd test over a closed list of corners.
bool PolygonContains(std::span<const Vec3> closed_corners, Vec3 p);

}  // namespace game::battle
