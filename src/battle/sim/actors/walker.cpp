/*
 * Keeps an actor's position and its progress along a path in step. The path follower does the
 * moving; the results are copied into position and curPathDistance, and each gain is turned into
 * whole percents that may start skills.
 */
#include "battle/sim/actors/walker.h"

#include "battle/sim/skills/skill_enums.h"
#include "battle/sim/world.h"

namespace game::battle {

void PathWalker::InitPath(int32_t pathId, float pathDist, Vec3 pos) {
  pathFinding.SetPath(*world.paths, pathId, pathDist, pos);
  InitMyPositionFromPathFinding();
}

void PathWalker::InitMyPositionFromPathFinding() {
  position = pathFinding.myPosition;
  curPathDistance = pathFinding.myDistance;
  LookTo(pathFinding.nextPosition);
  // Starts from the percent already reached, so an actor set down halfway offers no skills for the
  // first half.
  percent_ = PercentOfPath();
}

float PathWalker::RemainPathDistance() const {
  // Without a path the distance is the largest there is, so such an actor never counts as nearer
  // the end than one on a path.
  return HasPath() ? pathFinding.pathLength - curPathDistance : std::numeric_limits<float>::max();
}

int32_t PathWalker::GetDistanceOnPath(const ActorAIBase&) const {
  return HasPath() ? TruncTo<int32_t>(RemainPathDistance()) : 0;
}

int32_t PathWalker::PercentOfPath() const {
  if (pathFinding.pathLength <= 0) return 100;
  return std::clamp(TruncTo<int32_t>(curPathDistance * 100 / pathFinding.pathLength), 0, 100);
}

void PathWalker::CheckMovePathPercent() {
  // Going from 10 to 13 percent offers 11, 12 and 13 in turn. If 11 starts a skill, 12 and 13 are
  // dropped.
  const int32_t reached = PercentOfPath();
  // Every percent passed may start a skill, but one skill at a time is enough.
  while (percent_ < reached && !Offer(SkillTriggerConditions::OnPathPercent, ++percent_)) {
  }
  percent_ = PercentOfPath();  // a skill may have moved it to another path
}

bool PathWalker::MoveOnPath() {
  if (pathFinding.pathLength <= 0) return false;
  pathFinding.MoveOnPath(std::max(actorInfo.moveSpeed, 0.0f), kTickSeconds);
  position = pathFinding.myPosition;
  // Progress never falls here, even if the follower is behind the farthest point.
  curPathDistance = std::max(curPathDistance, pathFinding.myDistance);
  LookTo(pathFinding.nextPosition);
  CheckMovePathPercent();
  // Standing exactly at the end still counts as on the path.
  return curPathDistance <= pathFinding.pathLength;
}

void PathWalker::BackToMyPath() {
  pathFinding.BackToPath(position, curPathDistance);
  curPathDistance = std::max(curPathDistance, pathFinding.myDistance);
  CheckMovePathPercent();
}

}  // namespace game::battle
