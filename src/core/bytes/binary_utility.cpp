#include "core/bytes/binary_utility.h"

namespace game::BinaryUtility {
namespace {

constexpr auto crc16_table = [] {
  std::array<uint16_t, 256> table;
  for (unsigned n = 0; n < table.size(); ++n) {
    unsigned crc = n;
    for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xA001 : 0);
    table[n] = static_cast<uint16_t>(crc);
  }
  return table;
}();

// A stated size never makes a buffer longer than it is.
size_t UsableSize(Source buffer, int32_t stated) {
  return stated == -1 ? buffer.size() : std::min(buffer.size(), static_cast<size_t>(std::max(stated, 0)));
}

}  // namespace

bool readBytes(Source buffer, int32_t& index, Target destBuffer, int32_t bufferSize, int32_t destBufferSize,
               int32_t readSize) {
  if (readSize == -1) readSize = static_cast<int32_t>(destBuffer.size());
  if (!Fits(UsableSize(destBuffer, destBufferSize), 0, readSize) ||
      !Fits(UsableSize(buffer, bufferSize), index, readSize))
    return false;
  memcpyObject(destBuffer, buffer, 0, index, readSize);
  index += readSize;
  return true;
}

bool writeBytes(Target buffer, int32_t& index, Source sourceBuffer, int32_t bufferSize,
                int32_t sourceBufferSize, int32_t writeSize) {
  if (writeSize == -1) writeSize = static_cast<int32_t>(sourceBuffer.size());
  if (!Fits(UsableSize(sourceBuffer, sourceBufferSize), 0, writeSize) ||
      !Fits(UsableSize(buffer, bufferSize), index, writeSize))
    return false;
  memcpyObject(buffer, sourceBuffer, index, 0, writeSize);
  index += writeSize;
  return true;
}

bool isMemoryEqual(Source buffer0, Source buffer1, int32_t length, int32_t offset0, int32_t offset1) {
  return Fits(buffer0.size(), offset0, length) && Fits(buffer1.size(), offset1, length) &&
         std::ranges::equal(Range(buffer0, offset0, length), Range(buffer1, offset1, length));
}

void memcpy(std::span<std::byte> dest, std::span<const std::byte> src, int32_t destByteOffset,
            int32_t srcByteOffset, int32_t byteCount) {
  memcpyObject(dest, src, destByteOffset, srcByteOffset, byteCount);
}

std::vector<uint8_t> stringToBytes(std::string_view str, Encoding encoding) {
  const std::string bytes = Encode(str, encoding);
  return {bytes.begin(), bytes.end()};
}

std::string bytesToString(Source bytes, Encoding encoding) {
  return removeLastZero(Decode(std::string(bytes.begin(), bytes.end()), encoding));
}

std::string bytesToString(Source bytes, int32_t startIndex, int32_t count, Encoding encoding) {
  return bytesToString(Range(bytes, startIndex, count), encoding);
}

std::string removeLastZero(std::string_view str) { return std::string(str.substr(0, str.find('\0'))); }

std::string convertStringFormat(std::string_view str, Encoding source, Encoding target) {
  return bytesToString(stringToBytes(str, source), target);
}

uint16_t crc16_byte(uint16_t crc, uint8_t data) { return crc >> 8 ^ crc16_table[(crc ^ data) & 0xFF]; }

uint16_t crc16(uint16_t crc, Source buffer, int32_t len, int32_t bufferOffset) {
  for (const uint8_t byte : Range(buffer, bufferOffset, len)) crc = crc16_byte(crc, byte);
  return crc;
}

}  // namespace game::BinaryUtility
