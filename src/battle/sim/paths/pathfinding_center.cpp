/*
 * Holds the roads and areas of a level, tells which of them a point or a way touches, and plans
 * the route of a hero. `CalculatePath` tests the straight way first, and if an outline blocks it,
 * leads the hero around along that outline's corners. Its steps pass data through `crossed_edges_`
 * and `corners_`: `SegmentCross` fills the first, `CaptureCorners` reads it and fills the second,
 * and `FindPathViaCrossedEdges` trims that. `IsCrossRoadEdge` writes to its cache although it is
 * const, so calls on one object must not run at the same time.
 */
#include "battle/sim/paths/pathfinding_center.h"

#include <bit>

namespace game::battle {
namespace {

bool IsInsideAny(std::span<const PathPolygonAreaMark> areas, Vec3 point) {
  return std::any_of(areas.begin(), areas.end(), [&](const auto& area) { return area.IsPointInside(point); });
}

bool CrossesChain(std::span<const Vec3> chain, Vec3 from, Vec3 to) {
  for (size_t k = 1; k < chain.size(); ++k) {
    if (PathPolygonAreaMark::intersect3(chain[k - 1], chain[k], from, to)) return true;
  }
  return false;
}

}  // namespace

PathfindingCenter::PathfindingCenter(const Level& level) {
  for (const LevelPath& path : level.paths) {
    if (path.roadPoints.size() >= 2) {
      paths_.emplace_back(path);
    } else {
      LogError("Path ", path.id, " has fewer than two points");
    }
  }
  for (const LevelArea& area : level.areas) {
    const auto polygon = PathPolygonAreaMark::FromCorners(area.corners);
    // The first road area with corners is the one that counts, and later ones are ignored.
    if (area.areaType == EmPolygonAreaType::road && road_.vec3PointList.empty()) road_ = polygon;
    if (area.areaType == EmPolygonAreaType::moveable) moveable_.push_back(polygon);
    if (area.areaType == EmPolygonAreaType::inaccessible) inaccessible_.push_back(polygon);
    // A straight way crosses each edge at most once, and a captured side is never longer than the
    // closed outline, so neither list has to grow during a search.
    crossed_edges_.reserve(area.corners.size());
    corners_.reserve(area.corners.size() + 2);
  }
}

bool PathfindingCenter::IsComplete() const {
  return !paths_.empty() && !road_.vec3PointList.empty() && !moveable_.empty();
}

// The pointer leads into `paths_`, which is filled in the constructor alone, so it holds as long
// as this object stays in place. Of paths with the same id the first is found, and an unknown id
// gives null.
Ptr<const PathMark> PathfindingCenter::GetEnemyPathData(int32_t id) const {
  for (const PathMark& path : paths_) {
    if (path.id == id) return &path;
  }
  return nullptr;
}

int32_t PathfindingCenter::GetClosestPathId(float curDist, Vec3 pos) const {
  int32_t id = 0;
  float best = std::numeric_limits<float>::max();
  for (const PathMark& path : paths_) {
    const float distance = path.SquaredDistanceTo(curDist, pos);
    // On a tie the path that comes first in the level wins.
    if (distance >= best) continue;
    best = distance;
    id = path.id;
  }
  return id;
}

// Many monsters ask for the way to one hero, and most of their ways cross the same edge or one near it.
bool PathfindingCenter::IsCrossRoadEdge(Vec3 begin, Vec3 end) const {
  const std::vector<Vec3>& chain = road_.vec3PointList;
  if (chain.size() < 2) return false;
  const size_t edges = chain.size() - 1;
  const uint32_t hash = (std::bit_cast<uint32_t>(end.x) ^ std::bit_cast<uint32_t>(end.z)) * 0x9E3779B1u;
  // The top four bits pick one of the 16 slots, so ways with the same end share one. Two ends that
  // fall into the same slot cost time but never change the answer, as the slot is just where the
  // search begins.
  size_t& last = last_crossed_[hash >> 28];
  // Searches outwards in both directions around the ring. With 5 edges and `last` = 1 it tries 1,
  // then 2 and 0, then 3 and 4, so no edge is missed.
  for (size_t step = 0; 2 * step <= edges; ++step) {
    for (const size_t edge : {(last + step) % edges, (last + edges - step) % edges}) {
      if (!PathPolygonAreaMark::intersect3(chain[edge], chain[edge + 1], begin, end)) continue;
      last = edge;
      return true;
    }
  }
  return false;
}

bool PathfindingCenter::IsPointInMoveableArea(Vec3 point) const { return IsInsideAny(moveable_, point); }

bool PathfindingCenter::IsPointInInaccessibleArea(Vec3 point) const {
  return IsInsideAny(inaccessible_, point);
}

Ptr<const PathPolygonAreaMark> PathfindingCenter::CrossInaccessibleArea(Vec3 startPos, Vec3 targetPos) {
  for (const PathPolygonAreaMark& area : inaccessible_) {
    // The list is cleared for each area, so on return it holds the edges of the area returned.
    if (area.SegmentCross(startPos, targetPos, &crossed_edges_) > 0) return &area;
  }
  return nullptr;
}

EmPathfindingError PathfindingCenter::CalculatePath(Vec3 startPos, Vec3 targetPos,
                                                    std::vector<Vec3>& outPath) {
  using enum EmPathfindingError;
  if (!IsPointInRoadArea(targetPos) || moveable_.empty()) return failed_outOfRoad;
  const int32_t crossings = moveable_.front().SegmentCross(startPos, targetPos, &crossed_edges_);
  if (crossings >= 3) return failed_unsupported;
  // One crossing means that start and target lie on different sides of the walkable area's
  // outline.
  if (crossings == 1 || IsPointInInaccessibleArea(targetPos)) return failed_inaccessible;

  // With two crossings `crossed_edges_` already describes the walkable area, and a call of
  // `CrossInaccessibleArea` would overwrite it.
  const auto obstacle = crossings == 2 ? &moveable_.front() : CrossInaccessibleArea(startPos, targetPos);
  // A single crossing means that the unit stands inside the obstacle, so it walks straight out.
  if (obstacle && crossed_edges_.size() >= 2) {
    FindPathViaCrossedEdges(startPos, targetPos, *obstacle, outPath);
  } else {
    outPath.assign({startPos, targetPos});
  }
  return success;
}

// The side with fewer corners between the first two crossed edges, with the outer ends of both edges.
void PathfindingCenter::CaptureCorners(const PathPolygonAreaMark& area) {
  const auto v = area.vec3PointList.begin(), end = area.vec3PointList.end();
  // Edge k joins corners k and k + 1, and the indices were found in rising order. In an outline of
  // ten corners, edges 2 and 4 give corners 2 to 5, while edges 1 and 8 go the other way round,
  // through 8, 9, 0, 1 and 2.
  const int32_t low = crossed_edges_[0], high = crossed_edges_[1];
  if (2 * (high - low) < end - v - 1) {
    corners_.assign(v + low, v + high + 2);
  } else {
    corners_.assign(v + high, end);
    // Starts at 1 because the range before it already ended with the repeated first corner.
    corners_.insert(corners_.end(), v + 1, v + low + 2);
  }
}

void PathfindingCenter::FindPathViaCrossedEdges(Vec3 startPos, Vec3 targetPos,
                                                const PathPolygonAreaMark& area, std::vector<Vec3>& outPath) {
  CaptureCorners(area);
  // The corners come in the order of the outline, which may run against the direction of travel.
  if (Dot(targetPos - startPos, corners_.back() - corners_.front()) < 0)
    std::reverse(corners_.begin(), corners_.end());
  const std::span<const Vec3> chain = corners_;
  // The outer ends of the crossed edges serve for the tests but are never part of the route. Two
  // different edges give at least three corners, so `first` does not start beyond `last`. Each
  // loop then drops a corner as long as the next one can be reached without crossing the chain on
  // that side.
  size_t first = 1, last = chain.size() - 2;
  while (first < last && !CrossesChain(chain.first(first + 1), startPos, chain[first + 1])) ++first;
  // The cuts stop where they meet: the straight line is known to be blocked, so one corner always stays.
  while (last > first && !CrossesChain(chain.subspan(last), targetPos, chain[last - 1])) --last;

  outPath.assign({startPos});
  outPath.insert(outPath.end(), chain.begin() + first, chain.begin() + last + 1);
  outPath.push_back(targetPos);
}

}  // namespace game::battle
