/*
 * Wraps snappy's raw calls, sizing each output buffer before the library writes into it.
 */
#include "net/compression.h"

#include <snappy.h>

namespace game {
namespace {

constexpr size_t kLargestReply = 8 << 20;

const char* Chars(ByteView bytes) { return reinterpret_cast<const char*>(bytes.data()); }

}  // namespace

Bytes Compress(ByteView data) {
  // Room for the worst case, since RawCompress checks no bounds; the resize below trims it.
  Bytes packed(snappy::MaxCompressedLength(data.size()));
  size_t size = 0;
  snappy::RawCompress(Chars(data), data.size(), reinterpret_cast<char*>(packed.data()), &size);
  packed.resize(size);
  return packed;
}

Bytes Uncompress(ByteView data) {
  size_t size = 0;
  if (!snappy::GetUncompressedLength(Chars(data), data.size(), &size)) throw GameError("no packed data");
  // The size is the packed data's own claim, so it is checked before memory is allocated for it.
  if (size > kLargestReply) throw GameError(Join("packed data of ", size, " bytes"));
  Bytes plain(size);
  if (!snappy::RawUncompress(Chars(data), data.size(), reinterpret_cast<char*>(plain.data()))) {
    throw GameError("broken packed data");
  }
  return plain;
}

}  // namespace game
