/*
 * Builds the curve of a road and converts between distances along it and points on the ground. The
 * constructor's order matters: the lengths are measured on the curve, which needs the control
 * points, and the portal's ends are looked up by distance, which needs both. Queries first find
 * the leg with `GetNextPathPoint` and then examine only that part of the road, so they depend on a
 * fair estimate of the unit's distance.
 */
#include "battle/sim/paths/path_mark.h"

#include "battle/sim/geometry.h"
#include "engine/base/spline.h"

namespace game::battle {
namespace {

// The length of a leg is the sum of this many chords, so a lower number cuts the bends and
// shortens the road.
constexpr int32_t kSamplesPerSegment = 30;

// The unit normal on the left of a leg. Legs nearly parallel to x snap to the z axis.
Vec3 LeftOf(Vec3 leg) {
  // The sign follows the direction of the leg, so the result stays on the same side as that of the
  // general formula below.
  if (std::abs(leg.x) > 50 * std::abs(leg.z)) return {0, 0, leg.x > 0 ? 1.0f : -1.0f};
  return Vec3(-leg.z, 0, leg.x).Unit();
}

}  // namespace

PathMark::PathMark(const LevelPath& path) : id(path.id), roadPoints(path.roadPoints), portal(path.portal) {
  PathControlPointGenerator();
  pathLength = PathLength();
  GeneratePolygon(path.pathWidth);
  if (!portal) return;
  startPosVec3 = InterpPathByDistance(portal->startDistance);
  endPosVec3 = InterpPathByDistance(portal->endDistance);
}

// Each leg of the curve needs a neighbour on both sides, so a phantom point is added at each end.
// On an open road it mirrors the second point through the first: 0 and 4 on an axis give -4. A
// closed road borrows the point from its other end, so that the curve runs on smoothly through the
// joint.
void PathMark::PathControlPointGenerator() {
  const int32_t n = PointCount();
  std::vector<Vec3>& p = pathPointList;
  p.resize(n + 2);
  std::copy(roadPoints.begin(), roadPoints.end(), p.begin() + 1);
  const bool closed = p[1] == p[n];
  p[0] = closed ? p[n - 1] : p[1] * 2 - p[2];
  p[n + 1] = closed ? p[2] : p[n] * 2 - p[n - 1];
}

// Each full leg stores the sum so far at its end point. The phantom entries repeat the length of
// the outer legs: legs of 10 and 6 give -10, 0, 10, 16, 22.
float PathMark::PathLength() {
  const int32_t n = PointCount(), samples = kSamplesPerSegment * (n - 1);
  std::vector<float>& lengths = pathLengthList;
  lengths.assign(n + 2, 0);
  float sum = 0;
  Vec3 previous = InterpPath(0);
  for (int32_t j = 1; j <= samples; ++j) {
    const Vec3 point = InterpPath(static_cast<float>(j) / static_cast<float>(samples));
    sum += Distance(previous, point);
    previous = point;
    if (j % kSamplesPerSegment == 0) lengths[j / kSamplesPerSegment + 1] = sum;
  }
  lengths[0] = -lengths[2];
  lengths[n + 1] = 2 * lengths[n] - lengths[n - 1];
  return sum;
}

Vec3 PathMark::PointOnSegment(int32_t first_control_point, float u) const {
  const Vec3* p = &pathPointList[first_control_point];
  return CatmullRom(p[0], p[1], p[2], p[3], u);
}

Vec3 PathMark::InterpPath(float t) const {
  const float scaled = t * static_cast<float>(PointCount() - 1);
  // The clamp keeps t = 1 on the last leg: with three points it scales to 2, which becomes segment
  // 1 with u = 1, the last road point.
  const int32_t segment = std::clamp(TruncTo<int32_t>(scaled), 0, PointCount() - 2);
  return PointOnSegment(segment, scaled - static_cast<float>(segment));
}

Vec3 PathMark::InterpPathByDistance(float dist) const {
  const std::vector<Vec3>& p = pathPointList;
  const int32_t n = PointCount();
  if (dist < 0) return p[1] + (p[2] - p[0]).Unit() * dist;
  // The negated test also catches NaN, for which the lookup below would yield a control point
  // before the start of the list.
  if (!(dist < pathLength)) return p[n] + (p[n + 1] - p[n - 1]).Unit() * (dist - pathLength);
  // `k` is the road point where the leg begins. With legs of 10 and 6, distance 13 gives k = 2 and
  // u = 3 / 6, halfway along the second leg.
  const int32_t k = GetNextPathPoint(dist) - 1;
  return PointOnSegment(k - 1, (dist - pathLengthList[k]) / (pathLengthList[k + 1] - pathLengthList[k]));
}

// Counts the road points already passed, the last one excepted. The result is thus 1 before the
// start and at most the last point, however large the distance, so it is a valid index into both
// lists.
int32_t PathMark::GetNextPathPoint(float curDist) const {
  int32_t k = 1;
  // Faster without an early end, which the processor could not foresee.
  for (int32_t i = 1; i < PointCount(); ++i) k += pathLengthList[i] <= curDist;
  return k;
}

float PathMark::GetMyPathDistance(float curDist, Vec3 curPos, int32_t& nextPoint) const {
  nextPoint = GetNextPathPoint(curDist);
  return pathLengthList[nextPoint] - Distance(curPos, pathPointList[nextPoint]);
}

float PathMark::PointSegmentDist(Vec3 p, Vec3 p1, Vec3 p2) {
  const Vec3 leg = Flat(p2 - p1), offset = Flat(p - p1);
  const float along = Dot(offset, leg), length = leg.SquaredLength();
  // A leg of length zero also ends here, because `along` is then 0, so the division below never
  // has a zero divisor.
  if (along <= 0) return offset.SquaredLength();
  return SquaredDistance(offset, along >= length ? leg : leg * (along / length));
}

float PathMark::SquaredDistanceTo(float curDist, Vec3 pos) const {
  const std::vector<Vec3>& p = pathPointList;
  const int32_t a = GetNextPathPoint(curDist);
  if (a == PointCount()) return SquaredDistance(pos, p[a]);
  // The leg that leads to the next point and the one after it, so a unit just short of a bend is
  // measured against both.
  return std::min(PointSegmentDist(pos, p[a - 1], p[a]), PointSegmentDist(pos, p[a], p[a + 1]));
}

float PathMark::GetClosestPathPoint(Vec3 curPos, float curDist) const {
  const std::vector<Vec3>& p = pathPointList;
  int32_t a = GetNextPathPoint(curDist);
  // The unit may be nearer to the following leg than to the one that `curDist` names. The first
  // condition keeps the phantom leg past the end out of the search.
  if (a < PointCount() && PointSegmentDist(curPos, p[a - 1], p[a]) > PointSegmentDist(curPos, p[a], p[a + 1]))
    ++a;
  struct Bound {
    float along, squared_distance;
  };
  Bound low{pathLengthList[a - 1], SquaredDistance(curPos, p[a - 1])};
  Bound high{pathLengthList[a], SquaredDistance(curPos, p[a])};
  // Each round replaces the farther end by the middle and so halves the stretch: a leg of 16 is
  // narrowed to 1.
  for (int step = 0; step < 4; ++step) {
    const float middle = (low.along + high.along) * 0.5f;
    Bound& farther = low.squared_distance > high.squared_distance ? low : high;
    farther = {middle, SquaredDistance(curPos, InterpPathByDistance(middle))};
  }
  // A little ahead, so that the unit walks back at a slant rather than straight across.
  return high.along + std::sqrt(high.squared_distance);
}

// Each straight leg adds its own two ends on both sides, so a bend gets two corners per side. The
// left side runs forwards and the right side backwards, which makes one ring: three road points
// give eight corners.
void PathMark::GeneratePolygon(float pathWidth) {
  std::vector<Vec3> left, right;
  for (size_t i = 1; i < roadPoints.size(); ++i) {
    const Vec3 side = LeftOf(roadPoints[i] - roadPoints[i - 1]) * (pathWidth / 2);
    for (const Vec3 point : {roadPoints[i - 1], roadPoints[i]}) {
      left.push_back(point + side);
      right.push_back(point - side);
    }
  }
  left.insert(left.end(), right.rbegin(), right.rend());
  polygonArea = PathPolygonAreaMark::FromCorners(std::move(left));
}

std::vector<Vec3> PathMark::CreateMeshVertices(float roadWith, float roadBlockLength) const {
  std::vector<Vec3> vertices;
  const auto add_pair = [&](Vec3 point, Vec3 leg) {
    const Vec3 side = LeftOf(leg) * (roadWith / 2);
    vertices.insert(vertices.end(), {point + side, point - side});
  };
  const int32_t samples = kSamplesPerSegment * (PointCount() - 1);
  const Vec3 first = InterpPath(0);
  Vec3 previous = first;
  float sum = 0;
  for (int32_t i = 1; i <= samples; ++i) {
    const Vec3 point = InterpPath(static_cast<float>(i) / static_cast<float>(samples));
    sum += Distance(previous, point);
    if (sum >= roadBlockLength) {
      // The first pair waits for the first full block, so a road shorter than one block yields no
      // vertices.
      if (vertices.empty()) add_pair(first, point - first);
      add_pair(point, point - previous);
      // The excess is dropped rather than carried over: samples 0.4 apart with a block length of 1
      // give a pair every 1.2. What remains after the last full block gets no vertices.
      sum = 0;
    }
    previous = point;
  }
  return vertices;
}

}  // namespace game::battle
