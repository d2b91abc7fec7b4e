#pragma once

#include <vector>

#include "engine/draw/drawable.h"
#include "engine/draw/texture.h"

namespace game {

// A band through points, always turned to the camera: ropes, lightning, the path of an arrow. Its texture
// runs once along it.
class LineRenderer : public Drawable {
 public:
  Field<std::vector<Vec3>> points{"points"};
  Field<bool> inWorld{"inWorld", false};  // the points do not move with the node
  Field<float> startWidth{"startWidth", 4};
  Field<float> endWidth{"endWidth", 4};
  Field<Color> startColor{"startColor"};
  Field<Color> endColor{"endColor"};
  Field<Texture> texture{"texture"};  // null: plain colour

  void Draw(Painter& painter) override;
};

// The band that a moving node leaves behind for a while.
class TrailRenderer : public LineRenderer {
 public:
  Field<float> time{"time", 0.5f};  // how long it stays
  Field<float> step{"minStep", 2};  // no new point before the node has moved so far

  void OnEnable() override;
  void OnLateUpdate() override;

 private:
  std::vector<double> births_;
};

}  // namespace game
