#pragma once

#include <array>
#include <span>
#include <vector>

#include "battle/sim/paths/path_mark.h"
#include "engine/base/shared.h"

namespace game::battle {

// What came of the search for a hero's route.
enum class EmPathfindingError {
  success,
  failed_inaccessible,  // the target stands where no hero may walk
  failed_unsupported,   // the straight way leaves the walkable area more than once
  failed_outOfRoad,     // the target stands beside the road
};

// The roads and areas of one level.
class PathfindingCenter {
 public:
  // A path with fewer than two points is logged and left out.
  explicit PathfindingCenter(const Level& level);
  // Whether a fight can run here: it needs a path, a road area and a moveable area.
  bool IsComplete() const;

  std::span<const PathMark> pathMarks() const { return paths_; }
  Ptr<const PathMark> GetEnemyPathData(int32_t id) const;
  // The path that is closest to `pos` at `curDist` from its start; 0 without paths.
  int32_t GetClosestPathId(float curDist, Vec3 pos) const;

  bool IsPointInRoadArea(Vec3 point) const { return road_.IsPointInside(point); }
  bool IsCrossRoadEdge(Vec3 begin, Vec3 end) const;
  bool IsPointInMoveableArea(Vec3 point) const;
  bool IsPointInInaccessibleArea(Vec3 point) const;

  // The route of a melee hero from start to target. `outPath` is written only on success.
  EmPathfindingError CalculatePath(Vec3 startPos, Vec3 targetPos, std::vector<Vec3>& outPath);

 private:
  Ptr<const PathPolygonAreaMark> CrossInaccessibleArea(Vec3 startPos, Vec3 targetPos);
  void CaptureCorners(const PathPolygonAreaMark& area);
  void FindPathViaCrossedEdges(Vec3 startPos, Vec3 targetPos, const PathPolygonAreaMark& area,
                               std::vector<Vec3>& outPath);

  std::vector<PathMark> paths_;
  PathPolygonAreaMark road_;
  std::vector<PathPolygonAreaMark> moveable_, inaccessible_;
  mutable std::array<size_t, 16> last_crossed_{};  // edges of the road, by the way's end
  std::vector<int32_t> crossed_edges_;
  std::vector<Vec3> corners_;
};

}  // namespace game::battle
