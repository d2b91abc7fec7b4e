/*
 * Checks which colliders a ray meets and at what distance. The tests place boxes and spheres in a
 * fresh world, cast along the z axis from the origin and compare with distances worked out by
 * hand. The last test goes through a camera and the hit tester that touches use.
 */
#include "engine/collider.h"

#include <gmock/gmock.h>

#include "engine/draw/screen.h"
#include "engine/scene/world.h"

namespace game {
namespace {

// Stands for a miss, as no hit lies at a negative distance.
constexpr float kNone = -1;

class ColliderTest : public testing::Test {
 protected:
  Node& Add(const char* name, Vec3 position) {
    Node& node = world.NewNode(name);
    node.SetPosition(position);
    return node;
  }
  static float Distance(const Ray& ray, LayerNames layers = {}, float length = kUnlimited) {
    const auto hit = CastRay(ray, layers, length);
    return hit ? hit->distance : kNone;
  }
  World world;
  const Ray forward = {{0, 0, 0}, {0, 0, 1}};
};

TEST_F(ColliderTest, ABoxIsMetWhereItStandsNow) {
  Node& node = Add("box", {0, 0, 10});
  node.SetScale(3);
  auto& box = node.AddComponent<BoxCollider>();
  box.size = Vec3(2, 2, 2);
  // Half the size times the scale is 1 * 3, so the near face lies at 10 - 3 = 7.
  EXPECT_FLOAT_EQ(Distance(forward), 7);
  node.SetPosition({0, 0, 20});
  EXPECT_FLOAT_EQ(Distance(forward), 17);
  EXPECT_EQ(Distance(forward, {}, 16), kNone);
  EXPECT_EQ(Distance(forward, {"Tower"}), kNone);
  node.SetLayer(world.LayerByName("Tower"));
  EXPECT_FLOAT_EQ(Distance(forward, {"Ground", "Tower"}), 17);
  node.SetAngles({0, 45, 0});
  // Turned by 45 degrees, the box points an edge at the ray, half a diagonal before its centre: 20
  // - 4.24 = 15.76.
  EXPECT_FLOAT_EQ(Distance(forward), 20 - 3 * std::sqrt(2.0f));
  // The centre is scaled too and lies 15 up, so the box begins at height 12, above the ray.
  box.center = Vec3(0, 5, 0);
  EXPECT_EQ(Distance(forward), kNone);
  box.center = Vec3();
  box.SetEnabled(false);
  EXPECT_EQ(Distance(forward), kNone);
  box.SetEnabled(true);
  node.SetLayer(world.LayerByName(kIgnoreRayLayer));
  EXPECT_EQ(Distance(forward), kNone);
  // This layer is left out unless it is asked for by name.
  EXPECT_NE(Distance(forward, {kIgnoreRayLayer}), kNone);
}

TEST_F(ColliderTest, ARayPassesThroughAllOfThemInOrder) {
  auto& far = Add("far", {0, 0, 30}).AddComponent<SphereCollider>();
  far.radius = 2;
  // A sphere stays round and takes the largest scale: radius 2 * 3 = 6, met at 30 - 6 = 24.
  far.node().SetScale({1, 3, 1});
  // A box without depth is still met.
  Add("near", {0.5f, 0, 10}).AddComponent<BoxCollider>().size = Vec3(2, 2, 0);
  // The ray begins inside this box, which does not count as a hit.
  Add("around", {0, 0, 0}).AddComponent<BoxCollider>().size = Vec3(2, 2, 2);
  Add("behind", {0, 0, -10}).AddComponent<SphereCollider>();
  Add("aside", {2, 0, 10}).AddComponent<SphereCollider>();
  const auto hits = CastRayThrough(forward);
  ASSERT_EQ(hits.size(), 2u);
  EXPECT_EQ(hits[0].node->Name(), "near");
  EXPECT_EQ(hits[0].point, Vec3(0, 0, 10));
  EXPECT_EQ(hits[1].node->Name(), "far");
  EXPECT_FLOAT_EQ(hits[1].distance, 24);
}

TEST_F(ColliderTest, ATouchMeetsOnlyWhatTheMainCameraSees) {
  auto& camera = Add("eye", {0, 0, -10}).AddComponent<Camera>();
  camera.node().SetTag("MainCamera");
  camera.layers = std::vector<std::string>{"Tower"};
  // The UI box stands nearer to the camera, but the camera does not show its layer, so the touch
  // goes through to the tower.
  for (const auto& [name, z] : {std::pair("UI", 0.0f), {"Tower", 5.0f}}) {
    Node& node = Add(name, {0, 0, z});
    node.SetLayer(world.LayerByName(name));
    node.AddComponent<BoxCollider>().size = Vec3(2, 2, 2);
  }
  SceneHitTester colliders;
  const Vec2 middle = MainScreen().Size() / 2;
  EXPECT_EQ(colliders.HitAt(middle).node->Name(), "Tower");
  std::vector<Node*> all;
  colliders.AllAt(middle, all);
  EXPECT_EQ(all.size(), 1u);
}

}  // namespace
}  // namespace game
