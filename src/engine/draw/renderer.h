#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/blocker.h"
#include "engine/base/singular.h"
#include "engine/draw/camera.h"
#include "engine/draw/damage.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/painter.h"
#include "engine/draw/spare_targets.h"
#include "engine/draw/texture_sender.h"

struct SDL_Window;

namespace game {

class Renderer;

// On a camera's node: changes the whole frame once that camera has drawn, for example with Renderer::Blit.
class CameraFilter : public Component {
 public:
  virtual void Apply(Renderer& renderer, RenderTarget& from, RenderTarget& to) = 0;
};

// Draws what the cameras see. Everything else works without one, too.
class Renderer : public Singular<Renderer> {
 public:
  // To be called before the window is made; returns the flags that it needs.
  static uint32_t PrepareWindow();

  // Throws GameError if there is no usable graphics context.
  explicit Renderer(SDL_Window* window);
  ~Renderer();

  // One frame: all cameras, in order. Only what changed since the last one is drawn. Present() shows it,
  // unless it is the one that is shown already.
  void Draw();
  void Present();
  Blocker picture;  // held, the window keeps what it shows, for a second at most
  bool KeepsPicture();
  // The window may have lost what it showed.
  void ShowAnew() {
    kept_is_good_ = shows_picture_ = false;
    ground_batches_ = 0;
  }
  int DrawCallsOfLastFrame() const { return calls_; }
  // Has the driver make what takes it long at the first use. To be called where a frame may take long.
  void Prepare();
  // Gives back what is free but kept for later.
  void Trim();
  // For trying its ways where the processor draws.
  void AssumeGraphicsCard() { by_processor_ = false; }

  // What the cameras see now, as large as the screen, also while that is not shown.
  Image ReadScreen();
  // As a PNG file; one that cannot be written throws GameError.
  void Screenshot(const std::string& path);
  // The same blurred and at a quarter of the size, to lie behind a pop-up.
  std::unique_ptr<RenderTarget> BlurredStill(float radius = 1.2f);

  // Replaces all of `to` by `from`, seen through a material.
  void Blit(Texture& from, RenderTarget& to, const Material& material = Material::Plain());
  // Blurs in place; `radius` counts pixels of the target.
  void Blur(RenderTarget& target, float radius);

  // A target for the time of one job. Its content is left from the last one.
  class Temporary {
   public:
    Temporary(int width, int height) : target_(BorrowTarget(width, height)) {}
    ~Temporary() { GiveBack(std::move(target_)); }
    Temporary(const Temporary&) = delete;
    RenderTarget& operator*() const { return *target_; }
    RenderTarget* operator->() const { return target_.get(); }

   private:
    std::unique_ptr<RenderTarget> target_;
  };

  // To be called after a pause. If the graphics context is a new one, everything is uploaded again.
  void ContextLost();

 private:
  // A camera's part of a frame, in pixels.
  struct Place {
    int left = 0, bottom = 0, width = 0, height = 0;
    bool operator==(const Place&) const = default;
  };
  // What a camera adds to the frame that is kept.
  struct Layer {
    Place place;
    std::optional<Color> background;
    Painter painter;
  };

  void FindChanges();
  void DrawChanges();
  // The ground: what lies lowest and has not changed for a while. It is drawn into one picture, on which the
  // rest of a frame is then drawn.
  size_t FollowGround();
  bool FadesAbove(size_t batches) const;
  void DrawGround(size_t batches);
  enum class Part { Ground, Rest };
  void DrawPart(const Rect& area, Part part);
  void DrawUnseen();
  void DrawInto(RenderTarget* picture);  // null: the window
  void DrawCamera(const Camera& camera, RenderTarget* picture);
  static Place PlaceOf(const Camera& camera, Vec2 pixels);
  void Collect(const Camera& camera, const Place& place, Painter& painter);
  void Select(RenderTarget* picture);
  void TakeContext();

  SDL_Window* window_;
  void* context_ = nullptr;
  std::optional<TextureSender> sender_;
  GpuName mark_{GpuName::Kind::Buffer};  // gone from a new context
  Painter painter_;
  std::vector<Camera*> cameras_;
  std::vector<DrawItem> items_;
  std::vector<std::unique_ptr<Layer>> layers_;
  Damage damage_;
  bool by_processor_ = false;           // it draws, and the window still holds the last frame
  std::unique_ptr<RenderTarget> kept_;  // the last frame, if it is good
  bool kept_is_good_ = false;
  std::unique_ptr<RenderTarget> ground_;
  size_t ground_batches_ = 0;         // so many of the lowest camera are in it; 0: there is none
  size_t still_batches_ = ~size_t{};  // so many of them did not change in `still_frames_`
  int still_frames_ = 0;
  size_t unchanged_before_ = 0;  // in the last frame
  bool shows_picture_ = false;   // the window shows the last frame
  std::optional<double> held_since_;
  bool is_new_ = false;  // a frame was drawn that Present() has yet to show
  int calls_ = 0;
};

}  // namespace game
