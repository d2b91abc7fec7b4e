#pragma once

#include <span>
#include <vector>

#include "engine/base/math.h"

namespace game {

// A smooth curve through points, such as the road of a map.
class PathUtil {
 public:
  static constexpr int SMOOTH_SAMPLE = 20;  // for measuring a section

  // Returns the length. Fewer than two points make no path, whose every point is the origin.
  float InitPath(std::span<const Vec3> points);
  // With a mirrored point before the first and after the last.
  static std::vector<Vec3> PathControlPointGenerator(std::span<const Vec3> points);

  Vec3 Interp(float t) const;  // 0 is the first point, 1 the last
  // The place on the section after point `p` that is about `dist` away from it in a straight line.
  Vec3 GetPathPosition(int p, float dist) const;
  // The measuring samples, for a LineRenderer that shows the path to whoever lays it out.
  std::vector<Vec3> Samples() const;

  int pointNumber() const { return static_cast<int>(pathLengthList_.size()); }
  float pathLength() const { return pathLengthList_.empty() ? 0 : pathLengthList_.back(); }
  const std::vector<float>& pathLengthList() const { return pathLengthList_; }  // up to each point

 private:
  std::vector<Vec3> pathPoints_;
  std::vector<float> pathLengthList_;
};

}  // namespace game
