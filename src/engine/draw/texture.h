#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/asset.h"
#include "engine/draw/gpu_name.h"

namespace game {

struct Image;

// An image to draw with. It reaches the graphics card when it is first drawn, and again whenever the
// graphics context is new. Its points go from 0, 0 at the lower left to 1, 1.
class Texture : public Asset {
 public:
  enum class Repeat { None, X, Y, Both };

  explicit Texture(Image image);
  // Once the pixels are on the graphics card they leave memory; `again` is asked for them when they are
  // needed anew.
  Texture(Image image, std::function<Image()> again);
  ~Texture() override;

  // Remembers the file instead of the pixels. A broken one gives the placeholder and one line in the log.
  static std::unique_ptr<Texture> FromPng(std::string bytes, std::string_view name) {
    return Decode(std::move(bytes), name)();
  }
  // The same in two halves: this call may come from any thread, its answer makes the texture on the main one.
  static std::function<std::unique_ptr<Texture>()> Decode(std::string bytes, std::string_view name);
  static Texture& White();
  // A loud check pattern for what is missing or broken.
  static Texture& Placeholder();
  bool IsPlaceholder() const { return is_placeholder_; }

  int Width() const { return width_; }
  int Height() const { return height_; }
  void SetRepeat(Repeat repeat);

  // Another number whenever it may look different.
  uint32_t Changes() const { return changes_; }
  virtual Image Read() const;
  void Write(Image image);  // may change the size

  // For the renderer: makes it the texture that is drawn with, after sending what changed.
  virtual void Bind();
  virtual bool IsOpaque() const { return false; }  // known to let nothing shine through

 protected:
  Texture(int width, int height);

  int width_ = 0;
  int height_ = 0;
  uint32_t changes_ = 1;
  GpuName name_{GpuName::Kind::Texture};

 private:
  void Send(const Image& image);
  void Replace();  // by the placeholder's pattern

  std::unique_ptr<Image> image_;  // empty once it was sent, if it can be had again
  std::function<Image()> again_;
  Repeat repeat_ = Repeat::None;
  uint32_t sent_ = 0;  // the changes that the graphics card knows
  bool is_placeholder_ = false;
};

}  // namespace game
