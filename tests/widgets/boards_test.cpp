/*
 * Checks a map that scrolls under its view to follow a marker, and the points drawn between two
 * stages. The map tests build a small node tree from a template, move the marker, and compare
 * where it is seen from the outer node. That place is the marker's position plus the map's shift,
 * which is limited by the map's edges.
 */
#include <gmock/gmock.h>

#include "engine/scene/template.h"
#include "support/interface.h"
#include "widgets/boards/road.h"
#include "widgets/boards/walked_map.h"

namespace game {
namespace {

struct WalkedMapTest : testing::Test, Interface {
  WalkedMapTest() {
    std::vector<std::string> errors;
    // The view is 600 wide and the map 1600, so the map can shift by at most 500 to either side.
    board = Template::Parse(R"({"components": [{"type": "UIWidget", "width": 600, "height": 400},
        {"type": "WalkedMap", "view": "view", "map": "view/map"}], "children": [
      {"name": "view", "components": [{"type": "UIPanel", "clipFrame": ".."},
          {"type": "UIScrollView", "movement": "unrestricted", "contentPivot": "center"}], "children": [
        {"name": "map", "components": [{"type": "UIWidget", "width": 1600, "height": 400}], "children": [
          {"name": "marker", "children": [{"name": "figure"}]}]}]}]})",
                            "board", {}, errors);
    EXPECT_THAT(errors, testing::IsEmpty());
    shown = &board->Instantiate(&root.node());
    map = shown->GetComponent<WalkedMap>();
    Frame();
  }
  // Where the marker is seen.
  Vec2 OfMarker() { return shown->FromWorld(shown->FindInTree("marker")->WorldPosition()).Xy(); }
  void ExpectMarkerAt(Vec2 place) { EXPECT_LT((OfMarker() - place).Length(), 1) << OfMarker().x; }

  std::unique_ptr<Template> board;
  Ref<Node> shown;
  Ref<WalkedMap> map;
};

TEST_F(WalkedMapTest, TheViewFollowsTheMarkerUpToTheMapsEdges) {
  map->StandAt({-700, 100});
  // Centring the marker would take a shift of 700; the limit of 500 leaves it at -200.
  ExpectMarkerAt({-200, 100});
  bool arrived = false;
  // What the routine uses comes in as parameters, which are kept in its frame; captures would live
  // only as long as the lambda.
  const auto walk = [](WalkedMap& map, bool& arrived) -> Routine {
    Routine walking = map.WalkTo({200, 100});
    co_await std::move(walking);
    arrived = true;
  };
  map->StartRoutine(walk(*map, arrived));
  Frames(16);
  EXPECT_FALSE(arrived);
  // Halfway from -700 to 200 is -250; the tolerance allows for the frame at which it is read.
  EXPECT_NEAR(shown->FindInTree("marker")->Position().x, -250, 60);
  Frames(80);
  EXPECT_TRUE(arrived);
  ExpectMarkerAt({0, 100});
}

TEST_F(WalkedMapTest, TheViewRestsAtTheLeftUntilTheMarkerHasComeFarOrWouldLeaveIt) {
  const struct {
    float rests_until, marker;
    // At rest on the left the shift is 500, so -510 is seen at -10 and -410 at 90. Past the limit
    // the marker is centred, at 0.
    Vec2 seen_at;
  } cases[] = {{-500, -510, {-10, 0}}, {-500, -490, {0, 0}}, {300, -410, {90, 0}}, {300, -390, {0, 0}}};
  for (const auto& each : cases) {
    map->restsUntil = each.rests_until;
    map->StandAt({each.marker, 0});
    ExpectMarkerAt(each.seen_at);
  }
}

TEST_F(WalkedMapTest, TheMapCoversALargerPlace) {
  map->StandAt({700, 0});
  shown->GetComponent<UIWidget>()->SetSize({600, 800});
  Frames(2);
  EXPECT_EQ(shown->FindInTree("map")->Scale().x, 2);
  // At scale 2 the marker is at 1400 and the limit is (3200 - 600) / 2 = 1300, which leaves 100.
  ExpectMarkerAt({100, 0});
}

TEST(Road, PointsKeepClearOfBothStages) {
  const Vec3 marks[] = {{0, 0, 0}, {100, 0, 0}};
  const std::vector<Vec3> points = RoadPoints(marks, 1, 3, 20);
  ASSERT_EQ(points.size(), 3u);
  // Keeping 20 clear at both ends leaves 60, which three points divide into four parts of 15: 35,
  // 50, 65. Keeping 60 clear leaves nothing of 100.
  for (size_t i = 0; i < 3; ++i) EXPECT_NEAR(points[i].x, 35 + 15 * i, 0.01);
  EXPECT_TRUE(RoadPoints(marks, 1, 3, 60).empty());
}

}  // namespace
}  // namespace game
