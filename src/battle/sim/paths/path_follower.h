#pragma once

#include "battle/sim/paths/pathfinding_center.h"

namespace game::battle {

// Walks one unit along a path by chasing a point about two steps ahead. The owner copies `myPosition`.
class KXPathfinding {
 public:
  // An unknown id is logged and replaced by the level's first path. Throws when the level has no path.
  void SetPath(const PathfindingCenter& center, int32_t pathId, float pathDist, Vec3 curPos);
  // For a unit that appears on the way, `pathDist` from the start: it heads for the next road point.
  void JoinPath(float pathDist, Vec3 curPos);
  // For one that has left the road: it heads for the point at which it rejoins the road.
  void BackToPath(Vec3 curPos, float curDistance);
  void MoveOnPath(float speed, float seconds);
  // Returns true once the unit has come out; the owner then shows the exit's effect. Speed 0 crosses at once.
  bool MoveToEndPortal(float speed, float seconds);

  Vec3 PointOnPath(float passedDistance) const { return myPathMark->InterpPathByDistance(passedDistance); }
  bool IsInPortal() const { return !isPortalPassed && myPathMark->IsInPortal(myDistance); }
  bool IsPointInPathArea(Vec3 point) const { return myPathMark->polygonArea.IsPointInside(point); }
  // Road point `index`, counted from 1. Outside the road `posDist` becomes -1 and `posVec3` stays.
  void ReadRoadPoint(int32_t index, Vec3& posVec3, float& posDist) const;

  int32_t pathFindingId = -1;
  Ptr<const PathMark> myPathMark;
  float pathLength = 0;
  float myDistance = 0, nextDistance = 0;  // along the road: of the unit, and of the point that it chases
  Vec3 myPosition, nextPosition;
  bool isPortalPassed = false;

 private:
  void AimAt(float distance);
};

}  // namespace game::battle
