#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "engine/asset.h"
#include "engine/draw/gpu_name.h"
#include "engine/draw/image.h"

namespace game {

// A picture to draw with. It reaches the graphics card when it is first drawn, and again whenever the
// graphics context is new. Its points go from 0, 0 at the lower left to 1, 1.
class Texture : public Asset {
 public:
  enum class Repeat { None, X, Y, Both };

  explicit Texture(Image image);
  // Keeps no pixels in memory: `load` is asked for them each time they are needed.
  Texture(int width, int height, std::function<Image()> load);
  ~Texture() override;

  // A broken file gives the placeholder and one line in the log.
  static std::unique_ptr<Texture> FromPng(std::string_view bytes, std::string_view name);
  static Texture& White();
  // A loud check pattern for what is missing or broken.
  static Texture& Placeholder();

  int Width() const { return width_; }
  int Height() const { return height_; }
  void SetRepeat(Repeat repeat);

  virtual Image Read() const;
  void Write(Image image);  // may change the size

  // For the renderer: makes it the texture that is drawn with, after sending what changed.
  virtual void Bind();

 protected:
  Texture(int width, int height) : width_(width), height_(height) {}

  int width_ = 0;
  int height_ = 0;
  GpuName name_{GpuName::Kind::Texture};

 private:
  Image image_;
  std::function<Image()> load_;
  Repeat repeat_ = Repeat::None;
  bool changed_ = true;
};

}  // namespace game
