/*
 * Finds where rays meet colliders by walking the node trees of the current world. Walk passes the
 * distances it gets from Meet to a callback, through which Nearest keeps one hit and AllHits
 * gathers and sorts them. CastRay and CastRayThrough take layers by name; SceneHitTester builds
 * its ray from a screen point and applies the main camera's layer mask too.
 */
#include "engine/collider.h"

#include <algorithm>

#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<SphereCollider> kSphereCollider;

// How far along the ray the surface lies. The ray is brought into the node's own space, in which the box
// stands upright; lengths along it stay those of the world.
std::optional<float> Meet(const BoxCollider& box, const Ray& ray) {
  const Matrix to_own = box.node().ToWorld().Inverse();
  const Vec3 origin = to_own.Point(ray.origin) - box.center, way = to_own.Vector(ray.direction);
  const Vec3 half = box.size * 0.5f;
  // Each axis narrows the stretch of the ray that lies between the box's faces: from -3 with step
  // 1 and reach 1, it enters at 2 and leaves at 4.
  float enter = 0, leave = kUnlimited;
  const float sides[3][3] = {{origin.x, way.x, half.x}, {origin.y, way.y, half.y}, {origin.z, way.z, half.z}};
  for (const auto& [from, step, reach] : sides) {
    // Parallel to these faces, the ray is between them all along or never.
    if (step == 0) {
      if (std::abs(from) > reach) return std::nullopt;
      continue;
    }
    const float a = (-reach - from) / step, b = (reach - from) / step;
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  // Here enter is still 0 if the ray begins inside or the box lies behind, and leave is still
  // unlimited if the direction is zero.
  if (enter <= 0 || enter > leave || leave == kUnlimited) return std::nullopt;
  return enter;
}

// Needs a direction of length 1. With the center 5 ahead and 3 aside and a radius of 5, the
// surface is met at 5 - sqrt(25 - 9) = 1.
std::optional<float> Meet(const SphereCollider& sphere, const Ray& ray) {
  const Node& node = sphere.node();
  const Vec3 scale = node.WorldScale();
  const float radius = sphere.radius * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
  const Vec3 to_center = node.ToWorld().Point(sphere.center) - ray.origin;
  const float along = Dot(to_center, ray.direction);
  const float aside = to_center.SquaredLength() - along * along;
  if (to_center.SquaredLength() <= radius * radius || along < 0 || aside > radius * radius)
    return std::nullopt;
  return along - std::sqrt(radius * radius - aside);
}

std::optional<float> Meet(Component& component, const Ray& ray) {
  if (!component.Running() || component.Dying()) return std::nullopt;
  if (const auto* box = dynamic_cast<const BoxCollider*>(&component)) return Meet(*box, ray);
  if (const auto* sphere = dynamic_cast<const SphereCollider*>(&component)) return Meet(*sphere, ray);
  return std::nullopt;
}

template <class Take>
void Walk(Node& node, const Ray& ray, uint32_t layers, float length, Take& take) {
  // An inactive node hides its whole subtree, while a layer that is not asked for skips only the
  // node's own colliders.
  if (!node.IsActiveInScene()) return;
  if (layers >> node.Layer() & 1) {
    for (Component* component : node.Components()) {
      const auto distance = Meet(*component, ray);
      if (distance && *distance <= length) take(RayHit{&node, ray.At(*distance), *distance});
    }
  }
  for (Node* child : node.Children()) Walk(*child, ray, layers, length, take);
}

template <class Take>
void WalkAll(const Ray& ray, uint32_t layers, float length, Take take) {
  for (Node* root : World::Current().Roots()) Walk(*root, ray, layers, length, take);
}

uint32_t MaskOf(LayerNames names) {
  World& world = World::Current();
  // Without names, all layers but the ignored one count; names on layers 3 and 5 give 8 + 32 = 40.
  uint32_t layers = names.size() > 0 ? 0 : ~(1u << world.LayerByName(kIgnoreRayLayer));
  for (const std::string_view name : names) layers |= 1u << world.LayerByName(name);
  return layers;
}

std::optional<RayHit> Nearest(const Ray& ray, uint32_t layers, float length = kUnlimited) {
  std::optional<RayHit> nearest;
  WalkAll(ray, layers, length, [&](const RayHit& hit) {
    if (!nearest || hit.distance < nearest->distance) nearest = hit;
  });
  return nearest;
}

std::vector<RayHit> AllHits(const Ray& ray, uint32_t layers, float length = kUnlimited) {
  std::vector<RayHit> hits;
  WalkAll(ray, layers, length, [&](const RayHit& hit) { hits.push_back(hit); });
  // Stable, so equal distances keep the order of the walk and the first hit is the one Nearest
  // would give.
  std::stable_sort(hits.begin(), hits.end(),
                   [](const auto& a, const auto& b) { return a.distance < b.distance; });
  return hits;
}

}  // namespace

std::optional<RayHit> CastRay(const Ray& ray, LayerNames layers, float length) {
  return Nearest(ray, MaskOf(layers), length);
}

std::vector<RayHit> CastRayThrough(const Ray& ray, LayerNames layers, float length) {
  return AllHits(ray, MaskOf(layers), length);
}

PointerHit SceneHitTester::HitAt(Vec2 point) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return {};
  const auto hit = Nearest(camera->ScreenToRay(point), MaskOf({}) & camera->LayerMask());
  return hit ? PointerHit{hit->node.Get(), camera.Get()} : PointerHit();
}

// Appends to the list without clearing it; a node with two colliders on the ray appears twice.
void SceneHitTester::AllAt(Vec2 point, std::vector<Node*>& hits) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return;
  for (const RayHit& hit : AllHits(camera->ScreenToRay(point), MaskOf({}) & camera->LayerMask()))
    hits.push_back(hit.node.Get());
}

}  // namespace game
