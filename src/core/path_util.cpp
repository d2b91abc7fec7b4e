/*
 * Lays a Catmull-Rom curve through given points and measures it. InitPath must run first: it
 * stores the control points and, by sizing the length list, sets the point count that the other
 * methods read. Control point i + 1 is path point i, because a mirrored point stands before the
 * first.
 */
#include "core/path_util.h"

#include "engine/base/spline.h"

namespace game {

std::vector<Vec3> PathUtil::PathControlPointGenerator(std::span<const Vec3> points) {
  if (points.size() < 2) return {};
  std::vector<Vec3> controls = {points[0] * 2 - points[1]};
  controls.insert(controls.end(), points.begin(), points.end());
  controls.push_back(points.back() * 2 - points[points.size() - 2]);
  return controls;
}

float PathUtil::InitPath(std::span<const Vec3> points) {
  pathPoints_ = PathControlPointGenerator(points);
  // Sized before Samples() runs, which takes the point count from this list. With fewer than two
  // points both lists stay empty and no sample is made.
  pathLengthList_.assign(pathPoints_.empty() ? 0 : points.size(), 0);
  const std::vector<Vec3> samples = Samples();
  float length = 0;
  for (size_t i = 1; i < samples.size(); ++i) {
    length += Distance(samples[i - 1], samples[i]);
    if (i % SMOOTH_SAMPLE == 0) pathLengthList_[i / SMOOTH_SAMPLE] = length;
  }
  return length;
}

std::vector<Vec3> PathUtil::Samples() const {
  const int last = SMOOTH_SAMPLE * (pointNumber() - 1);
  std::vector<Vec3> samples;
  for (int i = 0; i <= last; ++i) samples.push_back(Interp(static_cast<float>(i) / static_cast<float>(last)));
  return samples;
}

Vec3 PathUtil::Interp(float t) const {
  if (pathPoints_.empty()) return {};
  const float along = t * static_cast<float>(pointNumber() - 1);
  // The clamp puts t = 1 at the end of the last section instead of in one past it. With 3 points,
  // t = 0.75 lies 0.5 into section 1.
  const int section = std::clamp(TruncTo<int>(along), 0, pointNumber() - 2);
  const Vec3* p = &pathPoints_[section];
  return CatmullRom(p[0], p[1], p[2], p[3], along - static_cast<float>(section));
}

Vec3 PathUtil::GetPathPosition(int p, float dist) const {
  constexpr int kHalvings = 7;
  if (pathLength() <= 0) return {};
  if (p < 0) return pathPoints_[1];
  if (p >= pointNumber()) return pathPoints_[pointNumber()];
  const auto sections = static_cast<float>(pointNumber() - 1);
  float low = static_cast<float>(p) / sections, high = static_cast<float>(p + 1) / sections;
  Vec3 place;
  // Bisection, which counts on the distance growing along the section. The seventh middle is at
  // most 1/128 of a section from the place sought.
  for (int i = 0; i < kHalvings; ++i) {
    const float middle = (low + high) / 2;
    place = Interp(middle);
    (Distance(pathPoints_[p + 1], place) < dist ? low : high) = middle;
  }
  return place;
}

}  // namespace game
