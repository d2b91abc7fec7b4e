#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/encodings.h"
#include "engine/base/error.h"

// Numbers in byte buffers, low byte first unless `inverse`. What does not fit at the index, also at a
// negative one, is refused and leaves the index where it was.
namespace game::BinaryUtility {

using Source = std::span<const uint8_t>;
using Target = std::span<uint8_t>;

constexpr bool Fits(size_t size, int64_t offset, int64_t count) {
  return offset >= 0 && count >= 0 && count <= static_cast<int64_t>(size) - offset;
}

// Throws GameError for a range that does not fit.
template <class T>
std::span<T> Range(std::span<T> items, int32_t offset, int32_t count) {
  if (!Fits(items.size(), offset, count)) throw GameError("the range lies outside the buffer");
  return items.subspan(static_cast<size_t>(offset), static_cast<size_t>(count));
}

template <class T>
std::array<uint8_t, sizeof(T)> toBytes(T value, bool inverse = false) {
  auto bytes = std::bit_cast<std::array<uint8_t, sizeof(T)>>(value);
  if (inverse != (std::endian::native == std::endian::big)) std::ranges::reverse(bytes);
  return bytes;
}

template <class T>
T Read(Source buffer, int32_t& index, bool& success, bool inverse = false) {
  success = Fits(buffer.size(), index, sizeof(T));
  if (!success) return T();
  std::array<uint8_t, sizeof(T)> bytes;
  for (uint8_t& byte : bytes) byte = buffer[static_cast<size_t>(index++)];
  if (inverse != (std::endian::native == std::endian::big)) std::ranges::reverse(bytes);
  if constexpr (std::is_same_v<T, bool>) {
    return bytes[0] != 0;
  } else {
    return std::bit_cast<T>(bytes);
  }
}

template <class T>
bool Write(Target buffer, int32_t& index, T value, bool inverse = false) {
  if (!Fits(buffer.size(), index, sizeof(T))) return false;
  for (const uint8_t byte : toBytes(value, inverse)) buffer[static_cast<size_t>(index++)] = byte;
  return true;
}

// The operations on one type of number, as objects, so that they keep their default arguments.
template <class T>
struct Operations {
  static constexpr auto read = [](Source buffer, int32_t& index, bool& success, bool inverse = false) {
    return Read<T>(buffer, index, success, inverse);
  };
  static constexpr auto write = [](Target buffer, int32_t& index, T value, bool inverse = false) {
    return Write(buffer, index, value, inverse);
  };
  // Ends at the first element that does not fit, which becomes 0. A negative count means all.
  static constexpr auto read_all = [](Source buffer, int32_t& index, std::span<T> dest, int32_t count = -1) {
    bool success = true;
    for (T& value : count < 0 ? dest : Range(dest, 0, count)) {
      value = Read<T>(buffer, index, success);
      if (!success) break;
    }
    return success;
  };
  static constexpr auto write_all = [](Target buffer, int32_t& index, std::span<const T> source,
                                       int32_t count = -1) {
    bool success = true;
    for (const T value : count < 0 ? source : Range(source, 0, count)) success &= Write(buffer, index, value);
    return success;
  };
  // Leaves bytes of another length alone.
  static constexpr auto fill = [](T value, Target bytes, bool inverse = false) {
    if (bytes.size() == sizeof(T)) std::ranges::copy(toBytes(value, inverse), bytes.begin());
  };
  // 0 from too few bytes.
  static constexpr auto from = [](Source array) {
    int32_t index = 0;
    bool success = false;
    return Read<T>(array, index, success);
  };
};

inline constexpr auto readBool = Operations<bool>::read;
inline constexpr auto readByte = Operations<uint8_t>::read;
inline constexpr auto readShort = Operations<int16_t>::read;
inline constexpr auto readUShort = Operations<uint16_t>::read;
inline constexpr auto readInt = Operations<int32_t>::read;
inline constexpr auto readUInt = Operations<uint32_t>::read;
inline constexpr auto readLong = Operations<int64_t>::read;
inline constexpr auto readULong = Operations<uint64_t>::read;
inline constexpr auto readFloat = Operations<float>::read;

inline constexpr auto writeBool = Operations<bool>::write;
inline constexpr auto writeByte = Operations<uint8_t>::write;
inline constexpr auto writeShort = Operations<int16_t>::write;
inline constexpr auto writeUShort = Operations<uint16_t>::write;
inline constexpr auto writeInt = Operations<int32_t>::write;
inline constexpr auto writeUInt = Operations<uint32_t>::write;
inline constexpr auto writeLong = Operations<int64_t>::write;
inline constexpr auto writeULong = Operations<uint64_t>::write;
inline constexpr auto writeFloat = Operations<float>::write;

inline constexpr auto readBools = Operations<bool>::read_all;
inline constexpr auto readShorts = Operations<int16_t>::read_all;
inline constexpr auto readUShorts = Operations<uint16_t>::read_all;
inline constexpr auto readInts = Operations<int32_t>::read_all;
inline constexpr auto readUInts = Operations<uint32_t>::read_all;
inline constexpr auto readLongs = Operations<int64_t>::read_all;
inline constexpr auto readFloats = Operations<float>::read_all;

inline constexpr auto writeBools = Operations<bool>::write_all;
inline constexpr auto writeShorts = Operations<int16_t>::write_all;
inline constexpr auto writeUShorts = Operations<uint16_t>::write_all;
inline constexpr auto writeInts = Operations<int32_t>::write_all;
inline constexpr auto writeUInts = Operations<uint32_t>::write_all;
inline constexpr auto writeLongs = Operations<int64_t>::write_all;
inline constexpr auto writeFloats = Operations<float>::write_all;

inline constexpr auto shortToBytes = Operations<int16_t>::fill;
inline constexpr auto intToBytes = Operations<int32_t>::fill;
inline constexpr auto uintToBytes = Operations<uint32_t>::fill;

inline constexpr auto bytesToByte = Operations<uint8_t>::from;
inline constexpr auto bytesToShort = Operations<int16_t>::from;
inline constexpr auto bytesToUShort = Operations<uint16_t>::from;
inline constexpr auto bytesToInt = Operations<int32_t>::from;
inline constexpr auto bytesToUInt = Operations<uint32_t>::from;
inline constexpr auto bytesToFloat = Operations<float>::from;

// A size of -1 is that of the buffer; for the count, that of the block.
bool readBytes(Source buffer, int32_t& index, Target destBuffer, int32_t bufferSize = -1,
               int32_t destBufferSize = -1, int32_t readSize = -1);
bool writeBytes(Target buffer, int32_t& index, Source sourceBuffer, int32_t bufferSize = -1,
                int32_t sourceBufferSize = -1, int32_t writeSize = -1);
bool isMemoryEqual(Source buffer0, Source buffer1, int32_t length, int32_t offset0 = 0, int32_t offset1 = 0);

// These four throw GameError for a range outside its array. Ranges may overlap.
void memcpy(std::span<std::byte> dest, std::span<const std::byte> src, int32_t destByteOffset,
            int32_t srcByteOffset, int32_t byteCount);
template <class T>
void memcpyObject(std::span<T> dest, std::span<const T> src, int32_t destOffset, int32_t srcOffset,
                  int32_t count) {
  const auto from = Range(src, srcOffset, count);
  const auto to = Range(dest, destOffset, count);
  if (std::less<const T*>()(from.data(), to.data())) {
    std::copy_backward(from.begin(), from.end(), to.end());
  } else if (from.data() != to.data()) {
    std::ranges::copy(from, to.begin());
  }
}
template <class T>
void memmove(std::span<T> data, int32_t dest, int32_t src, int32_t count) {
  if (count > 0) memcpyObject<T>(data, data, dest, src, count);
}
template <class T>
void memset(std::span<T> p, const T& value, int32_t length = -1) {
  std::ranges::fill(length == -1 ? p : Range(p, 0, length), value);
}

constexpr Encoding getGB2312() { return Encoding::GB2312; }
constexpr Encoding getGBK() { return Encoding::GBK; }
std::vector<uint8_t> stringToBytes(std::string_view str, Encoding encoding = Encoding::UTF8);
// The text ends before its first zero character.
std::string bytesToString(Source bytes, Encoding encoding = Encoding::UTF8);
std::string bytesToString(Source bytes, int32_t startIndex, int32_t count,
                          Encoding encoding = Encoding::UTF8);
std::string removeLastZero(std::string_view str);
// Writes the text in one encoding and reads these bytes in the other.
std::string convertStringFormat(std::string_view str, Encoding source, Encoding target);
inline std::string UTF8ToUnicode(std::string_view str) {
  return convertStringFormat(str, Encoding::UTF8, Encoding::Unicode);
}
inline std::string UTF8ToGB2312(std::string_view str) {
  return convertStringFormat(str, Encoding::UTF8, Encoding::GB2312);
}
inline std::string UnicodeToUTF8(std::string_view str) {
  return convertStringFormat(str, Encoding::Unicode, Encoding::UTF8);
}
inline std::string UnicodeToGB2312(std::string_view str) {
  return convertStringFormat(str, Encoding::Unicode, Encoding::GB2312);
}
inline std::string GB2312ToUTF8(std::string_view str) {
  return convertStringFormat(str, Encoding::GB2312, Encoding::UTF8);
}
inline std::string GB2312ToUnicode(std::string_view str) {
  return convertStringFormat(str, Encoding::GB2312, Encoding::Unicode);
}

// Reflected, with the polynomial 0x8005: from 0 it is CRC-16/ARC, from 0xFFFF CRC-16/MODBUS.
uint16_t crc16_byte(uint16_t crc, uint8_t data);
uint16_t crc16(uint16_t crc, Source buffer, int32_t len, int32_t bufferOffset = 0);

constexpr int32_t countBits(uint8_t byte) { return std::popcount(byte); }
constexpr int32_t getBit(uint8_t value, int32_t pos) { return value >> (pos & 31) & 1; }
template <std::integral T>
constexpr int32_t getHightestBit(T value) {
  return static_cast<std::make_signed_t<T>>(value) < 0;
}
template <std::integral T>
constexpr void setHighestBit(T& value, int32_t bit) {
  constexpr auto kBit = static_cast<T>(uint64_t{1} << (8 * sizeof(T) - 1));
  value = static_cast<T>(bit != 0 ? value | kBit : value & ~kBit);
}

}  // namespace game::BinaryUtility
