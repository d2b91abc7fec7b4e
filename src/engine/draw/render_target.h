#pragma once

#include "engine/draw/texture.h"

namespace game {

// A texture that cameras and filters draw into. Its content is gone after the graphics context was lost.
class RenderTarget : public Texture {
 public:
  RenderTarget(int width, int height) : Texture(width, height) {}
  ~RenderTarget() override;

 private:
  friend class Gpu;
  uint32_t frame_id_ = 0;
};

}  // namespace game
