#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/error.h"

namespace game {

using Bytes = std::vector<uint8_t>;
using ByteView = std::span<const uint8_t>;

inline ByteView AsBytes(std::string_view text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

// Reads big-endian values. Every length is checked against the bytes that are left; reading past the end
// throws GameError and consumes nothing.
class WireReader {
 public:
  explicit WireReader(ByteView bytes) : start_(bytes.data()), at_(start_), end_(start_ + bytes.size()) {}

  template <std::integral T>
  T Read() {
    std::make_unsigned_t<T> value = 0;
    std::memcpy(&value, Take(sizeof(T)), sizeof(T));
    if constexpr (sizeof(T) == 2) value = __builtin_bswap16(value);
    if constexpr (sizeof(T) == 4) value = __builtin_bswap32(value);
    if constexpr (sizeof(T) == 8) value = __builtin_bswap64(value);
    return static_cast<T>(value);
  }

  // An int32 byte count, then UTF-8.
  std::string_view ReadText() {
    const size_t size = ReadCount(1);
    return {reinterpret_cast<const char*>(Take(size)), size};
  }

  // An int32 count of things that take at least `least_size` bytes each: what cannot fit throws, so that a
  // hostile count is never allocated.
  size_t ReadCount(size_t least_size) {
    const auto count = Read<int32_t>();
    if (count < 0 || static_cast<size_t>(count) * least_size > Left()) {
      at_ -= sizeof(int32_t);
      Fail(count);
    }
    return static_cast<size_t>(count);
  }

  ByteView ReadBytes(size_t count) { return {Take(count), count}; }

  size_t Left() const { return static_cast<size_t>(end_ - at_); }
  size_t Position() const { return static_cast<size_t>(at_ - start_); }

 private:
  const uint8_t* Take(size_t count) {
    if (count > Left()) Fail(static_cast<int64_t>(count));
    const uint8_t* from = at_;
    at_ += count;
    return from;
  }
  [[noreturn]] void Fail(int64_t wanted) const {
    throw GameError(Join("message broken at byte ", Position(), ": ", wanted, " wanted, ", Left(), " left"));
  }

  const uint8_t* start_;
  const uint8_t* at_;
  const uint8_t* end_;
};

// Appends big-endian values to a buffer that the caller owns and may reuse.
class WireWriter {
 public:
  explicit WireWriter(Bytes& out) : out_(out) {}

  template <std::integral T>
  void Write(std::type_identity_t<T> value) {
    const size_t at = out_.size();
    out_.resize(at + sizeof(T));
    Patch<T>(at, value);
  }
  void WriteText(std::string_view text) {
    Write<int32_t>(static_cast<int32_t>(text.size()));
    WriteBytes(AsBytes(text));
  }
  void WriteBytes(ByteView bytes) { out_.insert(out_.end(), bytes.begin(), bytes.end()); }

  // Overwrites a value written earlier, such as a length that was not known yet.
  template <std::integral T>
  void Patch(size_t at, std::type_identity_t<T> value) {
    for (size_t i = 0; i < sizeof(T); ++i) {
      out_[at + i] =
          static_cast<uint8_t>(static_cast<std::make_unsigned_t<T>>(value) >> (8 * (sizeof(T) - 1 - i)));
    }
  }

  size_t Size() const { return out_.size(); }

 private:
  Bytes& out_;
};

}  // namespace game
