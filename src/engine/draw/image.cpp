/*
 * Converts between PNG files and pictures in memory, with libpng doing the coding. Reading turns
 * the rows round and multiplies colours by alpha; writing undoes both on a copy. The free ReadPng
 * decodes into memory that its caller provides once the size is known, and Image::ReadPng uses it
 * to fill a new image.
 */
#include "engine/draw/image.h"

#include <png.h>
#include <sys/mman.h>

#include <memory>
#include <span>

#include "engine/base/error.h"
#include "engine/draw/png.h"

namespace game {
namespace {

// No image of the game comes near; a broken header shall not ask for all memory.
constexpr uint32_t kMaxPixels = 8192u * 8192u;

// Touching fresh memory page by page takes longer than decoding into it.
void PreferLargePages([[maybe_unused]] void* memory, [[maybe_unused]] size_t bytes) {
#ifdef MADV_HUGEPAGE
  constexpr size_t kLargePage = 2 << 20;
  // Moves the start up to the next 2 MiB boundary and shrinks the byte count to match. It yields
  // null if no whole large page is left, so small pictures are skipped.
  if (std::align(kLargePage, kLargePage, memory, bytes))
    madvise(memory, bytes / kLargePage * kLargePage, MADV_HUGEPAGE);
#endif
}

uint8_t Byte(float part) { return TruncTo<uint8_t>(std::clamp(part, 0.0f, 1.0f) * 255 + 0.5f); }

}  // namespace

Rgba::Rgba(Color color) : r(Byte(color.r)), g(Byte(color.g)), b(Byte(color.b)), a(Byte(color.a)) {}

Image::Image(int width, int height, Rgba fill) : width(width), height(height) {
  const size_t count = static_cast<size_t>(width) * static_cast<size_t>(height);
  // Reserving leaves the memory untouched, so the advice comes before assign writes to the pages.
  pixels.reserve(count);
  PreferLargePages(pixels.data(), count * sizeof(Rgba));
  pixels.assign(count, fill);
}

Rgba& Image::At(int x, int y) {
  if (x < 0 || y < 0 || x >= width || y >= height) {
    throw GameError(Join("pixel ", x, ", ", y, " of a picture of ", width, " x ", height));
  }
  return pixels[static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x)];
}

Image Image::ReadPng(std::string_view bytes) {
  Image image;
  game::ReadPng(bytes, [&image](int width, int height) {
    image = Image(width, height);
    return image.pixels.data();
  });
  return image;
}

void ReadPng(std::string_view bytes, const std::function<Rgba*(int width, int height)>& room) {
  png_image png = {};
  png.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) throw GameError(png.message);
  // Dividing avoids a product that could overflow: at a width of 100000, up to 671 rows pass.
  if (png.height > kMaxPixels / std::max(png.width, 1u)) {
    png_image_free(&png);
    throw GameError(Join("picture of ", png.width, " x ", png.height, " is too large"));
  }
  png.format = PNG_FORMAT_RGBA;
  const auto width = static_cast<int>(png.width), height = static_cast<int>(png.height);
  // The callback must return room for width times height pixels.
  const std::span pixels(room(width, height), size_t{png.width} * png.height);
  // A negative stride turns the rows round.
  if (!png_image_finish_read(&png, nullptr, pixels.data(), -width * 4, nullptr)) {
    throw GameError(png.message);
  }
  // Fully clear pixels lose their hidden colour. Others are scaled and rounded: 200 at alpha 128
  // becomes 100.
  for (Rgba& pixel : pixels) {
    if (pixel.a == 0) pixel = {0, 0, 0, 0};
    if (pixel.a == 255 || pixel.a == 0) continue;
    const auto multiply = [&pixel](uint8_t part) {
      return static_cast<uint8_t>((part * pixel.a + 127) / 255);
    };
    pixel = {multiply(pixel.r), multiply(pixel.g), multiply(pixel.b), pixel.a};
  }
}

std::pair<int, int> PngSize(std::string_view bytes) {
  // The first chunk's type stands at byte 12, followed by width and height, four bytes each with
  // the highest first. Bytes 0, 0, 1, 44 give 300. Unusable input gives 0 by 0.
  if (bytes.size() < 24 || bytes.substr(12, 4) != "IHDR") return {};
  uint64_t sides[2] = {};
  for (size_t i = 0; i < 8; ++i) sides[i / 4] = sides[i / 4] << 8 | static_cast<uint8_t>(bytes[16 + i]);
  // The sides are also checked singly, because a huge width times a height of 0 would pass as a
  // product.
  if (std::max(sides[0], sides[1]) > kMaxPixels || sides[0] * sides[1] > kMaxPixels) return {};
  return {static_cast<int>(sides[0]), static_cast<int>(sides[1])};
}

std::string Image::WritePng() const {
  std::vector<Rgba> plain = pixels;
  for (Rgba& pixel : plain) {
    // Skipping alpha 0 also avoids dividing by it. Rounding can cost a step: 100 at alpha 128
    // returns as 199, not 200.
    if (pixel.a == 255 || pixel.a == 0) continue;
    const auto divide = [&pixel](uint8_t part) {
      return static_cast<uint8_t>(std::min(255, (part * 255 + pixel.a / 2) / pixel.a));
    };
    pixel = {divide(pixel.r), divide(pixel.g), divide(pixel.b), pixel.a};
  }
  png_image png = {};
  png.version = PNG_IMAGE_VERSION;
  png.format = PNG_FORMAT_RGBA;
  png.width = static_cast<png_uint_32>(width);
  png.height = static_cast<png_uint_32>(height);
  // Room for the largest possible result, cut to the written size afterwards.
  std::string bytes(PNG_IMAGE_PNG_SIZE_MAX(png), '\0');
  png_alloc_size_t size = bytes.size();
  if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, plain.data(), -width * 4, nullptr)) {
    throw GameError(png.message);
  }
  bytes.resize(size);
  return bytes;
}

}  // namespace game
