/*
 * Converts UTF-8 text to and from other encodings, hashes it, and packs texts and pictures. Encode
 * and Decode do the conversion, and the Base64 pair only wraps them. ZipCompressImage chains the
 * others: the picture is resized, written as Base64, gzipped and written as Base64 again.
 */
#include "core/encodings.h"

#define ZLIB_CONST
#include <zlib.h>

#include <algorithm>

#include "core/base64.h"
#include "engine/base/error.h"
#include "engine/draw/image.h"
#include "engine/text.h"

namespace game {
namespace {

// The colour at a point, whose coordinates run from 0 to 1, mixed from the four pixels around it.
Rgba SampleImage(const Image& image, float u, float v) {
  // With a width of 5, u = 0.5 gives x = 2.5, so pixels 2 and 3 count half each. u and v must stay
  // below 1, or `left` and `low` would leave the image. The right and high neighbours are held to
  // the last pixel, which then mixes with itself.
  const float x = u * static_cast<float>(image.width), y = v * static_cast<float>(image.height);
  const int left = static_cast<int>(x), right = std::min(left + 1, image.width - 1);
  const int low = static_cast<int>(y), high = std::min(low + 1, image.height - 1);
  const Rgba corners[] = {image.At(left, low), image.At(right, low), image.At(left, high),
                          image.At(right, high)};
  const auto mix = [&](uint8_t Rgba::*channel) {
    // Corners 0 and 1 lie in the row `low`, 2 and 3 in the row `high`. Each row is mixed along x
    // first, then the two results along y.
    const auto row = [&](int first) {
      return std::lerp(corners[first].*channel, corners[first + 1].*channel, x - std::floor(x));
    };
    return static_cast<uint8_t>(std::lround(std::lerp(row(0), row(2), y - std::floor(y))));
  };
  // Alpha is not mixed, so the transparency of the source does not reach the result.
  return {mix(&Rgba::r), mix(&Rgba::g), mix(&Rgba::b)};
}

}  // namespace

std::string Encode(std::string_view text, Encoding encoding) {
  if (encoding == Encoding::UTF8) return std::string(text);
  if (encoding != Encoding::Unicode) return ToCodePage936(text);
  std::string bytes;
  // U+4E2D becomes the bytes 2D 4E. A character beyond U+FFFF is two units and so takes four
  // bytes.
  for (const char16_t unit : ToUtf16(text)) bytes += {static_cast<char>(unit), static_cast<char>(unit >> 8)};
  return bytes;
}

std::string Decode(std::string_view bytes, Encoding encoding) {
  if (encoding == Encoding::UTF8) return ToUtf8(ToUtf16(bytes));  // replaces what is no UTF-8
  if (encoding != Encoding::Unicode) return FromCodePage936(bytes);
  std::u16string units;
  // The casts to uint8_t come first because char may be signed: a byte such as 0xFF would
  // otherwise widen to a negative number and spoil the other half of the unit.
  for (size_t i = 0; i + 1 < bytes.size(); i += 2)
    units += static_cast<char16_t>(static_cast<uint8_t>(bytes[i]) | static_cast<uint8_t>(bytes[i + 1]) << 8);
  // A single byte left at the end is no whole unit; it shows as a replacement character instead of
  // vanishing.
  if (bytes.size() % 2) units += u'\uFFFD';
  return ToUtf8(units);
}

namespace MUtils {

std::string EncodeBase64(Encoding encode, std::string_view source) {
  return ToBase64(Encode(source, encode));
}
std::string DecodeBase64(Encoding encode, std::string_view result) {
  return Decode(FromBase64(result), encode);
}

int32_t JavaHashCode(std::string_view value) {
  // Unsigned arithmetic wraps around as Java's int does, while signed overflow would be undefined
  // here. "ab" gives 31 * 97 + 98 = 3105.
  uint32_t hash = 0;
  for (const char16_t unit : ToUtf16(value)) hash = 31 * hash + unit;
  return static_cast<int32_t>(hash);
}

std::string ZipCompress(std::string_view content) {
  // Adding 16 to the window bits makes zlib write a gzip header and trailer instead of its own.
  constexpr int kGzipWindow = MAX_WBITS + 16, kMemoryLevel = 8;
  z_stream stream = {};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipWindow, kMemoryLevel, Z_DEFAULT_STRATEGY))
    throw GameError("can't start compressing");
  // The buffer has room for the worst case, so a single call with Z_FINISH can complete the
  // stream. It is cut to the real size afterwards.
  std::string packed(deflateBound(&stream, content.size()), '\0');
  stream.next_in = reinterpret_cast<const Bytef*>(content.data());
  stream.avail_in = static_cast<uInt>(content.size());
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = static_cast<uInt>(packed.size());
  const int result = deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  // Checked only after deflateEnd, so that the stream's memory is released on failure too.
  if (result != Z_STREAM_END) throw GameError("can't compress");
  LogInfo("before: ", content.size());
  LogInfo("after: ", packed.size());
  return packed;
}

std::string ZipCompressImage(std::string_view png) {
  return ToBase64(ZipCompress(ToBase64(Image_Resize(png))));
}

std::string Image_Resize(std::string_view png) {
  constexpr int kWidth = 600, kHeight = 300;
  const Image source = Image::ReadPng(png);
  Image resized(kWidth, kHeight);
  for (int y = 0; y < kHeight; ++y) {
    for (int x = 0; x < kWidth; ++x)
      resized.At(x, y) = SampleImage(source, static_cast<float>(x) / kWidth, static_cast<float>(y) / kHeight);
  }
  return resized.WritePng();
}

}  // namespace MUtils
}  // namespace game
