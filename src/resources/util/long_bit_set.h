/*
 * A set of bits with a fixed bound, kept in 32-bit words. Access to a single bit throws outside
 * the bound, while the combinations change this set word by word.
 */
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/base/error.h"

namespace game {

// Bits 0 to `bit_count` inclusive.
class LongBitSet {
 public:
  // The bound itself is a valid bit, hence the + 1: 31 needs one word, 32 needs two. A negative
  // count gets a word as well, but every access to it throws.
  explicit LongBitSet(int32_t bit_count)
      : bits_(static_cast<size_t>(std::max(bit_count, 0)) / 32 + 1), bit_count_(bit_count) {}

  void SetBit(int32_t bit, bool value) {
    uint32_t& word = bits_[Word(bit)];
    word = value ? word | Mask(bit) : word & ~Mask(bit);
  }
  bool IsBitSet(int32_t bit) const { return bits_[Word(bit)] & Mask(bit); }

  // Words beyond the shorter set stay as they are.
  void And(const LongBitSet& other) {
    Combine(other, [](uint32_t a, uint32_t b) { return a & b; });
  }
  void Or(const LongBitSet& other) {
    Combine(other, [](uint32_t a, uint32_t b) { return a | b; });
  }
  void Clear(const LongBitSet& other) {
    Combine(other, [](uint32_t a, uint32_t b) { return a & ~b; });
  }
  // Compares the bounds too: equal bits under different bounds are not equal.
  bool operator==(const LongBitSet&) const = default;

 private:
  size_t Word(int32_t bit) const {
    if (bit < 0 || bit > bit_count_) throw GameError(Join("bit ", bit, " of ", bit_count_));
    return static_cast<size_t>(bit) / 32;
  }
  // Bit 37 is bit 5 of word 1.
  static uint32_t Mask(int32_t bit) { return 1u << bit % 32; }
  template <class F>
  void Combine(const LongBitSet& other, F combine) {
    for (size_t i = 0; i < std::min(bits_.size(), other.bits_.size()); ++i)
      bits_[i] = combine(bits_[i], other.bits_[i]);
  }

  std::vector<uint32_t> bits_;
  int32_t bit_count_;
};

}  // namespace game
