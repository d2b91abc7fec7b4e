#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/draw/camera.h"
#include "engine/draw/draw_call.h"
#include "engine/draw/render_target.h"
#include "engine/draw/screen.h"

struct SDL_Window;

namespace game {

// Draws what the cameras of the current world see. There is one at a time; without any, everything else
// works.
class Renderer {
 public:
  // To be called before the window is made; answers the flags that it needs.
  static uint32_t PrepareWindow();

  explicit Renderer(SDL_Window* window);
  ~Renderer();
  static Renderer& Current();
  static bool Exists();

  // One picture: all cameras, in order. Present() shows it.
  void Draw();
  void Present();

  // What was drawn last, as it is on the screen.
  Image ReadScreen();
  void Screenshot(const std::string& path);

  // The scene as it looks now, at a quarter of the size and blurred: what lies behind a pop-up.
  std::unique_ptr<RenderTarget> BlurredStill(float radius = 8);
  // Paints `from` over all of `to` with a material.
  void Blit(Texture& from, RenderTarget& to, Material& material);

  int DrawCallsOfLastFrame() const;
  // After a pause the graphics context may be new: everything is uploaded again.
  void ContextLost();

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace game
