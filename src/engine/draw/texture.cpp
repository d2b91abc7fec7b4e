/*
 * Keeps images for drawing, sends them to the graphics card when they are bound, and counts the
 * bytes they take. Decoding has two halves: the first reads the file on the calling thread, and
 * the function it returns makes the texture. Bind() compares the number of changes with the number
 * last sent, so whatever alters a texture raises the first and leaves the sending to the next
 * Bind(). Pixels that can be decoded again are dropped after sending, and failures end in the
 * check pattern.
 */
#include "engine/draw/texture.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <atomic>
#include <unordered_map>

#include "engine/base/error.h"
#include "engine/draw/image.h"
#include "engine/draw/png.h"
#include "engine/draw/streamed_texture.h"
#include "engine/draw/texture_loads.h"

namespace game {
namespace {

Image Checks() {
  Image image(32, 32);
  for (int y = 0; y < 32; ++y) {
    for (int x = 0; x < 32; ++x) {
      image.At(x, y) = (x / 8 + y / 8) % 2 ? Rgba(255, 0, 200) : Rgba(40, 20, 40);
    }
  }
  return image;
}

// Never destroyed, so that textures that die at the program's end can still remove themselves. It
// has no lock, so textures must be made, sent and destroyed on one thread.
std::unordered_map<const Texture*, int64_t>& TextureSizes() {
  static auto& sizes = *new std::unordered_map<const Texture*, int64_t>;
  return sizes;
}

int64_t BytesOf(const Image& image) { return static_cast<int64_t>(image.pixels.size()) * 4; }

// glGenerateMipmap draws each level in a pass of its own, for which a software driver keeps 100 MB.
void SendLevels(const Image& image, int level) {
  glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, image.width, image.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               image.pixels.data());
  // Ends at a single pixel: 32 by 32 gives six levels, 32, 16, 8, 4, 2 and 1.
  if (image.pixels.size() > 1) SendLevels(Halved(image), level + 1);
}

std::atomic<bool> streams_textures = false, decodes_when_drawn = false;
thread_local bool decodes_in_background = false;

// Null unless it is an image that is worth it.
std::function<std::unique_ptr<Texture>()> Stream(std::string& png, std::function<std::string()> read,
                                                 std::string_view name) {
  if (!streams_textures) return nullptr;
  const auto source = StreamedTexture::Start(png, std::move(read), !decodes_in_background);
  if (!source) return nullptr;
  return [source, name = std::string(name)]() -> std::unique_ptr<Texture> {
    auto texture = std::make_unique<StreamedTexture>(source);
    texture->SetName(name);
    return texture;
  };
}

}  // namespace

void DecodePicturesInBackground() { streams_textures = decodes_in_background = true; }

// Keeping the former value lets these objects nest. The flag belongs to the thread, so one must
// end on the thread that made it.
DecodingBeside::DecodingBeside() : before_(std::exchange(decodes_in_background, true)) {}
DecodingBeside::~DecodingBeside() { decodes_in_background = before_; }

void DecodePicturesWhenDrawn() { decodes_when_drawn = true; }

void CountTexture(const Texture& texture, int64_t bytes) { TextureSizes()[&texture] = bytes; }

int64_t TextureBytes() {
  int64_t sum = 0;
  for (const auto& [texture, bytes] : TextureSizes()) sum += bytes;
  return sum;
}

std::vector<std::pair<int64_t, std::string>> LargestTextures(size_t count) {
  std::vector<std::pair<int64_t, std::string>> textures;
  for (const auto& [texture, bytes] : TextureSizes()) textures.emplace_back(bytes, texture->Name());
  std::ranges::sort(textures, std::greater());
  textures.resize(std::min(count, textures.size()));
  return textures;
}

Texture::Texture(int width, int height) : width_(width), height_(height), image_(std::make_unique<Image>()) {}

Texture::Texture(Image image) : Texture(image.width, image.height) {
  *image_ = std::move(image);
  TextureSizes()[this] = BytesOf(*image_);
}

Texture::Texture(Image image, std::function<Image()> again) : Texture(std::move(image)) {
  again_ = std::move(again);
}

// The sizes are kept by address, and LargestTextures() asks each address for its name.
Texture::~Texture() { TextureSizes().erase(this); }

std::function<std::unique_ptr<Texture>()> Texture::Decode(std::string bytes, std::string_view name) {
  if (auto streamed = Stream(
          bytes, [bytes] { return bytes; }, name))
    return streamed;
  Image image;
  // Only the size is read here; the pixels stay empty until Bind() or Read() decodes them. A width
  // of 0 leads to the full decoding below, and if that throws, the width stays 0 and marks the
  // picture as broken.
  if (decodes_when_drawn) std::tie(image.width, image.height) = PngSize(bytes);
  try {
    if (image.width == 0) image = Image::ReadPng(bytes);
  } catch (const GameError& error) {
    LogError("picture ", name, ": ", error.what());
  }
  // The answer gives away what it holds, so it can be called only once.
  return [image = std::move(image), bytes = std::move(bytes), name = std::string(name)]() mutable {
    const bool broken = image.width == 0;
    auto texture = std::make_unique<Texture>(std::move(image),
                                             [bytes = std::move(bytes)] { return Image::ReadPng(bytes); });
    texture->SetName(std::move(name));
    if (broken) texture->Replace();
    return texture;
  };
}

std::function<std::unique_ptr<Texture>()> DecodePicture(std::function<std::string()> read,
                                                        std::string_view name) {
  std::string bytes = read();
  if (auto streamed = Stream(bytes, std::move(read), name)) return streamed;
  return Texture::Decode(std::move(bytes), name);
}

Texture& Texture::White() {
  static auto& white = *new Texture(Image(1, 1, {}));
  return white;
}

Texture& Texture::Placeholder() {
  static Texture& placeholder = []() -> Texture& {
    auto& made = *new Texture(Image());
    made.Replace();
    return made;
  }();
  return placeholder;
}

void Texture::Replace() {
  Write(Checks());
  // Must come after Write(), which clears the flag.
  is_placeholder_ = true;
}

void Texture::SetRepeat(Repeat repeat) {
  repeat_ = repeat;
  // The wrapping is set only in Send(), so a change of it must count as a change of the image.
  ++changes_;
}

Image Texture::Read() const { return image_->pixels.empty() && again_ ? again_() : *image_; }

void Texture::Write(Image image) {
  width_ = image.width;
  height_ = image.height;
  *image_ = std::move(image);
  // Otherwise Bind() would drop the new pixels after sending them, and later decode the old file
  // in their place.
  again_ = nullptr;
  ++changes_;
  is_placeholder_ = false;
}

void Texture::Bind() {
  if (!name_.Get() || sent_ != changes_) {
    try {
      image_->pixels.empty() && again_ ? Send(again_()) : Send(*image_);
    } catch (const std::exception& error) {
      // Replace() also forgets the way to decode, so a broken file is logged once and not tried
      // again at every drawing.
      LogError("picture ", Name(), ": ", error.what());
      Replace();
      Send(*image_);
    }
    // Without a way to get them again the pixels must stay, since a new graphics context needs
    // them once more.
    if (again_) *image_ = {};
  }
  glBindTexture(GL_TEXTURE_2D, name_.Get());
}

void Texture::Send(const Image& image) {
  sent_ = changes_;
  glBindTexture(GL_TEXTURE_2D, name_.Make());
  SendLevels(image, 0);
  // Each level has a quarter of the pixels of the one before, and 1 + 1/4 + 1/16 and so on comes
  // to 4/3.
  TextureSizes()[this] = BytesOf(image) * 4 / 3;  // with its smaller levels
  const auto wrap = [this](Repeat way) {
    return repeat_ == way || repeat_ == Repeat::Both ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  };
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap(Repeat::X));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap(Repeat::Y));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

}  // namespace game
