#pragma once

#include <vector>

#include "battle/sim/level.h"
#include "battle/sim/paths/polygon_area.h"

namespace game::battle {

// A road: a Catmull-Rom curve through its points, addressed by the distance from its start.
class PathMark {
 public:
  // Needs two road points or more.
  explicit PathMark(const LevelPath& path);

  int32_t id;
  std::vector<Vec3> roadPoints;
  PathPolygonAreaMark polygonArea;

  // Entries 1 to n belong to the road points, 0 and n + 1 to the phantom ends.
  std::vector<Vec3> pathPointList;
  std::vector<float> pathLengthList;
  float pathLength = 0;

  std::optional<LevelPortal> portal;
  Vec3 startPosVec3, endPosVec3;  // the portal's entry and exit

  Vec3 InterpPath(float t) const;  // from 0 at the start to 1 at the end, each leg taking the same share
  // The point at this distance from the start. Beyond either end the road continues straight.
  Vec3 InterpPathByDistance(float dist) const;
  int32_t GetNextPathPoint(float curDist) const;
  // How far along the road a unit at `curPos` is, measured from the next point. Also returns that point.
  float GetMyPathDistance(float curDist, Vec3 curPos, int32_t& nextPoint) const;
  float SquaredDistanceTo(float curDist, Vec3 pos) const;  // from the legs of the road around `curDist`
  // The distance at which a unit that left the road near `curDist` rejoins it.
  float GetClosestPathPoint(Vec3 curPos, float curDist) const;
  static float PointSegmentDist(Vec3 p, Vec3 p1, Vec3 p2);  // squared, in the ground plane

  bool IsInPortal(float dist) const {
    return portal && dist >= portal->startDistance && dist <= portal->endDistance;
  }

  // The ribbon of the visible road: a left and a right vertex at the start and after every block.
  std::vector<Vec3> CreateMeshVertices(float roadWith, float roadBlockLength) const;

 private:
  int32_t PointCount() const { return static_cast<int32_t>(roadPoints.size()); }
  void PathControlPointGenerator();  // fills `pathPointList`
  float PathLength();                // fills `pathLengthList`, and returns the whole length
  void GeneratePolygon(float pathWidth);
  Vec3 PointOnSegment(int32_t first_control_point, float u) const;
};

}  // namespace game::battle
