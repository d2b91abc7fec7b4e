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
  // What was drawn into it fills it.
  void SetOpaque() { is_opaque_ = true; }
  bool IsOpaque() const override { return is_opaque_ && name_.Get(); }
  // For the renderer: from now on everything is drawn into it.
  void DrawInto();
  // Copies parts of it, in whole pixels, to the same places of what is being drawn into.
  void Copy(std::span<const Rect> parts);

  // Before anything else is drawn into.
  static void EndPass();
  // A software driver keeps the textures of a pass until another one takes its place, which may never happen
  // if several were under way at once.
  static inline bool passes_alone = false;

 private:
  void Make();
  GpuName frame_{GpuName::Kind::Frame};
  bool is_opaque_ = false;
};

}  // namespace game
