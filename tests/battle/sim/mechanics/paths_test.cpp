#include <gtest/gtest.h>

#include "battle/sim/paths/path_follower.h"
#include "battle/sim/paths/positioning.h"
#include "support/log.h"

namespace game::battle {
namespace {

LevelArea Square(EmPolygonAreaType type, float low, float high) {
  return {type, {{low, 0, low}, {high, 0, low}, {high, 0, high}, {low, 0, high}}};
}

LevelPath Road(std::vector<Vec3> points) { return {1, std::move(points), 20, std::nullopt}; }

Level Yard() {
  Level level;
  level.paths = {Road({{0, 0, 0}, {100, 0, 0}, {200, 0, 0}})};
  level.areas = {Square(EmPolygonAreaType::road, -300, 300), Square(EmPolygonAreaType::moveable, -100, 100),
                 Square(EmPolygonAreaType::inaccessible, 0, 10)};
  return level;
}

TEST(PathsTest, ARoadIsMeasuredAndContinuesStraightBeyondItsEnds) {
  const PathMark road(Road({{0, 0, 0}, {100, 0, 0}, {100, 0, 100}}));
  EXPECT_NEAR(road.pathLength, 204, 3);
  EXPECT_EQ(road.InterpPathByDistance(road.pathLengthList[2]), Vec3(100, 0, 0));
  EXPECT_EQ(road.InterpPathByDistance(-50), Vec3(-50, 0, 0));
  EXPECT_LT(Distance(road.InterpPathByDistance(road.pathLength + 5000), {100, 0, 5100}), 0.01);
  const PathMark loop(Road({{0, 0, 0}, {100, 0, 0}, {100, 0, 100}, {0, 0, 0}}));
  EXPECT_EQ(loop.pathPointList.front(), Vec3(100, 0, 100));
  EXPECT_EQ(PathMark(Road({{5, 0, 5}, {5, 0, 5}})).InterpPathByDistance(1), Vec3(5, 0, 5));
}

TEST(PathsTest, ARoadRunningAgainstXIsNotTwisted) {
  const PathMark road(Road({{0, 0, 0}, {-100, 0, 0}, {-200, 0, 50}}));
  EXPECT_TRUE(road.polygonArea.IsPointInside({-50, 0, 9}));
  EXPECT_FALSE(road.polygonArea.IsPointInside({-50, 0, 11}));
  EXPECT_EQ(road.polygonArea.SegmentCross({-80, 0, 0}, {-110, 0, 3}), 0);
  const std::vector<Vec3> ribbon = road.CreateMeshVertices(20, 10);
  ASSERT_GT(ribbon.size(), 20u);
  for (size_t i = 0; i < ribbon.size(); i += 2) EXPECT_LT(ribbon[i].z, ribbon[i + 1].z);
}

TEST(PathsTest, RoutesGoAroundObstaclesOrAreRefused) {
  using enum EmPathfindingError;
  const struct {
    Vec3 from, to;
    EmPathfindingError result;
    std::vector<Vec3> corners;
  } cases[] = {
      {{-5, 0, 5}, {-5, 0, 50}, success, {}},
      {{-5, 0, 5}, {15, 0, 5}, success, {{0, 0, 0}, {10, 0, 0}}},
      {{15, 0, 5}, {-5, 0, 5}, success, {{10, 0, 0}, {0, 0, 0}}},
      {{-5, 0, 8}, {8, 0, -5}, success, {{0, 0, 0}}},
      {{5, 0, 5}, {50, 0, 5}, success, {}},
      {{-5, 0, 5}, {5, 0, 5}, failed_inaccessible, {}},
      {{-5, 0, 5}, {-200, 0, 5}, failed_inaccessible, {}},
      {{-5, 0, 5}, {-400, 0, 5}, failed_outOfRoad, {}},
  };
  PathfindingCenter center(Yard());
  for (auto c : cases) {
    std::vector<Vec3> route;
    EXPECT_EQ(center.CalculatePath(c.from, c.to, route), c.result);
    if (c.result == success) {
      c.corners.insert(c.corners.begin(), c.from);
      c.corners.push_back(c.to);
    }
    EXPECT_EQ(route, c.corners);
  }
}

TEST(PathsTest, AFollowerWalksRejoinsAndCrossesAPortal) {
  Level level = Yard();
  level.paths[0].portal = LevelPortal{.startDistance = 50, .endDistance = 150, .transferTime = 1};
  const PathfindingCenter center(level);
  KXPathfinding follower;
  LoggedLines log;
  follower.SetPath(center, 9, 0, {7, 7, 7});
  EXPECT_EQ(log.Take(), std::vector<std::string>{"Path Id = 9 is not exited"});
  follower.MoveOnPath(100, 0.5);
  EXPECT_FLOAT_EQ(follower.myDistance, 20);
  follower.BackToPath({20, 0, 30}, 20);
  EXPECT_NEAR(follower.nextPosition.x, 55, 6);
  for (int i = 0; i < 5; ++i) follower.MoveOnPath(100, 0.1);
  EXPECT_NEAR(follower.myPosition.z, 0, 3);
  ASSERT_TRUE(follower.IsInPortal());
  EXPECT_FALSE(follower.MoveToEndPortal(100, 0.1));
  EXPECT_TRUE(follower.MoveToEndPortal(0, 0.1));
  EXPECT_NEAR(follower.myPosition.x, 150, 0.1);
  EXPECT_FALSE(follower.IsInPortal());
}

TEST(PathsTest, AttackersFromOneSideGetPlacesOfTheirOwn) {
  const PathfindingCenter center(Yard());
  Random random;
  PositioningDataList places;
  const auto approach = [&](Vec3 target, float size = 25) {
    return EnemyPositioning(center, random, places, target, target + Vec3(0, 0, 200), size, 50);
  };
  const PositioningData first = approach({}).value();
  EXPECT_EQ(first.pos, Vec3(0, 0, 50));
  for (const float angle : {30, 150}) EXPECT_NEAR(approach({}).value().polarPos, angle, 0.01);
  EXPECT_NEAR(approach({}).value().polarPos, 60, 0.01);  // squeezed between two
  places.Remove(first);
  EXPECT_EQ(places.dataList.size(), 3u);

  places.Init();
  for (const float size : {25, 0}) EXPECT_FALSE(approach({1000, 0, 0}, size));
  EXPECT_TRUE(places.dataList.empty());
}

}  // namespace
}  // namespace game::battle
