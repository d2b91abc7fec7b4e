#pragma once

#include <span>

#include "engine/base/math.h"
#include "engine/draw/texture.h"

namespace game {

// A texture that cameras and filters draw into. Its content is gone after the graphics context was lost.
class RenderTarget : public Texture {
 public:
  RenderTarget(int width, int height) : Texture(width, height) {}

  Image Read() const override;
  void Bind() override;
  // For the renderer: from now on everything is drawn into it.
  void DrawInto();
  // Copies parts of it, in whole pixels, to the same places of what is being drawn into.
  void Copy(std::span<const Rect> parts);

 private:
  void Make();
  GpuName frame_{GpuName::Kind::Frame};
};

}  // namespace game
