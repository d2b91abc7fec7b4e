#include "engine/draw/streamed_texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <atomic>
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
constexpr float kMaxMagnificationOfHalf = 0.42f, kMaxMagnificationOfHalfBackdrop = 0.6f;
constexpr float kTexelsPerUnit = 2;
// What is still growing into view finds its top level in memory for so long.
constexpr int kSettlingFrames = 20;
// A top level that nothing needs leaves later, when a scene that has just appeared takes no more time.
constexpr int kFramesToShrink = 150;
constexpr int kMostPixelsToSharpen = 1 << 18;  // at once, when it is suddenly drawn larger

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

// 0 by 0 unless it is an image that is worth a thread.
std::pair<int, int> SizeOfLargePng(std::string_view bytes) {
  constexpr int kLeastPixels = 1 << 16, kLongestSide = 1 << 13;
  const auto [width, height] = PngSize(bytes);
  if (std::max(width, height) > kLongestSide || width * height < kLeastPixels) return {};
  return {width, height};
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

// Giving much memory back takes as long as taking it.
template <class T>
void DropBeside(T memory) {
  TextureSender::Send([last = std::make_shared<T>(std::move(memory))] { return nullptr; });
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
  Source(std::string png, std::function<std::string()> read, std::pair<int, int> size)
      : size(size), read_(std::move(read)) {
    levels_ = std::async(std::launch::async,
                         [png = std::move(png)] { return std::make_unique<const Levels>(png); });
  }

  void Decode() {
    if (levels_.valid()) return;
    levels_ = std::async(std::launch::async, [this] {
      try {
        return std::make_unique<const Levels>(read_());
      } catch (const std::exception& error) {
        LogError("a picture's file is gone: ", error.what());
        is_lost_ = true;
        throw;
      }
    });
  }
  void Wait() const { levels_.wait(); }
  bool HasLevels() const { return levels_.valid(); }  // or will have them
  bool IsReady() const { return levels_.valid() && !IsDecoding() && !is_lost_; }
  // The file cannot be read any more, so that what is on the graphics card must do.
  bool IsLost() const { return is_lost_; }
  bool IsDecoding() const {
    return levels_.valid() && levels_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
  }
  auto Decoded() {
    Decode();
    return levels_;
  }
  // Waits for them; throws if the file is broken.
  std::span<const Level> AllLevels() { return Decoded().get()->All(); }
  void DropLevels() {
    if (IsReady()) DropBeside(std::exchange(levels_, {}));
  }
  Image Read() const { return Image::ReadPng(read_()); }

  const std::pair<int, int> size;
  bool upload_due = false;  // the graphics card has nothing of it, as in a new context

 private:
  const std::function<std::string()> read_;
  std::atomic<bool> is_lost_ = false;
  // Last, so that its thread has ended before the others go.
  std::shared_future<std::unique_ptr<const Levels>> levels_;
};

std::shared_ptr<StreamedTexture::Source> StreamedTexture::Start(std::string& png,
                                                                std::function<std::string()> read,
                                                                bool wait) {
  const auto size = SizeOfLargePng(png);
  if (size.first == 0) return nullptr;
  auto source = std::make_shared<Source>(std::move(png), std::move(read), size);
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
  CountTexture(*this, BytesAt(Size::Full));
  StreamedTextures().push_back(this);
}

// The levels below the top one are a third as large.
int64_t StreamedTexture::BytesAt(Size size) const {
  const int64_t top = int64_t{width_} * height_ * 4;
  return top / 3 + (size == Size::Full ? top : 0);
}

StreamedTexture::~StreamedTexture() {
  std::erase(StreamedTextures(), this);
  DropBeside(std::move(shown_));
  source_->DropLevels();
}

void StreamedTexture::UpdateAll() {
  bool uploaded = false;
  for (StreamedTexture* texture : StreamedTextures()) {
    if (!texture->IsDue() || std::exchange(uploaded, true)) continue;
    if (texture->Prepare()) texture->SendBeside();
  }
}

void StreamedTexture::LeaveAll() {
  for (StreamedTexture* texture : StreamedTextures()) {
    if (texture->is_kept_ || texture->need_ == Size::None) continue;
    texture->leaves_ = true;
    texture->need_ = Size::None;
    texture->frames_ = 0;
  }
}

bool StreamedTexture::HasAnyLeft() {
  return std::ranges::any_of(StreamedTextures(), [](const auto* texture) { return texture->leaves_; });
}

void AwaitPictures(bool await) { awaits_pictures = await; }

bool BringPictures(double end) {
  if (!awaits_pictures) return true;
  bool all = true;
  for (StreamedTexture* texture : StreamedTextures()) {
    if (!texture->IsThere()) all = texture->BringUntil(end) && all;
  }
  return all;
}

bool PicturesRest() { return std::ranges::all_of(StreamedTextures(), &StreamedTexture::Rests); }

bool StreamedTexture::Rests() const {
  return uploaded_ == Wanted() && !source_->HasLevels() && !coming_.valid();
}

bool StreamedTexture::BringUntil(double end) {
  source_->Decode();
  if (!source_->IsReady()) return false;
  if (!GpuName::HasContext()) return true;
  if (DeviceSeconds() < end && Prepare()) SendBeside();
  return IsThere();
}

bool StreamedTexture::IsDue() {
  if (IsPlaceholder()) return false;
  frames_ = std::min(frames_ + 1, kFramesToShrink);
  if (leaves_ && frames_ == kFramesToShrink && uploaded_ != Size::None) {
    DropBeside(std::move(shown_));
    uploaded_ = Size::None;
    ++changes_;  // the next drawing looks first whether the file is still there
    CountTexture(*this, 0);
  }
  if (uploaded_ == Wanted() || (uploaded_ > Wanted() && frames_ < kFramesToShrink)) {
    coming_ = {};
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
  if (leaves_) return Size::None;
  return need_ != Size::None ? need_ : SizeAtScale(expected_scale_);
}

void StreamedTexture::Require(float magnification) { need_ = std::max(need_, SizeFor(magnification)); }

bool StreamedTexture::UploadAhead(float scale) {
  if (IsPlaceholder()) return true;
  leaves_ = false;
  need_ = std::max(need_, SizeAtScale(scale));
  if (uploaded_ >= need_ || source_->IsLost()) return true;
  source_->Decode();
  if (!source_->IsReady()) return false;
  if (Prepare()) SendBeside();
  return uploaded_ >= need_ || IsPlaceholder();
}

Image StreamedTexture::Read() const { return IsPlaceholder() ? Texture::Read() : source_->Read(); }

void StreamedTexture::Bind() {
  leaves_ = false;
  if (!Prepare()) return;
  const bool is_small = source_->size.first * source_->size.second <= kMostPixelsToSharpen;
  const bool grows = is_small && uploaded_ == Size::Half && need_ == Size::Full && source_->IsReady();
  if (!shown_ || grows) Show(Making(Wanted())(), Wanted());
  glBindTexture(GL_TEXTURE_2D, shown_->Get());
}

// False if the file is broken.
bool StreamedTexture::Prepare() {
  Texture::Bind();
  if (std::exchange(source_->upload_due, false)) {
    shown_.reset();
    coming_ = {};
    uploaded_ = Size::None;
  }
  return !IsPlaceholder();
}

// For any thread with a context.
std::function<std::unique_ptr<GpuName>()> StreamedTexture::Making(Size size) const {
  return [levels = source_->Decoded(), half = size == Size::Half] {
    const auto sent = levels.get()->All().subspan(half);
    auto made = std::make_unique<GpuName>(GpuName::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, made->Make());
    // Told of all levels at once, the driver takes the memory once.
    glTexStorage2D(GL_TEXTURE_2D, static_cast<GLsizei>(sent.size()), GL_RGBA8, sent[0].width, sent[0].height);
    for (GLint i = 0; const Level& level : sent)
      glTexSubImage2D(GL_TEXTURE_2D, i++, 0, 0, level.width, level.height, GL_RGBA, GL_UNSIGNED_BYTE,
                      level.pixels);
    return made;
  };
}

// Begins it, or shows what has arrived.
void StreamedTexture::SendBeside() {
  if (!coming_.valid() || coming_size_ < Wanted()) {
    coming_size_ = Wanted();
    coming_ = TextureSender::Send(Making(coming_size_));
  }
  if (coming_.wait_for(std::chrono::seconds(0)) != std::future_status::timeout)
    Show(coming_.get(), coming_size_);
}

void StreamedTexture::Show(std::unique_ptr<GpuName> made, Size size) {
  coming_ = {};
  if (!made->Get()) return;  // for a context that is gone
  glBindTexture(GL_TEXTURE_2D, name_.Get());
  BindAlike(made->Get());
  DropBeside(std::exchange(shown_, std::move(made)));
  uploaded_ = size;
  frames_ = 0;
  ++changes_;
  Texture::Bind();
  source_->upload_due = false;
  CountTexture(*this, BytesAt(size));
}

}  // namespace game
