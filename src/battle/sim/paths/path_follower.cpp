/*
 * Moves a unit along a `PathMark` by stepping straight at an aim that is pushed ahead along the
 * curve. `SetPath` has to come first, since the other methods read the road through `myPathMark`.
 * `MoveOnPath` then advances distance and position together, while `MoveToEndPortal` replaces it
 * for the crossing of a portal.
 */
#include "battle/sim/paths/path_follower.h"

namespace game::battle {
namespace {

// Longer steps are cut to this: at speed 3, a step of one second moves the unit 0.6, not 3.
constexpr float kMaxStepSeconds = 0.2f;

}  // namespace

void KXPathfinding::SetPath(const PathfindingCenter& center, int32_t pathId, float pathDist, Vec3 curPos) {
  isPortalPassed = false;
  myPathMark = center.GetEnemyPathData(pathId);
  if (!myPathMark) {
    LogError("Path Id = ", pathId, " is not exited");
    if (!center.pathMarks().empty()) myPathMark = &center.pathMarks().front();
  }
  pathLength = myPathMark->pathLength;
  pathFindingId = myPathMark->id;
  // A distance of 0 means a start at the first road point, and `curPos` is then ignored.
  if (pathDist != 0) return JoinPath(pathDist, curPos);
  myDistance = 0;
  myPosition = myPathMark->roadPoints.front();
  AimAt(1);
}

void KXPathfinding::AimAt(float distance) {
  nextDistance = distance;
  nextPosition = PointOnPath(distance);
}

void KXPathfinding::JoinPath(float pathDist, Vec3 curPos) {
  int32_t next = 0;
  myDistance = myPathMark->GetMyPathDistance(pathDist, curPos, next);
  myPosition = curPos;
  ReadRoadPoint(next, nextPosition, nextDistance);
}

void KXPathfinding::BackToPath(Vec3 curPos, float curDistance) {
  AimAt(myPathMark->GetClosestPathPoint(curPos, curDistance));
  // Set back by the gap to the aim, so that both run out together: an aim at 12 that is 3 away
  // gives 9.
  myDistance = nextDistance - Distance(curPos, nextPosition);
  myPosition = curPos;
}

void KXPathfinding::MoveOnPath(float speed, float seconds) {
  const float step = std::min(seconds, kMaxStepSeconds) * speed;
  myDistance += step;
  myPosition = MoveTowards(myPosition, nextPosition, step);
  // The next aim is set before this one is reached, so that no step ends early.
  if (nextDistance - myDistance < step) AimAt(myDistance + 2 * step);
}

// The unit heads straight for the exit and keeps its old `myDistance` until it arrives, so
// `IsInPortal` holds during the crossing.
bool KXPathfinding::MoveToEndPortal(float speed, float seconds) {
  const float step = std::min(seconds, kMaxStepSeconds) * speed;
  if (speed != 0 && step < Distance(myPosition, myPathMark->endPosVec3)) {
    myPosition = MoveTowards(myPosition, myPathMark->endPosVec3, step);
    return false;
  }
  myDistance = myPathMark->portal.value().endDistance;
  myPosition = PointOnPath(myDistance);
  AimAt(myDistance + 1);
  // The end distance itself still counts as inside the portal, so without this flag the unit would
  // enter it again at once.
  isPortalPassed = true;
  return true;
}

void KXPathfinding::ReadRoadPoint(int32_t index, Vec3& posVec3, float& posDist) const {
  posDist = -1;
  if (index < 1 || index > std::ssize(myPathMark->roadPoints)) return;
  posVec3 = myPathMark->pathPointList[index];
  posDist = myPathMark->pathLengthList[index];
}

}  // namespace game::battle
