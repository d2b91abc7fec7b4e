#pragma once

#include "battle/sim/actors/actor.h"
#include "battle/sim/paths/path_follower.h"

namespace game::battle {

// An actor from the monster table that follows a path.
class PathWalker : public ActorAIBase {
 public:
  using ActorAIBase::ActorAIBase;

  void InitPath(int32_t pathId, float pathDist, Vec3 pos);
  bool HasPath() const { return static_cast<bool>(pathFinding.myPathMark); }
  float RemainPathDistance() const;
  int32_t GetPercentDistance() const { return percent_; }
  int32_t GetDistanceOnPath(const ActorAIBase&) const override;

  Ptr<const MonsterTemplateVO> enemyTemp;
  KXPathfinding pathFinding;
  float curPathDistance = 0;  // the farthest reached

 protected:
  bool MoveOnPath();  // returns false beyond the path's end
  void BackToMyPath();
  void InitMyPositionFromPathFinding();

 private:
  int32_t PercentOfPath() const;
  void CheckMovePathPercent();

  int32_t percent_ = 0;
};

}  // namespace game::battle
