#include "net/packet_transform.h"

#include <algorithm>
#include <cstdlib>

namespace game {
namespace {

constexpr uint8_t kKeyed = 0x80;
constexpr uint8_t kRotation = 0x3F;
constexpr size_t kLargestKeyStart = 15;

// Four bits of the packet byte say where in the key a packet starts.
size_t KeyStart(uint8_t packet_byte) {
  return (packet_byte & 0x01 ? 8 : 0) + (packet_byte & 0x04 ? 4 : 0) + (packet_byte & 0x10 ? 2 : 0) +
         (packet_byte & 0x40 ? 1 : 0);
}

constexpr uint8_t kDigitBits = 6;
constexpr uint8_t kDigit = 0x3F;
constexpr uint8_t kTwoByteUnit = 0x40;
constexpr uint8_t kSecondDigit = 0x80;
constexpr uint8_t kThirdDigit = 0xC0;

// Blocks of a fixed size let the compiler use wide registers.
template <class Change>
void ForEachByte(size_t size, Change change) {
  constexpr size_t kBlock = 16;
  size_t i = 0;
  for (; i + kBlock <= size; i += kBlock) {
    for (size_t j = 0; j < kBlock; ++j) change(i + j);
  }
  for (; i < size; ++i) change(i);
}

TransformParams AlwaysComplemented(TransformParams params) {
  params.mode |= kComplement;  // unkeyed packets are read that way whatever their mode says
  return params;
}

}  // namespace

TransformSteps::TransformSteps(const TransformParams& params, int32_t xor_key)
    : mode_(params.mode), complement_(static_cast<uint8_t>(255 - std::llabs(xor_key) % 255)) {
  if (mode_ & kRecode) {
    const auto& [mode, pq, e, d, key] = params;
    const bool fits = pq >= 65536 && pq <= 262144;
    if (fits) {
      forward_ = Multiplier(e, pq);
      back_ = Multiplier(d, pq);
    }
    if (!fits || back_(forward_(1)) != 1) {
      throw GameError(Join("packets could not be read back with pq=", pq, " e=", e, " d=", d));
    }
  }
  if (mode_ & kKeyStream && !params.key.empty()) {
    const size_t size = params.key.size();
    if (size <= kLargestKeyStart) throw GameError(Join("packet key of ", size, " bytes"));
    key_length_ = size - (mode_ & kShortenKeyBy3 ? 3 : 0) - (mode_ & kShortenKeyBy5 ? 5 : 0);
    walk_ = params.key;
    if (mode_ & kKeyBackwards) std::ranges::reverse(walk_);
    walk_.resize(2 * size);
    std::copy_n(walk_.begin(), size, walk_.begin() + size);
  }
}

TransformSteps::Multiplier::Multiplier(int32_t factor, int32_t modulus)
    : factor((factor % modulus + modulus) % modulus), modulus(modulus), inverse(~uint64_t{0} / modulus + 1) {}

// The fraction x * factor / modulus, times the modulus. Exact while x and the modulus have 18 bits each.
uint32_t TransformSteps::Multiplier::operator()(uint32_t x) const {
  const uint64_t fraction = inverse * (static_cast<uint64_t>(x) * factor);
  return static_cast<uint32_t>((static_cast<unsigned __int128>(fraction) * modulus) >> 64);
}

Bytes TransformSteps::Encode(ByteView data, uint8_t packet_byte) const {
  Bytes packet;
  const size_t distance = mode_ & kRotate && !data.empty() ? (packet_byte & kRotation) % data.size() : 0;
  if (mode_ & kRecode) {
    Bytes rotated(data.size());
    std::rotate_copy(data.begin(), data.begin() + distance, data.end(), rotated.begin());
    Recode(rotated, packet);
  } else {
    packet.resize(1 + data.size());
    std::rotate_copy(data.begin(), data.begin() + distance, data.end(), packet.begin() + 1);
  }
  packet[0] = packet_byte;
  ApplyKey(packet.data() + 1, packet.size() - 1, packet_byte);
  Complement(packet.data() + 1, packet.size() - 1);
  return packet;
}

Bytes TransformSteps::Decode(ByteView packet, uint8_t packet_byte) const {
  Bytes data(packet.begin(), packet.end());
  Complement(data.data(), data.size());
  ApplyKey(data.data(), data.size(), packet_byte);
  if (mode_ & kRecode) {
    Bytes units;
    Restore(data, units);
    data = std::move(units);
  }
  if (mode_ & kRotate && !data.empty()) {
    Bytes rotated(data.size());
    std::ranges::rotate_copy(data, data.end() - (packet_byte & kRotation) % data.size(), rotated.begin());
    return rotated;
  }
  return data;
}

// Leaves room for the packet byte in front.
void TransformSteps::Recode(ByteView units, Bytes& out) const {
  out.resize(1 + 3 * ((units.size() + 1) / 2));
  uint8_t* to = out.data() + 1;
  const auto write = [&](uint32_t unit, uint8_t mark) {
    const uint32_t value = forward_(unit);
    to[0] = mark | (value & kDigit);
    to[1] = kSecondDigit | (value >> kDigitBits & kDigit);
    to[2] = kThirdDigit | (value >> 2 * kDigitBits);
    to += 1 + (value > kDigit) + (value >> 2 * kDigitBits > 0);
  };
  size_t i = 0;
  for (; i + 1 < units.size(); i += 2) write(units[i] | units[i + 1] << 8, kTwoByteUnit);
  if (i < units.size()) write(units[i], 0);
  out.resize(to - out.data());
}

void TransformSteps::Restore(ByteView digits, Bytes& out) const {
  out.resize(2 * digits.size());
  uint8_t* to = out.data();
  for (size_t i = 0; i < digits.size();) {
    const uint8_t first = digits[i++];
    if (first & 0x80) throw GameError(Join("packet broken at byte ", i - 1));
    uint32_t value = first & kDigit;
    uint32_t shift = kDigitBits;
    for (; i < digits.size() && digits[i] & 0x80; shift += kDigitBits) {
      if (shift > 2 * kDigitBits) throw GameError(Join("packet broken at byte ", i));
      value |= static_cast<uint32_t>(digits[i++] & kDigit) << shift;
    }
    const uint32_t unit = back_(value);
    *to++ = static_cast<uint8_t>(unit);
    if (first & kTwoByteUnit) *to++ = static_cast<uint8_t>(unit >> 8);
  }
  out.resize(to - out.data());
}

void TransformSteps::ApplyKey(uint8_t* data, size_t size, uint8_t packet_byte) const {
  if (walk_.empty()) return;
  const size_t start = KeyStart(packet_byte);
  const size_t whole = walk_.size() / 2;
  const uint8_t* key = walk_.data() + (mode_ & kKeyBackwards ? (whole - start) % whole : start);
  for (size_t from = 0; from < size; from += key_length_) {
    const size_t count = std::min(key_length_, size - from);
    uint8_t* __restrict part = data + from;
    ForEachByte(count, [=](size_t i) { part[i] ^= key[i]; });
  }
}

void TransformSteps::Complement(uint8_t* data, size_t size) const {
  if (!(mode_ & kComplement)) return;
  ForEachByte(size, [=, from = complement_](size_t i) { data[i] = static_cast<uint8_t>(from - data[i]); });
}

PacketTransform::PacketTransform(const TransformSettings& settings)
    : xor_key_(settings.xor_key), unkeyed_(AlwaysComplemented(settings.unkeyed), settings.xor_key) {}

void PacketTransform::Init(const TransformParams& params) {
  Reset();
  Guarded("session key refused", [&] { keyed_.emplace(params, xor_key_); });
}

Bytes PacketTransform::Encode(ByteView data, int16_t serial) const {
  const auto packet_byte = static_cast<uint8_t>((serial & ~kKeyed) | (keyed_ ? kKeyed : 0));
  return (keyed_ ? *keyed_ : unkeyed_).Encode(data, packet_byte);
}

Bytes PacketTransform::Decode(ByteView packet) const {
  if (packet.empty()) throw GameError("empty packet");
  const bool keyed = packet[0] & kKeyed && keyed_;
  return (keyed ? *keyed_ : unkeyed_).Decode(packet.subspan(1), packet[0]);
}

}  // namespace game
