#pragma once

#include <initializer_list>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/pointer.h"
#include "engine/scene/box_collider.h"

namespace game {

// A ball that rays meet. Under an uneven scale it is as large as the longest side says.
class SphereCollider : public Component {
 public:
  Field<float> radius{"radius", 0.5f};
  Field<Vec3> center{"center"};
};

struct RayHit {
  Ref<Node> node;
  Vec3 point;
  float distance = 0;
};

// Nodes on this layer are hit only if it is asked for.
inline constexpr std::string_view kIgnoreRayLayer = "IgnoreRay";

// Rays meet the box and sphere colliders of the current world as they stand now, turned and scaled by their
// nodes. A collider in which the ray begins is not met. Without layers, all count but the one above.
using LayerNames = std::initializer_list<std::string_view>;
inline constexpr float kUnlimited = std::numeric_limits<float>::infinity();
std::optional<RayHit> CastRay(const Ray& ray, LayerNames layers = {}, float length = kUnlimited);
// All that it passes through, nearest first.
std::vector<RayHit> CastRayThrough(const Ray& ray, LayerNames layers = {}, float length = kUnlimited);

// Lets the colliders that the main camera sees take touches. Comes behind the interface.
class SceneHitTester : public HitTester {
 public:
  PointerHit HitAt(Vec2 point) override;
  void AllAt(Vec2 point, std::vector<Node*>& hits) override;
};

}  // namespace game
