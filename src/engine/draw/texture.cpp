#include "engine/draw/texture.h"

#include <GLES3/gl3.h>

#include <future>
#include <unordered_map>

#include "engine/base/error.h"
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

std::unordered_map<const Texture*, int64_t>& TextureSizes() {
  static auto& sizes = *new std::unordered_map<const Texture*, int64_t>;
  return sizes;
}

int64_t BytesOf(const Image& image) { return static_cast<int64_t>(image.pixels.size()) * 4; }

thread_local bool decodes_in_background = false;

// From the file's header; 0 by 0 unless it is an image that is worth a thread.
std::pair<int, int> SizeOfLargePng(std::string_view bytes) {
  constexpr uint64_t kLeastPixels = 1 << 16, kLongestSide = 1 << 13;
  if (bytes.size() < 24 || bytes.substr(12, 4) != "IHDR") return {};
  uint64_t sides[2] = {};
  for (size_t i = 0; i < 8; ++i) sides[i / 4] = sides[i / 4] << 8 | static_cast<uint8_t>(bytes[16 + i]);
  if (std::max(sides[0], sides[1]) > kLongestSide || sides[0] * sides[1] < kLeastPixels) return {};
  return {static_cast<int>(sides[0]), static_cast<int>(sides[1])};
}

// Returns the pixels that a thread has decoded meanwhile; later calls decode them anew.
std::function<Image()> DecodeAhead(std::string bytes) {
  const auto decode = [file = std::make_shared<std::string>(std::move(bytes))] {
    return Image::ReadPng(*file);
  };
  const auto ahead = std::make_shared<std::future<Image>>(std::async(std::launch::async, decode));
  return [decode, ahead] { return ahead->valid() ? ahead->get() : decode(); };
}

}  // namespace

void DecodePicturesInBackground() { decodes_in_background = true; }

int64_t TextureBytes() {
  int64_t sum = 0;
  for (const auto& [texture, bytes] : TextureSizes()) sum += bytes;
  return sum;
}

Texture::Texture(Image image) : width_(image.width), height_(image.height), image_(std::move(image)) {
  TextureSizes()[this] = BytesOf(image_);
}

Texture::Texture(Image image, std::function<Image()> again) : Texture(std::move(image)) {
  again_ = std::move(again);
}

Texture::~Texture() { TextureSizes().erase(this); }

std::function<std::unique_ptr<Texture>()> Texture::Decode(std::string bytes, std::string_view name) {
  if (const auto size = SizeOfLargePng(bytes); decodes_in_background && size.first > 0) {
    return [size, pixels = DecodeAhead(std::move(bytes)), name = std::string(name)] {
      auto texture = std::make_unique<Texture>(Image(), pixels);
      std::tie(texture->width_, texture->height_) = size;
      texture->SetName(name);
      TextureSizes()[texture.get()] = int64_t{size.first} * size.second * 4;
      return texture;
    };
  }
  Image image;
  try {
    image = Image::ReadPng(bytes);
  } catch (const GameError& error) {
    LogError("picture ", name, ": ", error.what());
  }
  return [image = std::move(image), bytes = std::move(bytes), name = std::string(name)]() mutable {
    const bool broken = image.pixels.empty();
    auto texture = std::make_unique<Texture>(std::move(image),
                                             [bytes = std::move(bytes)] { return Image::ReadPng(bytes); });
    texture->SetName(std::move(name));
    if (broken) texture->Replace();
    return texture;
  };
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
  is_placeholder_ = true;
}

void Texture::SetRepeat(Repeat repeat) {
  repeat_ = repeat;
  ++changes_;
}

Image Texture::Read() const { return image_.pixels.empty() && again_ ? again_() : image_; }

void Texture::Write(Image image) {
  width_ = image.width;
  height_ = image.height;
  image_ = std::move(image);
  again_ = nullptr;
  ++changes_;
  is_placeholder_ = false;
}

void Texture::Bind() {
  if (!name_.Get() || sent_ != changes_) {
    try {
      image_.pixels.empty() ? Send(Read()) : Send(image_);
    } catch (const std::exception& error) {
      LogError("picture ", Name(), ": ", error.what());
      Replace();
      Send(image_);
    }
    if (again_) image_ = {};
  }
  glBindTexture(GL_TEXTURE_2D, name_.Get());
}

void Texture::Send(const Image& image) {
  sent_ = changes_;
  glBindTexture(GL_TEXTURE_2D, name_.Make());
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, image.width, image.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               image.pixels.data());
  glGenerateMipmap(GL_TEXTURE_2D);
  TextureSizes()[this] = BytesOf(image) * 4 / 3;
  const auto wrap = [this](Repeat way) {
    return repeat_ == way || repeat_ == Repeat::Both ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  };
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap(Repeat::X));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap(Repeat::Y));
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

}  // namespace game
