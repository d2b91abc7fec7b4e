#include "engine/draw/streamed_texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <future>

#include "engine/clock.h"
#include "engine/draw/image.h"
#include "engine/draw/png.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture_loads.h"

namespace game {
namespace {

// The sprite shader's bias mixes the top level in from 0.33 on; up to here that cannot be seen.
constexpr float kMaxMagnificationOfHalf = 0.4f, kMaxMagnificationOfHalfBackdrop = 0.6f;
constexpr float kTexelsPerUnit = 2;
// What is still growing into view finds its top level in memory for so long.
constexpr int kSettlingFrames = 20;
// A top level that nothing needs leaves later, when a scene that has just appeared takes no more time.
constexpr int kFramesToShrink = 150;
// A larger one takes a frame for its memory and another for its top level.
constexpr size_t kMostPixelsAtOnce = 1 << 18;
constexpr int kMostPixelsToSharpen = 1 << 20;  // at once, when it is suddenly drawn larger

bool awaits_pictures = true;

std::vector<StreamedTexture*>& StreamedTextures() {
  static auto& textures = *new std::vector<StreamedTexture*>;
  return textures;
}

// Of two pairs of neighbours, each taken in one piece.
Rgba Mean(uint64_t low, uint64_t high) {
  constexpr uint64_t kEven = 0x00ff00ff00ff00ff;  // two channels of each pixel are summed at once
  const auto fourth = [](uint64_t sums) {
    return (static_cast<uint32_t>(sums) + static_cast<uint32_t>(sums >> 32) + 0x00020002) >> 2 & 0x00ff00ff;
  };
  const uint32_t even = fourth((low & kEven) + (high & kEven));
  const uint32_t odd = fourth((low >> 8 & kEven) + (high >> 8 & kEven));
  return std::bit_cast<Rgba>(even | odd << 8);
}

uint64_t Pair(const Rgba* at) {
  uint64_t pair;
  std::memcpy(&pair, at, sizeof pair);
  return pair;
}

struct Level {
  int width, height;
  Rgba* pixels;
  size_t Count() const { return static_cast<size_t>(width) * static_cast<size_t>(height); }
};

void Halve(const Rgba* from, int columns, int rows, Rgba* to) {
  const auto width = static_cast<size_t>(columns), height = static_cast<size_t>(rows);
  const size_t half_width = std::max(width / 2, size_t{1}), half_height = std::max(height / 2, size_t{1});
  const size_t up = height > 1 ? width : 0;
  // Of an odd side the middle line is left out, so that nothing shifts by more than half a texel.
  const auto left_out = [](size_t side, size_t half_side) {
    return side > 1 && side % 2 ? (half_side + 1) / 2 : half_side;
  };
  const size_t middle = left_out(width, half_width), middle_row = left_out(height, half_height);
  for (size_t y = 0; y < half_height; ++y) {
    const Rgba* row = from + (2 * y + (y >= middle_row)) * width;
    Rgba* out = to + y * half_width;
    if (width == 1) {
      const Rgba pixels[] = {row[0], row[0], row[up], row[up]};
      out[0] = Mean(Pair(pixels), Pair(pixels + 2));
      continue;
    }
    for (size_t x = 0; x < middle; ++x) out[x] = Mean(Pair(row + 2 * x), Pair(row + 2 * x + up));
    for (size_t x = middle; x < half_width; ++x)
      out[x] = Mean(Pair(row + 2 * x + 1), Pair(row + 2 * x + 1 + up));
  }
}

// All of an image's levels, largest first, in one piece of memory that is written only once.
class Levels {
 public:
  explicit Levels(std::string_view png) {
    ReadPng(png, [this](int width, int height) { return TakeMemory({width, height, nullptr}); });
    for (size_t i = 1; i < all_.size(); ++i) {
      const Level& above = all_[i - 1];
      Halve(above.pixels, above.width, above.height, all_[i].pixels);
    }
  }
  std::span<const Level> All() const { return all_; }

 private:
  Rgba* TakeMemory(Level level) {
    all_.push_back(level);
    size_t count = level.Count();
    while (level.Count() > 1) {
      level = {std::max(level.width / 2, 1), std::max(level.height / 2, 1), nullptr};
      all_.push_back(level);
      count += level.Count();
    }
    memory_ = std::make_unique_for_overwrite<std::byte[]>(count * sizeof(Rgba));
    auto* pixels = reinterpret_cast<Rgba*>(memory_.get());
    for (Level& each : all_) {
      each.pixels = pixels;
      pixels += each.Count();
    }
    return all_[0].pixels;
  }

  std::unique_ptr<std::byte[]> memory_;
  std::vector<Level> all_;
};

// From the file's header; 0 by 0 unless it is an image that is worth a thread.
std::pair<int, int> SizeOfLargePng(std::string_view bytes) {
  constexpr uint64_t kLeastPixels = 1 << 16, kLongestSide = 1 << 13;
  if (bytes.size() < 24 || bytes.substr(12, 4) != "IHDR") return {};
  uint64_t sides[2] = {};
  for (size_t i = 0; i < 8; ++i) sides[i / 4] = sides[i / 4] << 8 | static_cast<uint8_t>(bytes[16 + i]);
  if (std::max(sides[0], sides[1]) > kLongestSide || sides[0] * sides[1] < kLeastPixels) return {};
  return {static_cast<int>(sides[0]), static_cast<int>(sides[1])};
}

// Binds `name`, which repeats and filters as the texture that was bound.
void BindAlike(uint32_t name) {
  constexpr GLenum kSettings[] = {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_MIN_FILTER,
                                  GL_TEXTURE_MAG_FILTER};
  GLint values[std::size(kSettings)];
  for (size_t i = 0; i < std::size(kSettings); ++i)
    glGetTexParameteriv(GL_TEXTURE_2D, kSettings[i], &values[i]);
  glBindTexture(GL_TEXTURE_2D, name);
  for (size_t i = 0; i < std::size(kSettings); ++i) glTexParameteri(GL_TEXTURE_2D, kSettings[i], values[i]);
}

}  // namespace

Image Halved(const Image& image) {
  Image half(std::max(image.width / 2, 1), std::max(image.height / 2, 1));
  Halve(image.pixels.data(), image.width, image.height, half.pixels.data());
  return half;
}

float Magnification(std::span<const Vertex> quads, const Matrix& to_screen, Vec2 pixels, Vec2 texels) {
  float most = 0;
  for (size_t i = 0; i + 3 < quads.size(); i += 4) {
    const Vertex& corner = quads[i];
    const Vec3 from = to_screen.Project(corner.position);
    // As the graphics card does, the side that shrinks most decides.
    float least = INFINITY;
    for (const Vertex* end : {&quads[i + 1], &quads[i + 3]}) {
      const Vec3 side = to_screen.Project(end->position) - from;
      const Vec2 uv = end->uv - corner.uv;
      const float drawn = Vec2{side.x * pixels.x / 2, side.y * pixels.y / 2}.Length();
      const float source = Vec2{uv.x * texels.x, uv.y * texels.y}.Length();
      if (source > 0) least = std::min(least, drawn / source);
    }
    if (std::isfinite(least)) most = std::max(most, least);
  }
  return most;
}

class StreamedTexture::Source {
 public:
  Source(std::string png, std::pair<int, int> size) : size(size), png_(std::move(png)) { Decode(); }

  void Decode() {
    if (levels_.valid()) return;
    levels_ = std::async(std::launch::async, [this] { return std::make_unique<const Levels>(png_); });
  }
  void Wait() const { levels_.wait(); }
  bool IsReady() const { return levels_.valid() && !IsDecoding(); }
  bool IsDecoding() const {
    return levels_.valid() && levels_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
  }
  // Waits for them; throws if the file is broken.
  std::span<const Level> AllLevels() {
    Decode();
    return levels_.get()->All();
  }
  void DropLevels() { levels_ = {}; }
  Image Read() const { return Image::ReadPng(png_); }

  const std::pair<int, int> size;
  bool upload_due = false;

 private:
  const std::string png_;
  // Last, so that its thread has ended before the file goes.
  std::shared_future<std::unique_ptr<const Levels>> levels_;
};

std::shared_ptr<StreamedTexture::Source> StreamedTexture::Start(std::string& png, bool wait) {
  const auto size = SizeOfLargePng(png);
  if (size.first == 0) return nullptr;
  auto source = std::make_shared<Source>(std::move(png), size);
  if (wait) source->Wait();
  return source;
}

// The base class has only the last level, which tells whether the file is sound and the context new.
StreamedTexture::StreamedTexture(std::shared_ptr<Source> source)
    : Texture(Image(),
              [source] {
                const Image last(1, 1, source->AllLevels().back().pixels[0]);
                source->upload_due = true;
                return last;
              }),
      source_(std::move(source)) {
  std::tie(width_, height_) = source_->size;
  CountTexture(*this, int64_t{width_} * height_ * 4 * 4 / 3);
  StreamedTextures().push_back(this);
}

StreamedTexture::~StreamedTexture() { std::erase(StreamedTextures(), this); }

void StreamedTexture::UpdateAll() {
  bool uploaded = false;
  for (StreamedTexture* texture : StreamedTextures()) {
    if (!texture->IsDue() || std::exchange(uploaded, true)) continue;
    if (texture->Prepare()) texture->SendPart();
  }
}

void AwaitPictures(bool await) { awaits_pictures = await; }

bool BringPictures(double end) {
  return !awaits_pictures || std::ranges::all_of(StreamedTextures(), [end](StreamedTexture* texture) {
    return texture->BringUntil(end);
  });
}

bool StreamedTexture::BringUntil(double end) {
  const auto is_there = [this] { return uploaded_ != Size::None || IsPlaceholder(); };
  if (is_there()) return true;
  source_->Decode();
  if (!source_->IsReady()) return false;
  if (!GpuName::HasContext()) return true;
  while (!is_there() && DeviceSeconds() < end) {
    if (Prepare()) SendPart();
  }
  return is_there();
}

bool StreamedTexture::IsDue() {
  if (IsPlaceholder()) return false;
  frames_ = std::min(frames_ + 1, kFramesToShrink);
  if (uploaded_ == Wanted() || (uploaded_ > Wanted() && frames_ < kFramesToShrink)) {
    coming_.reset();
    if (uploaded_ == Size::Full || frames_ >= kSettlingFrames) source_->DropLevels();
    return false;
  }
  if (uploaded_ == Size::None && frames_ < kSettlingFrames) return false;
  source_->Decode();
  return source_->IsReady();
}

StreamedTexture::Size StreamedTexture::SizeFor(float magnification) const {
  const float most = is_backdrop_ ? kMaxMagnificationOfHalfBackdrop : kMaxMagnificationOfHalf;
  return magnification > most ? Size::Full : Size::Half;
}

StreamedTexture::Size StreamedTexture::SizeAtScale(float scale) const {
  return SizeFor(scale * MainScreen().PixelsPerUnit() / kTexelsPerUnit);
}

StreamedTexture::Size StreamedTexture::Wanted() const {
  return need_ != Size::None ? need_ : SizeAtScale(expected_scale_);
}

void StreamedTexture::Require(float magnification) { need_ = std::max(need_, SizeFor(magnification)); }

bool StreamedTexture::UploadAhead(float scale) {
  if (IsPlaceholder()) return true;
  need_ = std::max(need_, SizeAtScale(scale));
  if (uploaded_ >= need_) return true;
  source_->Decode();
  if (!source_->IsReady()) return false;
  while (Prepare() && uploaded_ < need_) SendPart();
  return true;
}

Image StreamedTexture::Read() const { return IsPlaceholder() ? Texture::Read() : source_->Read(); }

void StreamedTexture::Bind() {
  if (!Prepare()) return;
  const bool is_small = source_->size.first * source_->size.second <= kMostPixelsToSharpen;
  while (is_small && uploaded_ == Size::Half && need_ == Size::Full && source_->IsReady()) SendPart();
  while (!shown_) SendPart();
  glBindTexture(GL_TEXTURE_2D, shown_->Get());
}

// False if the file is broken.
bool StreamedTexture::Prepare() {
  Texture::Bind();
  if (std::exchange(source_->upload_due, false)) {
    shown_.reset();
    coming_.reset();
    uploaded_ = Size::None;
  }
  return !IsPlaceholder();
}

void StreamedTexture::SendPart() {
  if (!coming_ || coming_size_ < Wanted()) {
    coming_ = std::make_unique<GpuName>(GpuName::Kind::Texture);
    coming_size_ = Wanted();
    sent_levels_ = 0;
  }
  const auto levels = source_->AllLevels().subspan(coming_size_ == Size::Half);
  const bool in_parts = levels[0].Count() > kMostPixelsAtOnce;
  if (!coming_->Get()) {
    glBindTexture(GL_TEXTURE_2D, name_.Get());
    BindAlike(coming_->Make());
    // Told of all levels at once, the driver takes the memory once.
    glTexStorage2D(GL_TEXTURE_2D, static_cast<GLsizei>(levels.size()), GL_RGBA8, levels[0].width,
                   levels[0].height);
    if (in_parts) return;
  }
  glBindTexture(GL_TEXTURE_2D, coming_->Get());
  do {
    const Level& level = levels[sent_levels_];
    glTexSubImage2D(GL_TEXTURE_2D, static_cast<GLint>(sent_levels_), 0, 0, level.width, level.height, GL_RGBA,
                    GL_UNSIGNED_BYTE, level.pixels);
    if (++sent_levels_ == 1 && in_parts) return;
  } while (sent_levels_ < levels.size());

  shown_ = std::move(coming_);
  uploaded_ = coming_size_;
  frames_ = 0;
  ++changes_;
  Texture::Bind();
  source_->upload_due = false;
  int64_t bytes = 0;
  for (const Level& level : levels) bytes += static_cast<int64_t>(level.Count()) * 4;
  CountTexture(*this, bytes);
}

}  // namespace game
