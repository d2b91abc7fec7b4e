#pragma once

#include <memory>
#include <span>

#include "engine/draw/texture.h"
#include "engine/draw/texture_sender.h"
#include "engine/draw/vertex.h"

namespace game {

// The next mip level: half as wide and as high, at least one pixel.
Image Halved(const Image& image);

// The most screen pixels that one texel covers in any of the quads. `to_screen` leads to -1..1, which is
// `pixels` large; `texels` is the size of the texture.
float Magnification(std::span<const Vertex> quads, const Matrix& to_screen, Vec2 pixels, Vec2 texels);

// A large PNG that another thread decodes, with its mip levels. While nothing is drawn so large that the top
// level would show, that level stays off the graphics card, which saves three quarters of the memory.
class StreamedTexture : public Texture {
 public:
  class Source;
  // Takes the file, which `read` gives again later, and starts decoding; from any thread. Null unless it is
  // an image that is worth it.
  static std::shared_ptr<Source> Start(std::string& png, std::function<std::string()> read, bool wait);
  // Before each frame is drawn: sends at most one texture that has waited for its first drawing for a while,
  // or has the wrong size.
  static void UpdateAll();
  // What was drawn until now leaves the graphics card in a moment, unless it is drawn again.
  static void LeaveAll();
  static bool HasAnyLeft();
  void Expect() { leaves_ = false; }  // something that shows it is being made
  bool IsThere() const { return uploaded_ != Size::None || leaves_ || IsPlaceholder(); }
  bool BringUntil(double end);  // as BringPictures()
  bool Rests() const;

  explicit StreamedTexture(std::shared_ptr<Source> source);
  ~StreamedTexture() override;

  // A single large picture, such as a sky, has no detail that the second level would lose at one texel a
  // pixel.
  void SetBackdrop() { is_backdrop_ = true; }
  // Of its natural size, for what is not drawn yet; 0 for what few screens draw.
  void ExpectScale(float scale) { expected_scale_ = scale; }
  void KeepAtHand() { is_kept_ = true; }  // any screen may need it, though none names it
  bool NeedsFullSize() const { return need_ == Size::Full; }
  void Require(float magnification);  // before Bind()
  // During a load, for what will soon be drawn at this part of its natural size. False until it is there.
  bool UploadAhead(float scale);

  Image Read() const override;
  void Bind() override;

 private:
  enum class Size { None, Half, Full };  // half: without the top level
  Size SizeFor(float magnification) const;
  Size SizeAtScale(float scale) const;
  Size Wanted() const;
  int64_t BytesAt(Size size) const;
  bool IsDue();
  bool Prepare();
  std::function<std::unique_ptr<GpuName>()> Making(Size size) const;
  void SendBeside();
  void Show(std::unique_ptr<GpuName> made, Size size);

  std::shared_ptr<Source> source_;
  std::unique_ptr<GpuName> shown_;
  TextureSender::Sent coming_;  // takes its place
  Size coming_size_ = Size::None;
  Size need_ = Size::None;  // the most that was drawn
  Size uploaded_ = Size::None;
  bool is_backdrop_ = false, is_kept_ = false;
  bool leaves_ = false;  // or has left
  float expected_scale_ = 1;
  int frames_ = 0;  // since it was made or uploaded
};

}  // namespace game
