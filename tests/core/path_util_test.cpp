/*
 * Measures paths through given points and finds places on them, then compares the quick
 * trigonometry with known values in degrees.
 */
#include "core/path_util.h"

#include <gmock/gmock.h>

#include "core/fast_math.h"

namespace game {
namespace {

TEST(PathUtilTest, MeasuresAndFindsPlacesAlsoOnLongSections) {
  PathUtil path;
  EXPECT_NEAR(path.InitPath(std::vector<Vec3>{{0, 0}, {100, 0}, {200, 0}}), 200, 0.01);
  EXPECT_EQ(path.Interp(0.25f), Vec3(50, 0));
  // The index names a point and 30 is the distance beyond it, so 100 + 30 = 130, nearly. An index
  // before or after the path gives its first or last point.
  EXPECT_NEAR(path.GetPathPosition(1, 30).x, 130, 0.8);
  EXPECT_EQ(path.GetPathPosition(-1, 30), Vec3(0, 0));
  EXPECT_EQ(path.GetPathPosition(3, 30), Vec3(200, 0));

  path.InitPath(std::vector<Vec3>{{0, 0}, {0, 1000}, {0, 2000}});
  EXPECT_THAT(path.pathLengthList(), testing::Pointwise(testing::FloatNear(0.1f), {0.0f, 1000.0f, 2000.0f}));

  EXPECT_EQ(path.InitPath(std::vector<Vec3>{{5, 5}}), 0);
  // A single point makes no path, so the origin is returned and not the point itself.
  EXPECT_EQ(path.GetPathPosition(0, 30), Vec3());
}

TEST(FastMathTest, LooksUpDegreesAndStaysInsideItsTables) {
  using namespace FastMath;
  // Angles wrap, so 390 reads as 30. Arguments outside -1 to 1 are held at the ends before the
  // lookup.
  const std::pair<float, float> kCases[] = {
      {fsin(30), 0.5f},  {fsin(-30), -0.5f}, {fsin(390), 0.5f},   {fsin(359.5f), -0.008726f},
      {fcos(-60), 0.5f}, {fasin(1), 90},     {fasin(-0.5f), -30}, {facos(-1), 180},
      {facos(0), 90},    {fasin(7), 90},     {facos(-1e30f), 180}};
  for (const auto& [found, expected] : kCases) EXPECT_NEAR(found, expected, 1e-4);
}

}  // namespace
}  // namespace game
