#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "engine/asset.h"
#include "engine/draw/image.h"

namespace game {

// A picture to draw with. It reaches the graphics card when it is first drawn, and again whenever the
// graphics context is new.
class Texture : public Asset {
 public:
  enum class Wrap { Clamp, Repeat };

  explicit Texture(Image image, Wrap wrap = Wrap::Clamp);
  // Keeps no pixels in memory: `load` is asked for them each time they are needed. If it throws, the
  // placeholder is shown and the reason told once.
  Texture(int width, int height, std::function<Image()> load, Wrap wrap = Wrap::Clamp);
  ~Texture() override;

  // The file's picture under its name; a broken one gives the placeholder and one line in the log.
  static std::unique_ptr<Texture> FromPng(std::string_view bytes, std::string_view name,
                                          Wrap wrap = Wrap::Clamp);
  static Texture& White();
  // A loud check pattern for what is missing or broken.
  static Texture& Placeholder();

  int Width() const { return width_; }
  int Height() const { return height_; }
  Image Read() const;
  void Write(Image image);  // may change the size

 protected:
  Texture(int width, int height) : width_(width), height_(height) {}

  int width_ = 0;
  int height_ = 0;

 private:
  friend class Gpu;
  Image image_;
  std::function<Image()> load_;
  Wrap wrap_ = Wrap::Clamp;
  uint32_t gpu_id_ = 0;
  uint32_t gpu_context_ = 0;  // the context that gpu_id_ belongs to
  bool changed_ = true;
};

}  // namespace game
