#pragma once

#include <string>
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
  Camera();
  ~Camera() override;

  Field<bool> orthographic{"orthographic", false};
  Field<float> size{"size", 1};         // half the height of what an orthographic camera sees
  Field<float> fieldOfView{"fov", 60};  // vertical, in degrees
  Field<float> nearPlane{"near", 0.1f};
  Field<float> farPlane{"far", 1000};
  Field<float> depth{"depth", 0};       // cameras draw in this order
  Field<bool> clears{"clears", false};  // fills its part of the frame first
  Field<Color> background{"background", Color{0, 0, 0, 1}};
  Field<Vec2> viewportCorner{"viewportCorner"};  // as parts of the screen
  Field<Vec2> viewportSize{"viewportSize", Vec2{1, 1}};
  Field<std::vector<std::string>> layers{"layers"};  // what it sees; empty: everything
  Ref<RenderTarget> target;                          // draws there instead of on the screen

  bool Sees(int layer) const { return LayerMask() >> layer & 1; }
  uint32_t LayerMask() const;
  Matrix View() const;
  Matrix Projection() const;
  Rect Viewport() const;  // on the logical screen

  Vec3 WorldToScreen(Vec3 point) const;
  Vec3 WorldToViewport(Vec3 point) const;  // 0 to 1
  Vec3 ScreenToWorld(Vec3 point) const;
  Ray ScreenToRay(Vec2 point) const;

  // Running cameras in drawing order.
  static const std::vector<Camera*>& All();
  // The one tagged "MainCamera"; there may be none.
  static Ref<Camera> Main() { return ByTag("MainCamera"); }
  static Ref<Camera> ByTag(std::string_view tag);
  // The first one that sees the layer.
  static Ref<Camera> ByLayer(int layer);
};

}  // namespace game
