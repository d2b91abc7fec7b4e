/*
 * Pairs a texture with a framebuffer, both made on first use by Bind or DrawInto. DrawInto leaves
 * its framebuffer bound for the caller, while Make, Copy and Read put back what was bound.
 */
#include "engine/draw/render_target.h"

#include <GLES3/gl3.h>

#include "engine/draw/image.h"

namespace game {

void RenderTarget::Make() {
  if (name_.Get()) return;
  // New storage holds nothing yet, so an earlier SetOpaque no longer applies.
  is_opaque_ = false;
  EndPass();
  glBindTexture(GL_TEXTURE_2D, name_.Make());
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width_, height_);  // or the driver takes memory for more levels
  for (const auto& [what, how] :
       {std::pair(GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE), std::pair(GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE),
        std::pair(GL_TEXTURE_MIN_FILTER, GL_LINEAR), std::pair(GL_TEXTURE_MAG_FILTER, GL_LINEAR)}) {
    glTexParameteri(GL_TEXTURE_2D, static_cast<GLenum>(what), how);
  }
  // Bind may get here while another target is being drawn into, so that one must be bound again
  // afterwards.
  int before = 0;
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_.Make());
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name_.Get(), 0);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
}

void RenderTarget::Bind() {
  Make();
  glBindTexture(GL_TEXTURE_2D, name_.Get());
}

void RenderTarget::DrawInto() {
  Make();
  EndPass();
  ++changes_;
  glBindFramebuffer(GL_FRAMEBUFFER, frame_.Get());
}

void RenderTarget::EndPass() {
  if (passes_alone) glFinish();
}

// The target must have been made before, or framebuffer 0 would be read. Only the read binding
// changes; at the end it follows the draw binding again.
void RenderTarget::Copy(std::span<const Rect> parts) {
  int drawn = 0;
  glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &drawn);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_.Get());
  for (const Rect& part : parts) {
    const int left = static_cast<int>(part.x), low = static_cast<int>(part.y);
    const int right = static_cast<int>(part.Right()), top = static_cast<int>(part.Top());
    glBlitFramebuffer(left, low, right, top, left, low, right, top, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLuint>(drawn));
}

Image RenderTarget::Read() const {
  Image image(width_, height_);
  // Without a framebuffer nothing was ever drawn, and reading would return the window's pixels
  // instead.
  if (!frame_.Get()) return image;
  int before = 0;
  glGetIntegerv(GL_FRAMEBUFFER_BINDING, &before);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_.Get());
  glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
  glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(before));
  return image;
}

}  // namespace game
