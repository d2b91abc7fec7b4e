#pragma once

#include <vector>

#include "engine/draw/render_target.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

struct Ray {
  Vec3 origin;
  Vec3 direction;  // one unit long
  Vec3 At(float distance) const { return origin + direction * distance; }
};

// Looks along its node's z axis at the layers it sees. Screen points are units of the logical screen from its
// lower left corner; their z is the depth in front of the camera, negative behind it.
class Camera : public Component {
 public:
  Field<bool> orthographic{"orthographic", false};
  Field<float> size{"size", 1};           // half the height of what an orthographic camera sees
  Field<float> field_of_view{"fov", 60};  // vertical, in degrees
  Field<float> near{"near", 0.1f};
  Field<float> far{"far", 1000};
  Field<float> depth{"depth", 0};       // cameras draw in this order
  Field<bool> clears{"clears", false};  // fills its part of the picture first
  Field<Color> background{"background", Color{0, 0, 0, 1}};
  Field<Vec2> viewport_corner{"viewportCorner"};  // as parts of the screen
  Field<Vec2> viewport_size{"viewportSize", Vec2{1, 1}};
  Ref<RenderTarget> target;  // draws there instead of on the screen

  // All layers at first. Templates name them.
  bool Sees(int layer) const { return mask_ >> layer & 1; }
  uint32_t CullingMask() const { return mask_; }
  void SetCullingMask(uint32_t mask) { mask_ = mask; }
  void SetLayers(std::initializer_list<std::string_view> names);

  Matrix View() const;
  Matrix Projection() const;
  Rect Viewport() const;  // on the logical screen

  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 WorldToViewport(Vec3 point) const;  // 0 to 1
  Vec3 ScreenToWorld(Vec3 point) const;    // z: the depth
  Ray ScreenToRay(Vec2 point) const;

  void OnWake() override;
  void OnEnable() override;
  void OnDisable() override;

  // Running cameras in drawing order.
  static const std::vector<Camera*>& All();
  // The one tagged "MainCamera"; there may be none.
  static Ref<Camera> Main();
  static Ref<Camera> ByTag(std::string_view tag);
  // The first one that sees the layer.
  static Ref<Camera> ByLayer(int layer);

 private:
  Field<std::vector<std::string>> layers_{"layers"};
  uint32_t mask_ = ~0u;
};

}  // namespace game
