#pragma once

#include <memory>
#include <span>

#include "engine/draw/texture.h"
#include "engine/scene/component.h"

namespace game {

// Draws a filled polygon, such as a chart of attributes, white into a texture of its own.
class PolygonBase : public Component {
 public:
  // The points count pixels from the lower left corner.
  void StartDrawPolygon(std::span<const Vec2> points, int width, int height);
  void ReleaseRT() { texture_.reset(); }
  Ref<Texture> renderTexture() const { return texture_.get(); }

 protected:
  virtual void ShowTexture() {}

 private:
  std::unique_ptr<Texture> texture_;
};

// Shows it on the UITexture beside it, in that one's colour.
class SubPolygon : public PolygonBase {
 protected:
  void ShowTexture() override;
};

}  // namespace game
